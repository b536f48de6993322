using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>One ability of a character: its numbers per level, its timing, and what happens when it triggers, hits and ends.</summary>
[AssetRef, AssetLink]
public abstract unsafe class AbilityData : AssetObject
{
    public string PrefabName = "";
    public AttackSequenceData AttackSequenceData;

    /// <summary>Set: the ability goes where its user aims. Clear: it goes at the user's target.</summary>
    public bool Skillshot;
    public LevelBasedStatsData[]? levelBasedStatsData;
    public FatalityDataLink Fatality;

    public abstract AbilityType Type();

    public virtual void AbilityAction(Frame frame, Ability* ability, Character* target)
    {
        ability->AbilityResources.HasTriggered = true;
        frame.Events.OnAbilityTriggered(ability->EntityRef);
    }

    /// <summary>Reports a hit; a wall is hit as <see cref="EntityRef.None"/>.</summary>
    public virtual void AbilityHit(Frame frame, EntityRefAbility abilityRef, EntityRef hitEntity) =>
        frame.Events.OnAbilityHit(abilityRef, hitEntity);

    public virtual void AbilityDestroyed(Frame frame, Ability* ability)
    {
        frame.Events.OnAbilityDestroyed(ability->EntityRef);
        frame.DestroyAbility(ability);
    }

    public LevelBasedStatsData GetStatsForLevel(int levelIndex) =>
        LevelTable.At(levelBasedStatsData, levelIndex, LevelBasedStatsData.Empty);

    public LevelBasedStatsData GetStatsForLevel(Ability* ability) => GetStatsForLevel(ability->Level);
}
