using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lights the killstreak's button or puts it out, once, when its object comes or when it goes.</summary>
public sealed class TutorialKillStreakText : Behaviour
{
    /// <summary>Acts on coming; otherwise on going.</summary>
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
