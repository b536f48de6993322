namespace Thornmaw.Simulation;

/// <summary>
/// What the match does when it enters a state, in each tick there, and when it leaves. All that changes lies in the frame, so
/// that a rollback restores it and matches that run side by side can share these objects.
/// </summary>
public abstract class GameControllerState
{
    public virtual void OnStateEnter(Frame frame)
    {
    }

    public virtual void OnStateUpdate(Frame frame)
    {
    }

    public virtual void OnStateExit(Frame frame)
    {
    }

    protected static void ChangeGameState(Frame frame, GameState state) => frame.Rules.ChangeGameState(frame, state);
}

/// <summary>The systems set themselves up, one after another.</summary>
public sealed unsafe class SetupGameState : GameControllerState
{
    public override void OnStateEnter(Frame frame)
    {
        frame.Global->GameController.SetupTimer = 0;
        frame.Global->GameController.GameTimer = 0;
    }

    public override void OnStateUpdate(Frame frame)
    {
        if (AllSystemsAreSetUp(frame.Global->GameController.SetupSystems))
            ChangeGameState(frame, frame.RuntimeConfig.SkipIntro ? GameState.Running : GameState.Intro);
        else
            frame.Global->GameController.SetupTimer += frame.DeltaTime;
    }

    private static bool AllSystemsAreSetUp(in SystemsSetup systems) =>
        systems.CharactersSetup
        && systems.CampsSetup
        && systems.UtilityAISetup
        && systems.ObjectivesSetup
        && systems.KillstreaksSetup
        && systems.CampaignSetup;
}

/// <summary>The introduction, in which nobody can play yet.</summary>
public sealed unsafe class IntroGameState : GameControllerState
{
    public override void OnStateEnter(Frame frame)
    {
        frame.Global->GameController.IntroTimer = 0;
        frame.Events.OnGameIntro();
    }

    public override void OnStateUpdate(Frame frame)
    {
        ref var introTimer = ref frame.Global->GameController.IntroTimer;
        if (introTimer > frame.Rules.SetupDelays.GameIntroDuration)
            ChangeGameState(frame, GameState.Running);
        else
            introTimer += frame.DeltaTime;
    }
}

/// <summary>Play, until a nexus falls or a deathmatch has lasted long enough.</summary>
public sealed unsafe class RunningGameState : GameControllerState
{
    public override void OnStateEnter(Frame frame)
    {
        frame.Events.OnGameStart();
        if (!frame.RuntimeConfig.isCampaignEnabled)
            GrantFirstPoints(frame);
    }

    public override void OnStateUpdate(Frame frame)
    {
        var game = &frame.Global->GameController;
        if (game->GameType == GameType.Deathmatch && game->GameTimer >= frame.Rules.GameDuration)
            frame.Signals.OnGameEnded(Team.None);
        else
            game->GameTimer += frame.DeltaTime;
    }

    /// <summary>Every hero begins play with one point to spend.</summary>
    private static void GrantFirstPoints(Frame frame)
    {
        var characters = frame.GetAllCharacters();
        while (characters.Next())
            if (characters.Current->CharacterData.Type() == CharacterType.Hero)
                frame.Signals.OnGrantUpgradePoints(characters.Current->EntityRef, 1);
    }
}

/// <summary>The match is over; nothing happens any more.</summary>
public sealed class EndedGameState : GameControllerState;
