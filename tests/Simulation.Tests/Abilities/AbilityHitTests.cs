using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Abilities;

public sealed unsafe class AbilityHitTests
{
    private static readonly FPVector2 Right = new(1, 0);

    public static TheoryData<string, string[]> Targets => new()
    {
        { "melee", ["enemy"] },
        { "straight shot", ["ally", "enemy"] },
        { "homing shot", ["enemy"] },
        { "homing shot without a size", ["enemy"] },
        { "area", ["ally", "enemy", "far enemy"] },
        { "area with its user", ["user", "ally", "enemy", "far enemy"] },
        { "charge", ["ally", "enemy"] },
        { "charge at a target", ["ally", "enemy"] },
        { "jump", ["enemy", "far enemy"] },
        { "jump onto a target", ["enemy"] },
    };

    [Theory]
    [MemberData(nameof(Targets))]
    public void EachKindStrikesWhomItMayAndNobodyElse(string kind, string[] expected)
    {
        var arena = new AbilityArena(Create(kind)).Play();
        Assert.Equal(expected, arena.Use(Right));

        // Nobody is damaged twice, and friends not at all.
        for (var seat = 0; seat < AbilityArena.Names.Length; seat++)
        {
            var isHurt = seat >= AbilityArena.Enemy && expected.Contains(AbilityArena.Names[seat]);
            Assert.Equal(isHurt ? 90 : 100, arena[seat]->CharacterStatus.Health);
        }
    }

    [Theory]
    [InlineData("melee")]
    [InlineData("straight shot")]
    [InlineData("area")]
    [InlineData("charge")]
    public void AHardHitThrowsItsVictimBack(string kind)
    {
        // A charge shoves whom it meets, however soft the hit.
        Assert.True(PlaceAfter(10) > PlaceAfter(0));

        FP PlaceAfter(int impactForce)
        {
            var ability = Create(kind);
            ability.levelBasedStatsData![0].ImpactForce = impactForce;
            var arena = new AbilityArena(ability).Play();
            arena.Use(Right);
            arena.Match.Tick();
            return arena[AbilityArena.Enemy]->Transform2D.Position.X;
        }
    }

    private static AbilityData Create(string kind)
    {
        AbilityData ability = kind.Split(' ')[0] switch
        {
            "melee" => new MeleeAbilityData(),
            "straight" => new ProjectileAbilityData { ProjectileLevelBasedStatsData = [new() { Speed = 20 }] },
            "homing" => new ProjectileAbilityData { ProjectileLevelBasedStatsData = [new() { Speed = 20, Homing = true }] },
            "area" => new AOEAbilityData { CanHitSelf = kind.EndsWith("user"), AOELevelBasedStatsData = [new() { DamageDuration = 1 }] },
            "charge" => new MovementAbilityData { MovementLevelBasedStatsData = [new() { Speed = 15 }] },
            _ => new MovementAbilityData { MovementAbilityType = MovementAbilityType.Jump, MovementLevelBasedStatsData = [new() { Speed = 15 }] },
        };
        ability.Skillshot = kind is "straight shot" or "charge" or "jump" || kind.StartsWith("area");
        var shape = kind switch
        {
            "melee" or "homing shot without a size" or "jump onto a target" => null,
            "area" or "area with its user" => ShapeConfig.Circle(10),
            "jump" => ShapeConfig.Circle(2),
            _ => ShapeConfig.Circle(FP.Half),
        };
        ability.levelBasedStatsData = [LevelBasedStatsData.Empty with { Damage = 10, Range = kind == "jump" ? FP.Parse("7.5") : 12, ShapeConfig = shape }];
        return ability;
    }
}
