using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The developers' switch for the simulation's figures on the HUD. Every new scene begins with it off.</summary>
public sealed class DebugToggle : Behaviour
{
    private static bool _debugEnabled;

    static DebugToggle() => GameLoop.WasReset += static () => _debugEnabled = false;

    public static bool DebugEnabled => _debugEnabled;

    /// <summary>Wired to the switch.</summary>
    public void Toggle(bool on)
    {
        _debugEnabled = on;
        BrakkaUIMediator.ToggleLockstepStatsUI.Invoke(on);
    }

    protected override void OnCreated() => Scenes.Loaded += SwitchOff;

    protected override void OnDestroyed() => Scenes.Loaded -= SwitchOff;

    private void SwitchOff(Scene scene, SceneLoadMode mode) => GetComponent<Toggle>()?.IsOn = false;
}
