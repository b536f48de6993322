using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Everything that can be fought: heroes, pets, camp mobs, protectors, the boss, objectives and health pots.</summary>
[EntityRecord(128, HashSeed = 47)]
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public partial struct Character
{
    public const int PetsSize = 2;

    public Entity _entity;
    public Transform2D Transform2D;
    public DynamicBody DynamicBody;
    public CharacterStatus CharacterStatus;
    public AICharacterStatus AICharacterStatus;
    public VisionStatus VisionStatus;
    public AssetRefEntityPrefab Prefab;
    public CharacterTargeting CharacterTargeting;

    /// <summary>The seat that the hero belongs to; none for everything else.</summary>
    public PlayerRef Player;

    public AssetRefCharacterData _CharacterData;

    /// <summary>The lane path that the character follows, or -1.</summary>
    public int PathfindIndex;

    /// <summary>The character or camp that a pet, mob or protector belongs to.</summary>
    public EntityRefContainer Owner;

    public EntityRefContainer Target;

    /// <summary>The basic attack repeats against the target.</summary>
    public bool IsAutoAttacking;

    /// <summary>The ability that waits for its target to come into range.</summary>
    public QueuedAbilityData QueuedAbility;

    public CharacterAbilityStatus AbilityStatus;

    /// <summary>The point that the AI walks to. For a player's hero, the place around which it fights on by itself.</summary>
    public AITargetingContainer AITarget;

    public InlineArray2<EntityRefContainer> Pets;

    public readonly int EntityIndex => _entity._ref._index;

    public CharacterData CharacterData
    {
        readonly get => _CharacterData.Asset!;
        set => _CharacterData.Asset = value;
    }
}
