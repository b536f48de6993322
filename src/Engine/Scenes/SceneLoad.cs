namespace Thornmaw.Engine;

public enum SceneLoadMode
{
    /// <summary>Replaces all open scenes.</summary>
    Single,

    /// <summary>Keeps the open scenes and adds this one.</summary>
    Additive,
}

/// <summary>A scene that is being loaded. A routine can wait for it.</summary>
public sealed class SceneLoad : Wait
{
    private readonly Action _fill;

    internal SceneLoad(Scene? scene, SceneLoadMode mode, Action fill)
    {
        (Scene, Mode, _fill) = (scene, mode, fill);
        if (scene is null)
            Progress = 1;
    }

    /// <summary>The scene, which is listed from the start of the load; null if there is none of that name.</summary>
    public Scene? Scene { get; }

    public SceneLoadMode Mode { get; }

    /// <summary>Why the scene couldn't be built.</summary>
    public Exception? Fault { get; internal set; }

    /// <summary>From 0 to 1; stands at 0.9 while only the activation is missing.</summary>
    public float Progress { get; private set; }

    /// <summary>While false, the scene is built but not activated: its objects don't run, and others can't find them.</summary>
    public bool AllowActivation { get; set; } = true;

    public bool IsDone => Progress >= 1;

    public override bool IsOver => IsDone;

    /// <summary>Runs when the scene is loaded; at once when it is already.</summary>
    public void WhenDone(Action action)
    {
        if (IsDone)
            action();
        else
            Done += action;
    }

    private event Action? Done;

    internal bool IsFilled => Progress > 0;

    /// <summary>Creates the scene's objects, the long part of loading; their hooks wait for the activation.</summary>
    internal void Fill()
    {
        _fill();
        Progress = 0.9f;
    }

    internal void Finish()
    {
        Progress = 1;
        foreach (var listener in Delegate.EnumerateInvocationList(Done))
            Log.Guard(listener, Scene);
    }
}
