using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Camps;

public sealed unsafe class CampBoostTests
{
    [Fact]
    public void OverManyCapturesBoostsFollowTheirWeights()
    {
        var arena = new CampArena(
            new BasicCamp(),
            Speed(value: 1, weight: 1), Speed(value: 2, weight: 0), Speed(value: 3, weight: 3), Speed(value: 4, weight: -1));
        arena.Match.Play();
        var granted = new int[5];
        for (var i = 0; i < 10_000; i++)
        {
            arena.Frame.ReleaseEvents();
            arena.Data.CaptureCamp(arena.Frame, arena.Camp, arena.Match.HeroOf(0));
            foreach (var boost in arena.Match.Raised<EventOnCampBoostGranted>())
                granted[(int)boost.boostData.value]++;
        }
        Assert.InRange(granted[1], 2_350, 2_650);
        Assert.Equal((0, 10_000 - granted[1], 10_000), (granted[2], granted[3], granted[4]));
    }

    [Fact]
    public void ABoostForTheTeamReachesAllItsHeroesAndIsToldOnce()
    {
        var arena = new CampArena(new BasicCamp(), Speed(value: 2, weight: 1) with { affectEntireTeam = true });
        arena.Match.AddPlayer(Team.Blue);
        arena.Match.Play();
        arena.Capture(arena.Match.HeroOf(0));
        Assert.Equal<EntityRef>(arena.Match.HeroOf(0)->EntityRef, Assert.Single(arena.Match.Raised<EventOnCampBoostGranted>()).target);
        Assert.Equal((2, 1, 2), (SpeedOf(0), SpeedOf(1), SpeedOf(2)));

        int SpeedOf(int seat) => (int)arena.Match.HeroOf(seat)->CharacterStatus.MovementStatusEffect.Value;
    }

    [Fact]
    public void AHeroGetsTwoPetsAndThenTheNeediestOneIsCaredFor()
    {
        var match = new CampArena(new BasicCamp());
        var pet = match.Match.Add(new PetMobData { Mass = 1, defaultStats = CampArena.MobStats });
        match.Data.defaultStats.onCapturedBoosts = [new() { boostType = CampBoostType.SpawnPetBoost, boostReference = pet, randomWeighting = -1 }];
        match.Match.Play();
        var hero = match.Match.HeroOf(0);
        Grant();
        Grant();
        var first = match.Frame.GetCharacter(hero->Pets[0]);
        var second = match.Frame.GetCharacter(hero->Pets[1]);
        Assert.Equal((hero->EntityRef, Team.Blue), (second->Owner.Ref, second->CharacterStatus.Team));

        (first->CharacterStatus.Health, second->CharacterStatus.Health) = (15, 10);
        Grant();
        Assert.Equal((15, 20), (first->CharacterStatus.Health, second->CharacterStatus.Health));
        pet.CharacterDeath(match.Frame, second, EntityRefCharacter.None, null);
        Grant();
        Assert.Equal((false, 15), (second->CharacterStatus.IsDead, first->CharacterStatus.Health));

        // When a pet strikes the last blow, the capture counts for its hero.
        match.Capture(first);
        Assert.Equal<EntityRef>(hero->EntityRef, Assert.Single(match.Match.Raised<EventOnCampCaptured>()).killer);

        void Grant() => match.Data.CaptureCamp(match.Frame, match.Camp, hero);
    }

    [Fact]
    public void TheBossChangesSidesWithItsLairAndStaysDeadOnceItHasFallen()
    {
        var match = new TestArena();
        match.Tier.Characters = [new() { isEnabled = true, type = CharacterSubType.BossMob }];
        var wildBoss = match.Add(new BossMobData { Mass = 5, defaultStats = CampArena.MobStats });
        match.Layout.BossData = match.Add(new BossData { Mass = 5, defaultStats = CampArena.MobStats });
        match.Layout.BossCampData = match.Add(new BossCamp
        {
            defaultStats = new()
            {
                canRespawn = true,
                mobs = [wildBoss],
                onCapturedBoosts = [new() { boostType = CampBoostType.TameCampBoost, randomWeighting = 1 }],
            },
        });
        match.Layout.BossCampLocation = TestArena.At(0, 10);
        match.AddPlayer(Team.Blue);
        match.AddPlayer(Team.Red);
        var frame = match.Play();

        Capture(0);
        var boss = frame.GetCharacter(frame.Global->ObjectiveController.CapturedBoss);
        Assert.Equal((Team.Blue, Layers.BlueMob, new FPVector2(0, 10)), State());
        boss->Transform2D.Position = new(5, 5);
        Capture(1);
        Assert.Equal((Team.Red, Layers.RedMob, new FPVector2(0, 10)), State());
        boss->CharacterData.CharacterDeath(frame, boss, match.HeroOf(0)->EntityRef, null);
        Capture(0);
        Assert.Empty(match.Raised<EventOnCampBoostGranted>());
        match.Tick(10);
        Assert.True(boss->CharacterStatus.IsDead);

        (Team, int, FPVector2) State() => (boss->CharacterStatus.Team, boss->DynamicBody.Layer, boss->Transform2D.Position);

        void Capture(int seat)
        {
            match.Tick(2);
            var wild = frame.GetCharacter(frame.GetCamp(frame.Global->ObjectiveController.BossCamp)->Mobs[0]);
            wild->CharacterData.CharacterDeath(frame, wild, match.HeroOf(seat)->EntityRef, null);
        }
    }

    private static CampBoostData Speed(int value, int weight) =>
        new() { boostType = CampBoostType.SpeedBoost, value = value, duration = 5, randomWeighting = weight };
}
