using System.Text.Json;
using System.Text.Json.Nodes;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// The JSON in which catalogues and replays carry the values of a match. Server and clients merge with the same code, so they play with
/// the same bits. Links travel as item ids, which are the GUIDs of their assets.
/// </summary>
public static class AssetSerializers
{
    public static readonly CatalogJsonSerializer<AbilityData> Abilities = new("Can't merge on null Ability Data", isIndented: true, new JsonKeys()
        .Add<AbilityData>("PrefabName", "AttackSequenceData", "Skillshot", "levelBasedStatsData")
        .Add<AOEAbilityData>("CanHitSelf", "PinnedToCenter", "AOELevelBasedStatsData")
        .Add<ProjectileAbilityData>("ProjectileLevelBasedStatsData")
        .Add<MovementAbilityData>(KeyForm.Integer, "MovementAbilityType")
        .Add<MovementAbilityData>("MovementLevelBasedStatsData")
        .Add<KillstreakAbilityData>("Speed", "Homing", "effectRadius")
        .Add<AttackSequenceData>("StopMovement", "StopDuration", "RampUpDuration", "AttackDuration", "RecoveryDuration")
        .Add<LevelBasedStatsData>("ShapeConfig", "Cooldown", "Damage", "ImpactForce", "Range", "OnHitEffects", "AdditionalAttacks")
        .Add<StatusEffect>("Type", "Duration", "Value", "IsFriendly")
        .Add<MultipleAttackData>("AbilityData", "ActivationDelay")
        .Add<AOELevelBasedStatsData>("DamageDuration")
        .Add<ProjectileLevelBasedStatsData>("Homing", "Speed")
        .Add<MovementLevelBasedStatsData>("Speed")
        .AddShapes());

    public static readonly CatalogJsonSerializer<CharacterData> Characters = new("Can't merge on null Character Data", isIndented: false, new JsonKeys()
        .Add<CharacterData>("mass", "levelStats", "defaultStats", "BasicAbility")
        .Add<HeroData>("HasNearSense", "SpecialAbilities")
        .Add<BossMobData>("SpecialAbilities")
        .Add<PetMobData>("MaxRange")
        .Add<CharacterLevelStats>("Title", "PrefabName", "Speed", "MaxHealth", "Armor", "ViewRange", "HealthRegenRate")
        .Add<CharacterLevelStats>("AccelerationRate", "DecelerationRate", "ShapeConfig")
        .AddShapes());

    public static readonly CatalogJsonSerializer<CampData> Camps = new("Can't merge on null Camp Data", isIndented: true, new JsonKeys()
        .Add<CampData>("levelStats", "defaultStats", "PrefabName")
        .Add<CampLevelStats>("canRespawn", "timeToRespawn", "enemyAggroRange", "mobsMaxDistance", "mobs", "onCapturedBoosts")
        .Add<CampBoostData>("boostType", "duration", "value", "randomWeighting", "boostReference"));

    public static readonly CatalogJsonSerializer<KillstreakData> Killstreaks = new("Can't merge on null Killstreak Data", isIndented: true, new JsonKeys()
        .Add<KillstreakData>("killstreakTags", "requirement", "incrementWeights", "radius", "duration", "cooldownDuration", "tickDuration", "killstreakPrefab")
        .Add<AAKillStreak>("targetTag")
        .Add<AAKillStreak>(KeyForm.Truncated, "idleRotationSpeed")
        .Add<AAKillStreak>("blueAAMissileSpawnPoints", "redAAMissileSpawnPoints")
        .Add<BombRunKillStreak>("maxRange", "cruiseMultiplier", "spawnHeight", "height")
        .Add<CarePackageKillStreak>("height", "droneSpeed")
        .Add<GlobalHealDamageKillStreak>("targetMask")
        .Add<SpyDroneKillStreak>("spawnHeight", "height")
        .Add<MortarKillStreak>("mortarDelay", "mortarAmmo", "flightTime")
        .Add<HunterKillStreak>("droneSpeed", "YawDegreesPerSecond", "height", "shelterHeight")
        .Add<SatCannonKillStreak>("DamageDelay")
        .Add<KillstreakChargeWeight>("killsWeight", "assistsWeight", "sharedWeight", "campsWeight", "objectivesWeight", "selfDeathsWeight")
        .Add<KillstreakChargeWeight>("alliedDeathsWeight", "damageDealtWeight", "damageTakenWeight", "healingDealtWeight", "healingTakenWeight")
        .Add<FPVector3>("x", "y", "z"));

    public static readonly CatalogJsonSerializer<Skin> Skins = new("Can't merge on a null Skin", isIndented: true, new JsonKeys()
        .Add<Skin>("ReleaseDate", "FrameColorEnum", "FrameText", "Rarity", "SkinBase", "heroId", "skinOverrideJson", "AITauntOnKill"));

    /// <summary>The stats of a skin: its hero's as they are now, changed by the skin's own override.</summary>
    public static HeroData Bake(HeroData skin, HeroData? hero, Skin record)
    {
        var baked = hero == null ? skin : Characters.MergeLoad(skin, Characters.ToJSON(hero));
        return (HeroData)Characters.MergeLoad(baked, record.skinOverrideJson.Replace("\\", ""));
    }

    /// <summary>The keys of a custom-data text; an empty or missing text has none.</summary>
    public static JsonObject Parse(string? json) =>
        string.IsNullOrWhiteSpace(json) ? [] : JsonNode.Parse(json) as JsonObject ?? throw new JsonException("Custom data must be an object in braces.");

    /// <summary>Whether a merge failed because of its text.</summary>
    public static bool IsBadText(Exception fault) => fault is JsonException or ArgumentException or OverflowException;
}
