using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Killstreaks;

public sealed unsafe class KillstreakTests
{
    /// <summary>Each kind, called on the enemy, with the health that owner, ally and enemy have afterwards; all begin with 50.</summary>
    public static TheoryData<string, int, int, int> Kinds => new()
    {
        { "hunter", 50, 50, 42 },
        { "care package", 58, 58, 50 },
        { "large drone", 50, 50, 50 },
        { "small drone", 50, 50, 50 },
        { "anti-air", 50, 50, 50 },
        { "bomb run", 50, 50, 42 },
        { "satellite cannon", 50, 50, 42 },
        // A shell burns for two seconds.
        { "mortar", 50, 50, 19 },
        { "global heal", 58, 58, 50 },
        { "global damage", 50, 50, 42 },
    };

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Every_kind_is_earned_by_fighting_works_once_and_leaves_nothing_behind(string kind, int owner, int ally, int enemy)
    {
        var arena = new KillstreakArena(Create(kind));
        arena.Projectile.levelBasedStatsData![0].Damage = kind switch
        {
            "care package" or "global heal" => -8,
            "mortar" => FP.One / 8,
            _ => 8,
        };
        var target = arena.Match.HeroOf(KillstreakArena.Enemy);
        arena.Call(KillstreakArena.Owner, new(10, 0), target->EntityRef);
        Assert.False(arena.Of(KillstreakArena.Owner)->killstreakState.active);

        arena.Charge(KillstreakArena.Owner, KillstreakArena.Enemy);
        arena.Call(KillstreakArena.Owner, new(10, 0), target->EntityRef);
        Assert.True(arena.Of(KillstreakArena.Owner)->killstreakState.active);
        Assert.Single(arena.Match.Raised<EventKillstreakSpawnedEvent>());

        for (var tick = 0; tick < 3000 && IsBusy(arena); tick++)
            arena.Match.Tick();
        Assert.False(IsBusy(arena));
        Assert.Equal((owner, ally, enemy), ((int)arena.HealthOf(0), (int)arena.HealthOf(1), (int)arena.HealthOf(2)));

        // It has to be earned again.
        arena.Match.Tick(61);
        arena.Call(KillstreakArena.Owner, new(10, 0), target->EntityRef);
        Assert.False(arena.Of(KillstreakArena.Owner)->killstreakState.active);
    }

    private static bool IsBusy(KillstreakArena arena) =>
        arena.Of(KillstreakArena.Owner)->killstreakState.active || arena.Frame.GetAllAbilities().Next();

    private static KillstreakData Create(string kind)
    {
        KillstreakData data = kind switch
        {
            "hunter" => new HunterKillStreak(),
            "care package" => new CarePackageKillStreak(),
            "large drone" => new LargeDroneKillStreak(),
            "small drone" => new SmallDroneKillStreak(),
            "anti-air" => new AAKillStreak(),
            // Fast enough to have all its bombs around the target.
            "bomb run" => new BombRunKillStreak { maxRange = 10 },
            "satellite cannon" => new SatCannonKillStreak(),
            "mortar" => new MortarKillStreak { mortarAmmo = 2, flightTime = 1 },
            "global heal" => new GlobalHealDamageKillStreak { targetMask = AllegencesMaskEnum.Allied },
            _ => new GlobalHealDamageKillStreak { targetMask = AllegencesMaskEnum.Enemy },
        };
        data.duration = 8;
        data.tickDuration = kind == "hunter" ? 1 : 4;
        data.radius = kind == "mortar" ? 1 : 5;
        return data;
    }
}
