namespace Thornmaw.Engine;

/// <summary>A part of a scene object.</summary>
public abstract class Component : EngineObject
{
    private SceneObject? _sceneObject;
    private bool _awake;

    /// <summary>The object that this is a part of. Stays readable inside destroy hooks.</summary>
    public SceneObject SceneObject => _sceneObject
        ?? throw new InvalidOperationException($"{GetType().Name} belongs to no scene object: add it with AddComponent.");

    public Transform Transform => SceneObject.Transform;

    /// <summary>A component has the name of its object.</summary>
    public override string Name
    {
        get => _sceneObject?.Name ?? "";
        set => SceneObject.Name = value;
    }

    public T? GetComponent<T>() where T : class => SceneObject.GetComponent<T>();

    internal void Attach(SceneObject owner) => _sceneObject = owner;

    private protected override void DestroyNow() => SceneObject.RemoveComponent(this);

    internal void SetAwake(bool awake)
    {
        if (_awake == awake || IsDestroyed)
            return;
        _awake = awake;
        if (awake)
            Activate();
        else
            Deactivate();
    }

    /// <summary>The object became active in the hierarchy.</summary>
    internal virtual void Activate() { }

    /// <summary>The object stopped being active in the hierarchy, or is being destroyed.</summary>
    internal virtual void Deactivate() { }

    /// <summary>Last call, after <see cref="Deactivate"/>; the object's other components can still be found.</summary>
    internal virtual void Finish() { }
}
