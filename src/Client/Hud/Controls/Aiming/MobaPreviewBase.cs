using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Base of the previews and aim assists, which belong to a hero's view.</summary>
public abstract unsafe class MobaPreviewBase : Behaviour
{
    public EntityPrefabRoot? entityPrefabRoot;

    protected override void OnCreated() =>
        entityPrefabRoot = entityPrefabRoot.OrNothing() ?? SceneObject.GetComponentInParent<EntityPrefabRoot>();

    public Character* GetHero() =>
        LockstepGame.Frame is { } frame && entityPrefabRoot.IsAlive() ? frame.GetCharacter(entityPrefabRoot.EntityRef) : null;

    public Character* GetTarget()
    {
        var hero = GetHero();
        return hero != null && !hero->Target.IsNull ? LockstepGame.Frame!.GetCharacter(hero->Target) : null;
    }

    public AbilityData? GetAbilityData(int abilityIndex) => HeroAbilities.Of(GetHero(), abilityIndex);

    public LevelBasedStatsData GetLevelStats(int abilityIndex) => HeroAbilities.StatsOf(GetHero(), abilityIndex);

    public PolygonColliderAsset? GetPolygonCollider(int abilityIndex) =>
        GetLevelStats(abilityIndex).ShapeConfig is { Kind: ShapeKind.Polygon } shape
            ? Looks.Of<PolygonColliderAsset>(AssetDatabase.Current.Find<PolygonCollider>(shape.Polygon))
            : null;

    /// <summary>Width and depth of what the ability covers.</summary>
    public Vector2 GetImageScale(int abilityIndex)
    {
        if (GetPolygonCollider(abilityIndex) is { } polygon)
            return polygon.VisualSize;
        var stats = GetLevelStats(abilityIndex);
        return stats.ShapeConfig is { Kind: ShapeKind.Box, BoxExtents: var box }
            ? new(box.X.AsFloat, box.Y.AsFloat)
            : new(2 * GetCircleRadius(abilityIndex), stats.Range.AsFloat);
    }

    /// <summary>An ability without a radius of its own covers its user's body.</summary>
    protected float GetCircleRadius(int abilityIndex) =>
        GetLevelStats(abilityIndex).ShapeConfig is { CircleRadius: var radius } && radius > 0 ? radius.AsFloat : GetBodyRadius();

    protected float GetBodyRadius()
    {
        var hero = GetHero();
        return hero != null && hero->CharacterData is HeroData data
            ? data.GetStatsForLevel(hero).ShapeConfig?.CircleRadius.AsFloat ?? 1
            : 1;
    }

    protected ShapeKind GetPreviewType(int abilityIndex) =>
        Looks.Of<AbilityDataAsset>(GetAbilityData(abilityIndex))?.PreviewType ?? ShapeKind.None;
}
