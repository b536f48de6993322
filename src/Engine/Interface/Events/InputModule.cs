namespace Thornmaw.Engine;

/// <summary>Reads devices and tells objects what players do, while the event system has chosen this module.</summary>
public abstract class InputModule : Behaviour
{
    /// <summary>Whether the devices that it needs are connected.</summary>
    public virtual bool IsSupported => true;

    /// <summary>Whether it wants to take over from another input module.</summary>
    public virtual bool ShouldActivate => true;

    public virtual bool IsPointerOverObject(int pointerId) => false;

    public virtual void ActivateModule() { }

    public virtual void DeactivateModule() { }

    /// <summary>Runs once a frame, before any other code of the game.</summary>
    public abstract void Process();

    protected EventSystem EventSystem => SceneObject.GetComponent<EventSystem>()
        ?? throw new InvalidOperationException($"{GetType().Name} needs an EventSystem on '{Name}'.");
}
