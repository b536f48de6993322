using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A kind of character: its numbers per level, and how it comes to life, is hurt, dies and returns.</summary>
[AssetRef, AssetLink]
public abstract unsafe partial class CharacterData : AssetObject
{
    public FP Mass;

    /// <summary>The first entry is level 1.</summary>
    public CharacterLevelStats[]? levelStats;

    /// <summary>The stats of a character without levels.</summary>
    public CharacterLevelStats defaultStats;

    public AbilityDataLink BasicAbility;

    public abstract CharacterType Type();

    public abstract CharacterSubType SubType();

    /// <summary>Whether the character comes back by itself after a while.</summary>
    public virtual bool CanRespawn() => true;

    /// <summary>Puts a character of this kind into the match; null when there is no room for another.</summary>
    public abstract Character* CreateCharacter(Frame frame, Team team);

    /// <summary>Who is credited with what the character does: itself, or a pet's hero. Null when that hero is gone.</summary>
    public virtual Character* GetOwner(Frame frame, Character* character) => character;

    /// <summary>What the character belongs to: itself, a pet's hero, a mob's camp.</summary>
    public abstract EntityRefContainer GetSquadRef(Frame frame, Character* character);

    /// <summary>The character's body began to touch another one.</summary>
    public virtual void OnTriggerDynamic(Frame frame, Character* character, Entity* other, DynamicCollisionInfo info)
    {
    }

    public virtual ref readonly CharacterLevelStats GetStatsForLevel(Character* character) =>
        ref GetStatsForLevel(character->CharacterStatus.Stats.Level - 1);

    public virtual ref readonly CharacterLevelStats GetStatsForLevel(int levelIndex)
    {
        if (levelStats is not { Length: > 0 })
            return ref defaultStats;
        return ref levelStats[FPExtensions.Clamp(levelIndex, 0, levelStats.Length - 1)];
    }

    public FP Speed(Frame frame, Character* character) => GetSpeed(frame, character);
    public FP Acceleration(Frame frame, Character* character) => GetAcceleration(frame, character);
    public FP Deceleration(Frame frame, Character* character) => GetDeceleration(frame, character);
    public FP MaxHealth(Frame frame, Character* character) => GetMaxHealth(frame, character);

    protected virtual FP GetSpeed(Frame frame, Character* character) => GetStatsForLevel(character).Speed;
    protected virtual FP GetAcceleration(Frame frame, Character* character) => GetStatsForLevel(character).AccelerationRate;
    protected virtual FP GetDeceleration(Frame frame, Character* character) => GetStatsForLevel(character).DecelerationRate;
    protected virtual FP GetMaxHealth(Frame frame, Character* character) => GetStatsForLevel(character).MaxHealth;

    /// <summary>Creates what all kinds of characters have in common: a view, a body and an empty list of attackers.</summary>
    protected Character* Create(Frame frame, Team team)
    {
        var character = frame.CreateCharacter();
        if (character == null)
        {
            SimulationLog.Error($"{this} can't join the match: all {Character.Capacity} characters are taken.");
            return null;
        }
        ref readonly var stats = ref GetStatsForLevel(character);
        character->CharacterData = this;
        character->CharacterStatus.Team = team;
        character->CharacterStatus.Health = stats.MaxHealth;
        character->Prefab = frame.FindPrefab(stats.PrefabName);
        character->PathfindIndex = -1;
        for (var i = 0; i < AssistHelper.HeroSize; i++)
            character->CharacterStatus.Stats.AssistHelper.Hero[i].Entity.IsNull = true;
        character->DynamicBody.InitDynamic(stats.ShapeConfig, Mass);
        return character;
    }

    /// <summary>A character that finds its own targets: a mob or the boss.</summary>
    protected Character* CreateFighter(Frame frame, Team team, int layer)
    {
        var fighter = Create(frame, team);
        if (fighter == null)
            return null;
        fighter->DynamicBody.Layer = layer;
        fighter->Target.IsNull = true;
        fighter->AITarget.IsNull = true;
        fighter->AICharacterStatus.IsAI = true;
        fighter->AICharacterStatus.LastDamaged.IsNull = true;
        fighter->AICharacterStatus.AIPathfindingPoints.IsNull = true;
        return fighter;
    }
}
