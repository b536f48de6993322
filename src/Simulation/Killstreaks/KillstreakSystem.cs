using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Gives every seat its killstreak, hands it its owner's input, and lets it run.</summary>
public sealed unsafe partial class KillstreakSystem
    : DelayedSystem, ISignalOnGameEnded, ISignalOnCampCaptured, ISignalOnCharacterDeath, ISignalOnCharacterDamaged
{
    public void OnGameEnded(Frame frame, Team winningTeam) => frame.DisableSystem<KillstreakSystem>();

    /// <summary>Ends all running killstreaks, so that nothing of them is left when the match is over.</summary>
    public override void OnDisabled(Frame frame)
    {
        var killstreaks = frame.GetAllKillstreaks();
        while (killstreaks.Next())
            killstreaks.Current->killstreakBehaviour.Reset(frame, killstreaks.Current);
    }

    protected override ref bool IsSetup(ref SystemsSetup systems) => ref systems.KillstreaksSetup;

    protected override FP Delay(in SetupDelays delays) => delays.KillstreakSystemDelay;

    protected override void DelayedInit(Frame frame)
    {
        if (frame.Global->GameController.SpawnConfig is { KillstreaksEnabled: false })
            return;
        var players = frame.RuntimeConfig.Players ?? [];
        for (var seat = 0; seat < players.Length; seat++)
        {
            if (players[seat]?.KillstreakData.Instance is not { } data)
                continue;
            var killstreak = frame.CreateKillstreak();
            if (killstreak == null)
                return;
            if (ReferenceMapHelper.TryGetPlayerCharacter(frame, seat, out var hero))
                killstreak->owner = hero->EntityRef;
            else
                SimulationLog.Error("KillstreakSystem.OnInit:player has no character ref!");
            data.Initialize(frame, killstreak);
        }
    }

    protected override void UpdateRunning(Frame frame)
    {
        var callers = frame.GetAllKillstreaks();
        while (callers.Next())
        {
            var killstreak = callers.Current;
            var owner = frame.GetCharacter(killstreak->owner);
            if (owner != null && !owner->CharacterStatus.IsDead && !owner->AICharacterStatus.IsAI)
                killstreak->killstreakBehaviour.ProcessInput(frame, killstreak, frame.GetPlayerInput(owner->CharacterStatus.RuntimeIndex));
        }

        var killstreaks = frame.GetAllKillstreaks();
        while (killstreaks.Next())
            killstreaks.Current->killstreakBehaviour.OnUpdate(frame, killstreaks.Current);
    }
}
