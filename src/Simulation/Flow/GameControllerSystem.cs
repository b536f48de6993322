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

        frame.Rules.CurrentState(frame).OnStateEnter(frame);
    }

    public override void Update(Frame frame) => frame.Rules.CurrentState(frame).OnStateUpdate(frame);

    public void OnGameEnded(Frame frame, Team WinningTeam)
    {
        if (frame.Global->GameController.State != GameState.Ended)
        {
            frame.Rules.ChangeGameState(frame, GameState.Ended);
            frame.Events.OnGameEnded(WinningTeam);
        }
        frame.DisableSystem<GameControllerSystem>();
    }
}
