using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Active while the local player's hero is alive.</summary>
public sealed unsafe class WhilePlayerAliveCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventOnCharacterDeath>(OnDeath);
        this.Listen<EventOnCharacterRespawn>(OnRespawn);
    }

    // A death that was only predicted is taken back without an event.
    protected override void OnFrame()
    {
        var hero = ViewHelper.GetLocalLockstepCharacter();
        if (hero != null)
            SetActive(!hero->CharacterStatus.IsDead);
    }

    private void OnDeath(EventOnCharacterDeath death) => Follow(death, false);

    private void OnRespawn(EventOnCharacterRespawn respawn) => Follow(respawn, true);

    private void Follow(EventCharacterEvent happened, bool alive)
    {
        var character = LockstepGame.Frame is { } frame ? frame.GetCharacter(happened.Character) : null;
        if (character != null && LockstepGame.IsLocalPlayer(character->Player))
            SetActive(alive);
    }
}

/// <summary>Base of the handlers that change when the match starts and ends.</summary>
public abstract class MatchCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventOnGameStart>(OnStart);
        this.Listen<EventOnGameEnded>(OnEnd);
    }

    /// <summary>Whether the condition holds from the match's start on.</summary>
    protected abstract bool HoldsAtStart { get; }

    private void OnStart(EventOnGameStart start) => Show(HoldsAtStart);

    private void OnEnd(EventOnGameEnded end) => Show(false);

    private void Show(bool active)
    {
        m_active = active;
        OnHandlerStateChanged();
    }
}

/// <summary>Active from the match's start to its end.</summary>
public sealed class WhileLockstepRunsCanvasGroupHandler : MatchCanvasGroupHandler
{
    protected override bool HoldsAtStart => true;
}

/// <summary>Active while the player watches a match or a replay.</summary>
public sealed class WhileSpectatingCanvasGroupHandler : MatchCanvasGroupHandler
{
    protected override bool HoldsAtStart => LockstepGame.Running && LockstepGame.WatchingMatch;

    protected override void OnFrame()
    {
        if (LockstepGame.Running)
            SetActive(LockstepGame.WatchingMatch);
    }
}

/// <summary>Holds while neither the large map nor the scoreboard is open. They would cut in two what they lie over.</summary>
public sealed class WhilePanelsAreClosedCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    public MiniMapCameraTap? map;
    public ScoreboardManager? scoreboard;

    protected override void OnLateFrame() => SetActive(map is not { IsMapOpen: true } && scoreboard is not { on: true });
}
