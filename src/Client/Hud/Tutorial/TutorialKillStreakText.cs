using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Turns the highlight of the killstreak's button on or off, once, when this object is enabled or disabled.</summary>
public sealed class TutorialKillStreakText : Behaviour
{
    /// <summary>Acts when this object is enabled; otherwise when it is disabled.</summary>
    public bool enable = true;

    public bool active;

    private bool called;

    protected override void OnEnabled() => ActIf(enable);

    protected override void OnDisabled() => ActIf(!enable);

    private void ActIf(bool isDue)
    {
        if (!isDue || called)
            return;
        called = true;
        LocalPlayerKillStreak.GlowKillStreakButton(active);
    }
}
