using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Camps;

public sealed unsafe class CampTests
{
    [Fact]
    public void FourCapturesRaiseTheLevelAndTheNextMobsAreThoseOfTheNewOne()
    {
        var arena = new CampArena(new BasicCamp());
        var strongMob = arena.Match.Add(new CampMobData { Mass = 1, defaultStats = CampArena.MobStats });
        var weak = arena.Data.defaultStats;
        arena.Data.levelStats = [weak, weak with { timeToRespawn = 5, mobs = [strongMob, strongMob] }];
        arena.Match.Play();
        for (var capture = 1; capture <= 4; capture++)
        {
            Assert.Equal((1, false), (arena.Camp->levelData.Level, arena.Camp->CampStatus.IsDead));
            arena.Capture(arena.Match.HeroOf(0));
            Assert.True(arena.Camp->CampStatus.IsDead);
            if (capture < 4)
                arena.Match.Tick(125);
        }
        Assert.Equal((2, (FP)0, (FP)5), (arena.Camp->levelData.Level, arena.Camp->levelData.XP, arena.Camp->CampStatus.RespawnTimer));

        arena.Match.Tick(290);
        Assert.True(arena.Camp->CampStatus.IsDead);
        arena.Match.Tick(15);
        Assert.Equal(2, arena.Camp->CampStatus.MobsAlive);
        Assert.Equal(strongMob, arena.Mob(0)->CharacterData);
        Assert.Equal(2, arena.Mob(1)->CharacterStatus.Stats.Level);
        Assert.Equal(2, FPMath.RoundToInt(FPVector2.Distance(arena.Mob(0)->Transform2D.Position, arena.Mob(1)->Transform2D.Position)));
    }

    [Fact]
    public void APotWorksOnceForALivingHeroAndReturnsWithItsCamp()
    {
        var heal = new CampBoostData { boostType = CampBoostType.HealthBoost, value = -30, randomWeighting = 1 };
        var arena = new CampArena(new InanimateCamp(), heal);
        arena.Match.Play();
        var hero = arena.Match.HeroOf(0);
        hero->CharacterStatus.Health = 50;
        hero->CharacterStatus.HealthRegenTimer = 100;
        hero->Transform2D.Position = new(0, 0);

        arena.Match.Tick(100);
        Assert.Equal(80, hero->CharacterStatus.Health);
        Assert.True(arena.Mob(0)->CharacterStatus.IsDead);
        Assert.False(arena.Mob(0)->DynamicBody.Enabled);

        hero->Transform2D.Position = new(10, 0);
        arena.Match.Tick(30);
        Assert.False(arena.Mob(0)->CharacterStatus.IsDead);
        Assert.Equal(80, hero->CharacterStatus.Health);
        hero->Transform2D.Position = new(0, 0);
        arena.Match.Tick(2);
        Assert.Equal(100, hero->CharacterStatus.Health);
    }

    [Theory]
    [InlineData("4.9", true)]
    [InlineData("5", false)]
    public void WhereThereAreNoCampMobsAHeroTakesACampByComingClose(string distance, bool isCaptured)
    {
        var arena = new CampArena(new BasicCamp());
        arena.Match.Tier.Characters = [];
        arena.Match.Play();
        Assert.False(arena.Camp->CampStatus.IsDead);
        Assert.Null(arena.Frame.GetCharacter(arena.Camp->Mobs[0]) == null ? null : "a mob");
        arena.Match.HeroOf(0)->Transform2D.Position = new(FP.Parse(distance), 0);
        arena.Match.Tick();
        Assert.Equal(isCaptured, arena.Camp->CampStatus.IsDead);
    }

    [Fact]
    public void WhoeverHurtsAGuardedStructureHasItsProtectorOnThem()
    {
        var match = new TestArena();
        match.Tier.Characters =
        [
            new() { isEnabled = true, type = CharacterSubType.ShieldGenerator },
            new() { isEnabled = true, type = CharacterSubType.Protector },
        ];
        var layout = match.Layout;
        layout.BlueShieldGeneratorData = layout.RedShieldGeneratorData = match.Add(new ShieldGeneratorData { defaultStats = CampArena.MobStats });
        var protector = match.Add(new ProtectorData { Mass = 1, defaultStats = CampArena.MobStats });
        layout.ProtectorCampData = match.Add(new ProtectorCamp { defaultStats = new() { mobs = [protector] } });
        layout.BlueProtectorCampsLocation = [TestArena.At(-10, 0), TestArena.At(-20, 0)];
        layout.BlueShieldGenProtectorPatrolLocations = [TestArena.At(1, 2)];
        match.AddPlayer(Team.Red);
        var frame = match.Play();

        // The second place would guard a nexus, which this match doesn't have.
        var camps = frame.GetAllCamps();
        Assert.True(camps.Next());
        var guard = frame.GetCharacter(camps.Current->Mobs[0]);
        Assert.False(camps.Next());
        Assert.Equal((Team.Blue, new FPVector2(-10, 5), new FPVector2(1, 2)), (
            guard->CharacterStatus.Team, guard->Transform2D.Position, guard->AICharacterStatus.PatrolLocations[0]));

        var generator = frame.GetCharacter(frame.Global->ObjectiveController.BlueShieldGen);
        generator->CharacterData.CharacterDamaged(frame, generator, match.HeroOf(0)->EntityRef, 1, null, true);
        Assert.Equal(match.HeroOf(0)->EntityRef, guard->AICharacterStatus.LastDamaged.Ref);
    }
}
