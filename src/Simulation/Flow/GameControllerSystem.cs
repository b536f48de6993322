namespace Thornmaw.Simulation;

/// <summary>Leads the match from set-up through its introduction and play to its end.</summary>
public sealed unsafe class GameControllerSystem : SystemBase, ISignalOnGameEnded
{
    public override void OnInit(Frame frame)
    {
        var game = &frame.Global->GameController;
        game->GameType = GameType.Objective;
        game->SpawnConfig = frame.Layout.SpawnConfig;

        var objectives = &frame.Global->ObjectiveController;
        objectives->CapturedBoss.IsNull = true;
        objectives->BossCamp.IsNull = true;
        objectives->BlueNexus.IsNull = true;
        objectives->RedNexus.IsNull = true;
        objectives->BlueShieldGen.IsNull = true;
        objectives->RedShieldGen.IsNull = true;
        objectives->BlueMiddleGate.IsNull = true;
        objectives->RedMiddleGate.IsNull = true;

        ChangeGameState(frame, GameState.Setup);
    }

    public override void Update(Frame frame)
    {
        var game = &frame.Global->GameController;
        switch (game->State)
        {
            case GameState.Setup when AllSystemsAreSetUp(game->SetupSystems):
                ChangeGameState(frame, frame.RuntimeConfig.SkipIntro ? GameState.Running : GameState.Intro);
                break;
            case GameState.Setup:
                game->SetupTimer += frame.DeltaTime;
                break;
            case GameState.Intro when game->IntroTimer > frame.Rules.SetupDelays.GameIntroDuration:
                ChangeGameState(frame, GameState.Running);
                break;
            case GameState.Intro:
                game->IntroTimer += frame.DeltaTime;
                break;
            case GameState.Running when game->GameType == GameType.Deathmatch && game->GameTimer >= frame.Rules.GameDuration:
                frame.Signals.OnGameEnded(Team.None);
                break;
            case GameState.Running:
                game->GameTimer += frame.DeltaTime;
                break;
        }
    }

    public void OnGameEnded(Frame frame, Team WinningTeam)
    {
        if (frame.Global->GameController.State != GameState.Ended)
        {
            ChangeGameState(frame, GameState.Ended);
            frame.Events.OnGameEnded(WinningTeam);
        }
        frame.DisableSystem<GameControllerSystem>();
    }

    private static void ChangeGameState(Frame frame, GameState state)
    {
        var game = &frame.Global->GameController;
        game->State = state;
        switch (state)
        {
            case GameState.Setup:
                game->SetupTimer = 0;
                game->GameTimer = 0;
                break;
            case GameState.Intro:
                game->IntroTimer = 0;
                frame.Events.OnGameIntro();
                break;
            case GameState.Running:
                frame.Events.OnGameStart();
                if (!frame.RuntimeConfig.isCampaignEnabled)
                    GrantFirstPoints(frame);
                break;
        }
    }

    /// <summary>Every hero begins play with one point to spend.</summary>
    private static void GrantFirstPoints(Frame frame)
    {
        var characters = frame.GetAllCharacters();
        while (characters.Next())
            if (characters.Current->CharacterData.Type() == CharacterType.Hero)
                frame.Signals.OnGrantUpgradePoints(characters.Current->EntityRef, 1);
    }

    private static bool AllSystemsAreSetUp(in SystemsSetup systems) =>
        systems.CharactersSetup
        && systems.CampsSetup
        && systems.UtilityAISetup
        && systems.ObjectivesSetup
        && systems.KillstreaksSetup
        && systems.CampaignSetup;
}
