using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>A shot that flies straight into whatever is in its way, or follows its target.</summary>
public sealed unsafe class ProjectileAbilityData : AbilityData
{
    public ProjectileLevelBasedStatsData[]? ProjectileLevelBasedStatsData;

    public override AbilityType Type() => AbilityType.Projectile;

    /// <summary>A homing shot keeps its body disabled: nothing but its target can be struck by it.</summary>
    public override void AbilityAction(Frame frame, Ability* ability, Character* target)
    {
        base.AbilityAction(frame, ability, target);
        ability->AbilityResources.Timer = 0;
        if (!GetProjectileStatsForLevel(ability).Homing)
            ability->DynamicBody.Enabled = true;
    }

    public ProjectileLevelBasedStatsData GetProjectileStatsForLevel(int levelIndex) =>
        LevelTable.At(ProjectileLevelBasedStatsData, levelIndex, default);

    public ProjectileLevelBasedStatsData GetProjectileStatsForLevel(Ability* ability) =>
        GetProjectileStatsForLevel(ability->Level);
}

/// <summary>How a shot flies at one ability level.</summary>
public struct ProjectileLevelBasedStatsData
{
    public bool Homing;
    public FP Speed;
}
