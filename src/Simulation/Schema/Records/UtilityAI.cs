using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The brain of one AI-driven character.</summary>
[EntityRecord(64, HashSeed = 61)]
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public partial struct UtilityAI
{
    public Entity _entity;
    public AssetRefUtilityAIData _UtilityAIData;
    public EntityRefContainer Owner;

    /// <summary>Seconds until it thinks again.</summary>
    public FP RefreshRate;

    public AICollusion Collusion;

    public UtilityAIData? UtilityAIData
    {
        readonly get => _UtilityAIData.Asset;
        set => _UtilityAIData.Asset = value;
    }
}

/// <summary>What an AI tells its team mates about its plans.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct AICollusion
{
    public AIState CurState;
    public EntityRefContainer IntendedCampTarget;
}

/// <summary>What an AI is busy with.</summary>
public enum AIState
{
    None = 0,
    Farming = 1,
    Objective = 2,
    Attacking = 3,
    Retreating = 4,
    Healing = 5,
    Help = 6,
}
