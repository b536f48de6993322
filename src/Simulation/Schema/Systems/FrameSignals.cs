using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Raises signals: every enabled system that listens has finished its work before the call returns.</summary>
public sealed unsafe partial class FrameSignals
{
    private readonly Frame _frame;
    private readonly SystemBase[] _systems;

    public FrameSignals(Frame frame, SystemBase[] systems)
    {
        _frame = frame;
        _systems = systems;
    }

    /// <summary>A queued ability's target came into range.</summary>
    [Signal]
    public partial void OnCharacterUseAbility(EntityRefCharacter characterRef, AssetRefAbilityData abilityRef, int abilityNum, FPVector2 Aim);

    /// <summary>A new ability's visibility has to be decided at once.</summary>
    [Signal]
    public partial void ForceAbilityVisionCheck(EntityRefAbility abilityRef);

    /// <summary>A camp was captured.</summary>
    [Signal]
    public partial void OnCampCaptured(EntityRefCamp campRef, EntityRefCharacter killerRef);

    /// <summary>The tutorial's hero was created.</summary>
    [Signal]
    public partial void OnCreateCampaign(EntityRefCharacter characterRef);

    /// <summary>A live ability struck a character.</summary>
    [Signal]
    public partial void OnCharacterHit(EntityRefCharacter characterRef, EntityRefAbility abilityRef);

    /// <summary>A character lost or gained health.</summary>
    [Signal]
    public partial void OnCharacterDamaged(EntityRefCharacter characterRef, EntityRefCharacter source, FP actualDamage, AssetRefAbilityData abilityRef);

    /// <summary>A character died.</summary>
    [Signal]
    public partial void OnCharacterDeath(EntityRefCharacter characterRef, EntityRefCharacter killerRef);

    /// <summary>A gate, shield generator or nexus fell.</summary>
    [Signal]
    public partial void OnObjectiveDestroyed(EntityRefCharacter characterRef, EntityRefCharacter killerRef);

    /// <summary>A character earned upgrade points.</summary>
    [Signal]
    public partial void OnGrantUpgradePoints(EntityRefCharacter awardee, FP amount);

    /// <summary>A kill turned into a fatality.</summary>
    [Signal]
    public partial void OnCharacterUseFatality(EntityRefCharacter characterRef, EntityRefCharacter targetRef, AssetRefFatalityData fatalityRef);

    /// <summary>The match is over.</summary>
    [Signal]
    public partial void OnGameEnded(Team WinningTeam);

    /// <summary>A character needs an AI.</summary>
    [Signal]
    public partial void OnCreateAI(EntityRefCharacter characterRef);

    /// <summary>A character's player has taken control back from the AI.</summary>
    [Signal]
    public partial void OnDestroyAI(EntityRefCharacter characterRef);

    /// <summary>An entity was created.</summary>
    [Signal]
    public partial void OnEntityCreated(Entity* entity);

    /// <summary>An entity is being destroyed. Its record can still be read.</summary>
    [Signal]
    public partial void OnEntityDestroy(Entity* entity);

    /// <summary>Two bodies began to touch, at least one of which is a trigger.</summary>
    [Signal]
    public partial void OnTriggerDynamic(DynamicCollisionInfo info);

    /// <summary>A trigger began to touch a static part of the map.</summary>
    [Signal]
    public partial void OnTriggerStatic(StaticCollisionInfo info);

    private T[] Implementers<T>() where T : ISignal => _systems.OfType<T>().ToArray();

    private bool Hears(ISignal system) => _frame.Global->Systems.IsSet(system.RuntimeIndex);
}
