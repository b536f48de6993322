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
    public void EveryKindIsEarnedByFightingWorksOnceAndLeavesNothingBehind(string kind, int owner, int ally, int enemy)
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

    [Theory]
    [InlineData(KillstreakArena.Enemy, "AATargetable", true)]
    [InlineData(KillstreakArena.Enemy, "boat", false)]
    [InlineData(KillstreakArena.Ally, "AATargetable", false)]
    public void AntiAirBringsDownEnemyVehiclesOnly(int pilot, string tag, bool isShotDown)
    {
        var drone = Create("large drone");
        drone.killstreakTags = [tag];
        var arena = new KillstreakArena(Create("anti-air"), drone, pilot);
        arena.Charge(KillstreakArena.Owner, KillstreakArena.Enemy);
        arena.Charge(pilot, KillstreakArena.Owner);
        arena.Call(pilot, new(-60, 0));
        arena.Call(KillstreakArena.Owner, default);

        var ends = new List<bool>();
        for (var tick = 0; tick < 600; tick++)
        {
            arena.Match.Tick();
            foreach (var end in arena.Match.Raised<EventKillstreakDestroyedEvent>())
                if (end.owner == arena.Match.HeroOf(pilot)->EntityRef)
                    ends.Add(end.destroyData.hasExpired);
        }
        Assert.Equal([!isShotDown], ends);
    }

    [Fact]
    public void BatteriesStandOnTheirOwnersSideEachOnAPlaceOfItsOwn()
    {
        var arena = new TestArena();
        var battery = arena.Add(new AAKillStreak());
        foreach (var team in new[] { Team.Blue, Team.Red, Team.Blue, Team.Blue, Team.Blue })
            arena.AddPlayer(team).KillstreakData = battery;
        arena.Play();
        var places = new List<FPVector3>();
        for (var all = arena.Frame.GetAllKillstreaks(); all.Next();)
            places.Add(all.Current->Transform3D.Position);
        // The fourth of a team shares the last place.
        Assert.Equal([new(-86, 7, 0), new(86, 7, 0), new(-86, 8, 9), new(-86, 8, -9), new(-86, 8, -9)], places);
    }

    [Theory]
    [InlineData("large drone", true, true)]
    [InlineData("small drone", true, false)]
    [InlineData("mortar", true, false)]
    public void WatchersShowEnemiesToTheirTeamWhileTheyLast(string kind, bool seesNear, bool seesFar)
    {
        var arena = new KillstreakArena(Create(kind));
        var (near, far) = (KillstreakArena.Enemy, KillstreakArena.FarEnemy);
        arena.Charge(KillstreakArena.Owner, near);
        Hide();
        arena.Match.Tick();
        Assert.Equal((false, false), (IsSeen(near), IsSeen(far)));
        arena.Call(KillstreakArena.Owner, new(10, 0));
        Assert.Equal((seesNear, seesFar), (IsSeen(near), IsSeen(far)));
        arena.Match.Tick(600);
        Hide();
        arena.Match.Tick();
        Assert.Equal((false, false), (IsSeen(near), IsSeen(far)));

        bool IsSeen(int seat) => arena.Match.HeroOf(seat)->VisionStatus.VisibleToBlueTeam;

        void Hide()
        {
            arena.Match.HeroOf(near)->VisionStatus = default;
            arena.Match.HeroOf(far)->VisionStatus = default;
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void KillstreaksComeWithTheTierThatHasThem(bool hasThem)
    {
        var arena = new TestArena();
        arena.Tier.KillstreaksEnabled = hasThem;
        arena.AddPlayer(Team.Blue).KillstreakData = arena.Add(Create("mortar"));
        arena.Play();
        Assert.Equal(hasThem, arena.Frame.GetAllKillstreaks().Next());
    }

    [Theory]
    [InlineData(true, false, false)]
    [InlineData(false, true, false)]
    [InlineData(false, false, true)]
    public void AChargedKillstreakWaitsForItsCooldownAndItsOwnersReturn(bool isDead, bool isCooling, bool isCalled)
    {
        var arena = new KillstreakArena(Create("mortar"));
        arena.Charge(KillstreakArena.Owner, KillstreakArena.Enemy);
        arena.Match.HeroOf(KillstreakArena.Owner)->CharacterStatus.IsDead = isDead;
        arena.Match.HeroOf(KillstreakArena.Owner)->CharacterStatus.RespawnTimer = 5;
        arena.Of(KillstreakArena.Owner)->killstreakState.cooldownTimer = isCooling ? 1 : 0;
        arena.Call(KillstreakArena.Owner, new(10, 0));
        Assert.Equal(isCalled, arena.Of(KillstreakArena.Owner)->killstreakState.active);
    }

    [Fact]
    public void ASpentHunterDroneStopsOutOfSight()
    {
        var hunter = Create("hunter");
        hunter.duration = 60;
        var arena = new KillstreakArena(hunter);
        arena.Charge(KillstreakArena.Owner, KillstreakArena.Enemy);
        arena.Call(KillstreakArena.Owner, default, arena.Match.HeroOf(KillstreakArena.Enemy)->EntityRef);
        arena.Match.Tick(3000);
        var way = arena.Of(KillstreakArena.Owner)->Transform3D.Position.To2D() - arena.Match.HeroOf(KillstreakArena.Enemy)->Transform2D.Position;
        Assert.InRange(way.Magnitude, 120, 150);
    }

    [Theory]
    [InlineData(10, 50)]
    [InlineData(30, 42)]
    public void TheRoofOfABaseStopsAGuidedBomb(int roofCentre, int health)
    {
        var arena = new KillstreakArena(Create("hunter"));
        arena.Match.Layout.RedHealZone = new() { Position = new(roofCentre, 0), Shape = ShapeConfig.Box(10, 10) };
        arena.Projectile.levelBasedStatsData![0].Damage = 8;
        arena.Charge(KillstreakArena.Owner, KillstreakArena.Enemy);
        arena.Call(KillstreakArena.Owner, default, arena.Match.HeroOf(KillstreakArena.Enemy)->EntityRef);
        arena.Match.Tick(600);
        Assert.Equal(health, arena.HealthOf(KillstreakArena.Enemy));
    }

    [Fact]
    public void TheEndOfTheMatchEndsEveryKillstreakAndWhatItHasFired()
    {
        var arena = new KillstreakArena(Create("mortar"));
        arena.Charge(KillstreakArena.Owner, KillstreakArena.Enemy);
        arena.Call(KillstreakArena.Owner, new(30, 30));
        arena.Match.Tick(10);
        Assert.True(arena.Frame.GetAllAbilities().Next());
        arena.Frame.Signals.OnGameEnded(Team.Red);
        Assert.Single(arena.Match.Raised<EventKillstreakDestroyedEvent>());
        arena.Frame.EndTick();
        Assert.False(IsBusy(arena));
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
