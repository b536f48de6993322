using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The rules of a match: its numbers, with times in seconds, and the states that it passes through.</summary>
[AssetLink]
public sealed unsafe class GameControllerData : AssetObject
{
    private static readonly GameControllerState[] gameStates = [new SetupGameState(), new IntroGameState(), new RunningGameState(), new EndedGameState()];

    /// <summary>The length of a match that the clock ends.</summary>
    public FP GameDuration;

    public FP PlayerAFKWarningTime;
    public FP PlayerAFKTimeout;

    /// <summary>Without effect: a pot returns with its camp.</summary>
    public FP HealthPotRespawnTime;

    public FP StartingPlayerRespawnTime;
    public FP RespawnTimeAddedPerMinute;
    public FP MaxPlayerRespawnTime;

    /// <summary>How long an attack from within brush reveals the attacker.</summary>
    public FP BrushAttackRevealTime;

    /// <summary>Health per second.</summary>
    public FP HealZoneRegenAmount;

    public FP HealZoneSpeedBoostAmount;
    public FP HealZoneSpeedBoostDuration;
    public FP GameDurationBeforeHealZoneSpeedBuff;

    /// <summary>How long after the last damage a character's health begins to regenerate.</summary>
    public FP BeginHealthRegenTime;

    /// <summary>How long a hit counts towards a later kill.</summary>
    public FP AssistTimeout;

    public FP VisionUpdateRate;
    public FP VisionAfterDeathDuration;
    public FP NearSenseRange;

    /// <summary>Without effect.</summary>
    public int MaxProfileLevelDiff;

    public SetupDelays SetupDelays;
    public UpgradeStats UpgradeStats;

    /// <summary>The state that the match is in.</summary>
    public GameControllerState CurrentState(Frame frame) => gameStates[(int)frame.Global->GameController.State];

    /// <summary>Leaves the match's state and enters another one; a match that is in that state already stays in it.</summary>
    public void ChangeGameState(Frame frame, GameState state)
    {
        if (frame.Global->GameController.State == state)
            return;
        CurrentState(frame).OnStateExit(frame);
        frame.Global->GameController.State = state;
        CurrentState(frame).OnStateEnter(frame);
    }
}

/// <summary>When the systems set themselves up, and how long the match's introduction and ending take, in seconds.</summary>
public struct SetupDelays
{
    public FP CharacterSystemDelay;
    public FP CampSystemDelay;
    public FP AISystemDelay;
    public FP ObjectiveSystemDelay;
    public FP KillstreakSystemDelay;
    public FP CampaignSystemDelay;
    public FP GameIntroDuration;

    /// <summary>How long the client waits between the end and the results.</summary>
    public FP GameOutroDuration;

    /// <summary>Without effect: the intro can't be skipped.</summary>
    public FP GameSkipIntroDuration;
}

/// <summary>What kills are worth in upgrade points, to the killer and to those who helped.</summary>
public struct UpgradeStats
{
    public FP KilledHeroAwardPoints;
    public FP KilledHeroSharedAwardPoints;
    public FP KilledObjectiveAwardPoints;
    public FP KilledObjectiveSharedAwardPoints;
    public FP KilledCampMobAwardPoints;
    public FP KilledCampMobSharedAwardPoints;
    public int MaxAbilityLevel;
}
