using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The part of the frame that belongs to no entity.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct Globals
{
    public const int inputSize = 7;

    public InlineArray7<Input> input;
    public PhysicsSettings PhysicsSettings;
    public PhysicsContacts PhysicsContacts;
    public RngSession RngSession;
    public AssetRefMap Map;

    /// <summary>Which systems run, by their place in the order.</summary>
    public BitSet256 Systems;

    /// <summary>Seconds in a tick.</summary>
    public FP DeltaTime;

    /// <summary>Always zero, see <see cref="ChecksumCheckSystem"/>.</summary>
    public StepChecksums stepChecksums;

    public GameController GameController;
    public ObjectiveController ObjectiveController;
    public AIController AIController;
    public CampaignController CampaignController;
    public AssetRefPathfindingData _PathfindingData;

    public PathfindingData? PathfindingData
    {
        readonly get => _PathfindingData.Asset;
        set => _PathfindingData.Asset = value;
    }
}

/// <summary>Where the match stands, and how each seat takes part.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct GameController
{
    public const int AllPlayersSize = 7;
    public const int PlayersConnectionStatusSize = 7;

    public GameState State;
    public GameType GameType;

    /// <summary>Seconds of play so far.</summary>
    public FP GameTimer;

    public FP SetupTimer;
    public FP IntroTimer;
    public FP VisionUpdateTimer;
    public SystemsSetup SetupSystems;

    /// <summary>The hero of each seat.</summary>
    public InlineArray7<EntityRefContainer> AllPlayers;

    public InlineArray7<PlayerConnectionStatus> PlayersConnectionStatus;
    public AssetRefTieringData _SpawnConfig;

    public TieringData? SpawnConfig
    {
        readonly get => _SpawnConfig.Asset;
        set => _SpawnConfig.Asset = value;
    }
}

/// <summary>The course of a match.</summary>
public enum GameState
{
    Setup = 0,
    Intro = 1,
    Running = 2,
    Ended = 3,
}

/// <summary>What ends a match: a fallen nexus, or the clock.</summary>
public enum GameType
{
    Objective = 0,
    Deathmatch = 1,
}

/// <summary>The systems that have done their first work; play begins when all have.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct SystemsSetup
{
    public bool CharactersSetup;
    public bool CampsSetup;
    public bool UtilityAISetup;
    public bool ObjectivesSetup;
    public bool KillstreaksSetup;
    public bool CampaignSetup;
}

/// <summary>How long a seat has been idle, and what came of it.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct PlayerConnectionStatus
{
    public FP PlayerTimeoutCounter;
    public bool PlayerWarned;
    public bool PlayerKicked;
}

/// <summary>The match's objectives by their role.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct ObjectiveController
{
    public bool BlueShieldGenDestroyed;
    public bool RedShieldGenRefDestroyed;
    public EntityRefContainer BlueShieldGen;
    public EntityRefContainer RedShieldGen;
    public EntityRefContainer BlueNexus;
    public EntityRefContainer RedNexus;
    public EntityRefContainer BossCamp;
    public EntityRefContainer CapturedBoss;
    public EntityRefContainer RedMiddleGate;
    public EntityRefContainer BlueMiddleGate;
    public EntityRefContainer RedBottomGate;
    public EntityRefContainer BlueBottomGate;
    public EntityRefContainer RedTopGate;
    public EntityRefContainer BlueTopGate;
}

/// <summary>The brains of the match, by the role of the characters that use them.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct AIController
{
    public AssetRefUtilityAIData _PetAIData;
    public AssetRefUtilityAIData _CampMobAIData;
    public AssetRefUtilityAIData _ProtectorMobAIData;
    public AssetRefUtilityAIData _BossMobAIData;
    public AssetRefUtilityAIData _BossAIData;
    public AssetRefUtilityAIData _PlayerAIData;

    public UtilityAIData? PetAIData { readonly get => _PetAIData.Asset; set => _PetAIData.Asset = value; }
    public UtilityAIData? CampMobAIData { readonly get => _CampMobAIData.Asset; set => _CampMobAIData.Asset = value; }
    public UtilityAIData? ProtectorMobAIData { readonly get => _ProtectorMobAIData.Asset; set => _ProtectorMobAIData.Asset = value; }
    public UtilityAIData? BossMobAIData { readonly get => _BossMobAIData.Asset; set => _BossMobAIData.Asset = value; }
    public UtilityAIData? BossAIData { readonly get => _BossAIData.Asset; set => _BossAIData.Asset = value; }
    public UtilityAIData? PlayerAIData { readonly get => _PlayerAIData.Asset; set => _PlayerAIData.Asset = value; }
}

/// <summary>The tutorial script of the match.</summary>
public struct CampaignController
{
    public AssetRefCampaignData _CampaignData;

    public CampaignData? CampaignData
    {
        readonly get => _CampaignData.Asset;
        set => _CampaignData.Asset = value;
    }
}
