using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Raises a wired event when its window is shown, once for each time that it was hidden before.</summary>
public sealed class TriggerEventOnShow : Behaviour, IOnShow, IOnHide
{
    private int mutex;

    [Stored] public EngineEvent onShow { get; } = new();

    public void OnShowWindow()
    {
        var isFirst = mutex != 1;
        mutex = 1;
        if (isFirst)
            onShow.Invoke();
    }

    public void OnHideWindow() => mutex = -1;
}

/// <summary>Raises a wired event when its window is hidden, once for each time that it was shown before.</summary>
public sealed class TriggerEventOnHide : Behaviour, IOnShow, IOnHide
{
    private int mutex;

    [Stored] public EngineEvent onHide { get; } = new();

    public void OnShowWindow() => mutex = 1;

    public void OnHideWindow()
    {
        var isFirst = mutex != -1;
        mutex = -1;
        if (isFirst)
            onHide.Invoke();
    }
}

/// <summary>Raises a wired event whenever it is enabled.</summary>
public sealed class TriggerEventOnEnable : Behaviour
{
    [Stored] public EngineEvent onEnable { get; } = new();

    protected override void OnEnabled() => onEnable.Invoke();
}

/// <summary>Raises a wired event whenever it is disabled.</summary>
public sealed class TriggerEventOnDisable : Behaviour
{
    [Stored] public EngineEvent onDisable { get; } = new();

    protected override void OnDisabled() => onDisable.Invoke();
}
