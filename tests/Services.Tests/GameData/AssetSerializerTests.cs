using System.Text.Json;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Services.Tests;

public sealed class AssetSerializerTests
{
    [Fact]
    public void AMergeCopiesWhatItChangesAndKeepsWhatTheTextLeavesOut()
    {
        var boost = new CampBoostData { boostType = CampBoostType.AttackBoost, value = 3, duration = 20, affectEntireTeam = true, broadcastBoost = true };
        var level = new CampLevelStats { canRespawn = true, timeToRespawn = 45, mobs = [new("grazer")], onCapturedBoosts = [boost] };
        var camp = new BasicCamp { Guid = "camp", PrefabName = "nest", levelStats = [level, level] };

        var merged = AssetSerializers.Camps.MergeLoad(camp, """
            {"unknown":1,"levelStats":[{"canRespawn":false,"mobs":["grazer","stranger"],"onCapturedBoosts":[{"boostType":"4","value":0,"duration":0.1}]}]}
            """);

        var stats = Assert.Single(merged.levelStats!);
        Assert.Equal(("camp", "nest", false, (FP)45), (merged.Guid, merged.PrefabName, stats.canRespawn, stats.timeToRespawn));
        Assert.Equal(["grazer", "stranger"], stats.mobs.Select(mob => mob.Guid));
        Assert.Equal(boost with { boostType = CampBoostType.HealthBoost, value = 0, duration = FP.FromRaw(6553) }, stats.onCapturedBoosts![0]);
        Assert.Equal((2, true, boost), (camp.levelStats.Length, camp.levelStats[0].canRespawn, camp.levelStats[0].onCapturedBoosts![0]));
    }

    [Fact]
    public void AWrittenTextRestoresValuesThatWereZeroOrMissing()
    {
        var plain = new MovementAbilityData { levelBasedStatsData = [LevelBasedStatsData.Empty] };
        var changed = AssetSerializers.Abilities.MergeLoad(plain, """
            {"Skillshot":true,"MovementAbilityType":1,"levelBasedStatsData":[{"Damage":9},{"ShapeConfig":{"ColliderType":"Box","BoxExtents":{"x":2}}}]}
            """);
        Assert.Equal(MovementAbilityType.Jump, ((MovementAbilityData)changed).MovementAbilityType);
        Assert.Equal(new FPVector2(2, 0), changed.levelBasedStatsData![1].ShapeConfig!.BoxExtents);
        Assert.Empty(changed.levelBasedStatsData[1].OnHitEffects);

        var text = AssetSerializers.Abilities.ToJSON(plain);
        Assert.Contains("\"MovementAbilityType\": 0", text);
        Assert.Equal(text, AssetSerializers.Abilities.ToJSON(AssetSerializers.Abilities.MergeLoad(changed, text)));
        Assert.All([null, "", "{}", text], same => Assert.Same(plain, AssetSerializers.Abilities.MergeLoad(plain, same)));
    }

    [Theory]
    [InlineData(typeof(AAKillStreak), """{"idleRotationSpeed":-2.5}""", "\"idleRotationSpeed\": -2,")]
    [InlineData(typeof(GlobalHealDamageKillStreak), """{"targetMask":"Enemy, Allied"}""", "\"targetMask\": \"Allied, Enemy\"")]
    [InlineData(typeof(GlobalHealDamageKillStreak), """{"targetMask":"3"}""", "\"targetMask\": \"Allied, Enemy\"")]
    [InlineData(typeof(MortarKillStreak), """{"mortarAmmo":7}""", "\"mortarAmmo\": 7,")]
    public void KillstreaksHaveTheirOwnValueForms(Type kind, string json, string written)
    {
        var merged = AssetSerializers.Killstreaks.MergeLoad((KillstreakData)Activator.CreateInstance(kind)!, json);
        Assert.Contains(written, AssetSerializers.Killstreaks.ToJSON(merged));
    }

    [Theory]
    [InlineData("{ broken", typeof(JsonException))]
    [InlineData("[]", typeof(JsonException))]
    [InlineData("""{"mass":1,"levelStats":5}""", typeof(JsonException))]
    [InlineData("""{"mass":"heavy"}""", typeof(JsonException))]
    [InlineData("""{"mass":1,"mass":2}""", typeof(ArgumentException))]
    [InlineData("""{"mass":1e30}""", typeof(OverflowException))]
    [InlineData("""{"mass":1,"defaultStats":{"ShapeConfig":{"ColliderType":"circle"}}}""", typeof(ArgumentException))]
    public void AFaultyTextIsRefusedWhole(string json, Type error)
    {
        var hero = new HeroData { Mass = 22 };
        var fault = Record.Exception(() => AssetSerializers.Characters.MergeLoad(hero, json));
        Assert.IsAssignableFrom(error, fault);
        Assert.True(AssetSerializers.IsBadText(fault));
        Assert.Equal(22, hero.Mass);
    }
}
