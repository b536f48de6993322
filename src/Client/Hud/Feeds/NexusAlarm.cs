using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Warns the player, with a notice and a siren, for as long as their nexus is under attack.</summary>
public sealed class NexusAlarm : Behaviour
{
    /// <summary>Its object is active only while the alarm lasts.</summary>
    public ClipPlayer notice = null!;

    public NexusUISliderHandler health = null!;
    public AudioSource siren = null!;

    /// <summary>The alarm ends this many seconds after the last hit.</summary>
    public float calmAfterSeconds = 4;

    /// <summary>Seconds from one siren to the next.</summary>
    public float sirenSeconds = 7;

    private double _attackedAt;
    private double _soundedAt = double.NegativeInfinity;

    public bool IsRaised => notice.SceneObject.ActiveSelf;

    protected override void OnEnabled() => this.Listen<EventOnNexusAttacked>(Attacked);

    protected override void OnFrame()
    {
        if (IsRaised && (Clock.Now - _attackedAt > calmAfterSeconds || CharacterView.GetLockstepGameState() != GameState.Running))
            notice.SceneObject.SetActive(false);
    }

    private void Attacked(EventOnNexusAttacked attack)
    {
        if (attack.Team is not (Team.Blue or Team.Red) || attack.Team != ViewHelper.localTeam || LockstepGame.WatchingMatch || PlayerAFKUI.IsCatchingUp)
            return;
        _attackedAt = Clock.Now;
        var isNew = !IsRaised;
        if (isNew)
        {
            health.team = attack.Team;
            notice.SceneObject.SetActive(true);
            notice.Play("Appear");
        }
        if (Clock.Now - _soundedAt < sirenSeconds)
            return;
        _soundedAt = Clock.Now;
        siren.Play();
        if (!isNew)
            notice.Play("Pop");
    }
}
