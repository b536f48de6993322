using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A panel that goes on by itself after a while: it presses its button, or raises a wired event.</summary>
public sealed class PanelLoading : Behaviour
{
    /// <summary>Seconds.</summary>
    public float delay = 5;

    /// <summary>Raises <see cref="onDelayComplete"/> in place of pressing the button.</summary>
    public bool tapOnDelayComplete;

    public Button? buttonTap;

    [Stored] public EngineEvent onDelayComplete { get; } = new();

    [Stored] public EngineEvent onDisable { get; } = new();

    protected override void OnEnabled() => Delay(delay, () =>
    {
        if (tapOnDelayComplete)
            onDelayComplete.Invoke();
        else
            buttonTap.OrNothing()?.OnClick.Invoke();
    });

    protected override void OnDisabled() => onDisable.Invoke();
}
