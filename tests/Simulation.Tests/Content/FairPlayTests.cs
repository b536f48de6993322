using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Simulation.Tests.Content;

/// <summary>What players would try in the real arena, with the game's own numbers.</summary>
public sealed unsafe class FairPlayTests
{
    public static TheoryData<string> Heroes => ["carnotaurus", "dilophosaurus", "duskraptor", "pyro", "scientist", "tracker"];

    public static TheoryData<string> Strikes => ["bomb-run", "hunter-drone", "mortar", "satellite-cannon"];

    [Fact]
    public void NothingHarmsAShieldedNexus()
    {
        var match = new ShippedMatch();
        match.Nexus->CharacterData.CharacterDamaged(match.Frame, match.Nexus, match.Player->EntityRef, 5000, null, ignoreArmor: true);
        Assert.Equal(0, match.HealthLost(match.Nexus));
        Assert.True(match.Nexus->AICharacterStatus.LastDamaged.IsNull);
    }

    [Fact]
    public void TheHunterDroneTakesAnEnemyHeroOrNothing()
    {
        var match = new ShippedMatch(killstreak: "hunter-drone");
        foreach (var target in new[] { match.Nexus, match.Generator, match.Player, match.Frame.GetCharacter(match.BossCamp->Mobs[0]), match.Enemy })
        {
            match.CallKillstreak(target);
            Assert.Equal(target == match.Enemy, match.Killstreak->killstreakState.active);
        }
    }

    [Fact]
    public void ThePulseHealsTheOwnTeamButNoStructure()
    {
        var match = new ShippedMatch(killstreak: "global-pulse");
        var ownGenerator = match.Frame.GetCharacter(match.Frame.Global->ObjectiveController.BlueShieldGen);
        (match.Player->Transform2D.Position, match.Enemy->Transform2D.Position) = (new(-20, 0), new(20, 0));
        match.Wait(seconds: 0.1);
        foreach (var hurt in new[] { match.Player, match.Enemy, ownGenerator })
            hurt->CharacterData.CharacterDamaged(match.Frame, hurt, EntityRefCharacter.None, 200, null, ignoreArmor: true);

        match.CallKillstreak(match.Player);
        Assert.Equal<FP>([0, 200, 200], [match.HealthLost(match.Player), match.HealthLost(match.Enemy), match.HealthLost(ownGenerator)]);
        Assert.Equal(0, match.HealthLost(match.Generator));
    }

    [Theory]
    [MemberData(nameof(Strikes))]
    public void AStrikeHurtsAnArmouredHeroWhoStaysButDoesNotKillAHealthyOne(string killstreak)
    {
        var match = new ShippedMatch(killstreak: killstreak);
        match.Enemy->Transform2D.Position = new(0, 0);
        match.CallKillstreak(match.Enemy);
        match.Wait(seconds: 14);
        var perCharge = match.Enemy->CharacterStatus.Stats.DamageTaken * 1000 / match.Killstreak->killstreakBehaviour!.requirement;
        Assert.InRange(perCharge, 200, 400);
        Assert.False(match.Enemy->CharacterStatus.IsDead);
    }

    /// <summary>Nobody can step in the way of what falls from the sky, so it must take somebody on the ground as well.</summary>
    [Theory]
    [InlineData("bomb-run")]
    [InlineData("satellite-cannon")]
    public void AGeneratorOutlivesTheStrikesOfAWholeTeam(string killstreak)
    {
        var match = new ShippedMatch(killstreak: killstreak);
        match.Frame.RuntimeConfig.Players![0]!.ProfileStatBoosts = new() { AttackMod = 50 };
        match.CallKillstreak(match.Generator);
        match.Wait(seconds: 14);
        var damage = match.Generator->CharacterStatus.Stats.DamageTaken;
        Assert.InRange(damage * 3, 1, match.Generator->CharacterData.MaxHealth(match.Frame, match.Generator) - 1);
    }

    /// <summary>The bots of a newcomer's first matches hit less hard, and would otherwise tear down its base as fast as any.</summary>
    [Fact]
    public void RanksDontHelpAgainstAGeneratorButAHandicapCounts()
    {
        var match = new ShippedMatch();
        var (without, ranked, handicapped) = (LossAt(0), LossAt(50), LossAt(-40));
        Assert.Equal(without, ranked);
        Assert.InRange(handicapped, 0, without / 2);

        FP LossAt(int percent)
        {
            match.Frame.RuntimeConfig.Players![0]!.ProfileStatBoosts = new() { AttackMod = percent };
            var before = match.HealthLost(match.Generator);
            match.Generator->CharacterData.CharacterDamaged(match.Frame, match.Generator, match.Player->EntityRef, 42, null, ignoreArmor: false);
            return match.HealthLost(match.Generator) - before;
        }
    }

    [Theory]
    [MemberData(nameof(Heroes))]
    public void AHeroWhoNeverUpgradesDentsAGeneratorSlowly(string hero)
    {
        var match = new ShippedMatch(hero);
        match.Kill(match.Frame.GetCharacter(match.Frame.GetCamp(match.Generator->AICharacterStatus.ObjectiveProtectorCamp)->Mobs[0]));
        match.Player->Transform2D.Position = new(32, 0);
        match.Attack(match.Generator);
        match.Wait(seconds: 15);
        Assert.InRange(match.HealthLost(match.Generator) / match.Generator->CharacterData.MaxHealth(match.Frame, match.Generator), FP.One / 10, FP.Half);
    }

    [Fact]
    public void ASentinelComesForWhoeverShootsAtItsGeneratorFromAfar()
    {
        var match = new ShippedMatch("tracker");
        match.Player->Transform2D.Position = new(23, -2);
        match.Attack(match.Generator);
        match.Wait(seconds: 10);
        Assert.True(match.Player->CharacterStatus.Stats.DamageTaken > 100);
    }

    [Theory]
    [MemberData(nameof(Heroes))]
    public void TheBossFightsBack(string hero)
    {
        var match = new ShippedMatch(hero);
        match.Player->Transform2D.Position = match.BossCamp->Transform2D.Position + new FPVector2(1, 6);
        match.Attack(match.Frame.GetCharacter(match.BossCamp->Mobs[0]));
        match.Wait(seconds: 8);
        Assert.True(match.Player->CharacterStatus.Stats.DamageTaken > 200);
    }

    [Theory]
    [InlineData("pyro", 1, false)]
    [InlineData("pyro", 1, true)]
    [InlineData("scientist", 2, false)]
    [InlineData("scientist", 2, true)]
    public void AnAimedShotHitsWhoStaysAndMissesWhoStepsAside(string hero, int ability, bool stepsAside)
    {
        var match = new ShippedMatch(hero);
        (match.Player->Transform2D.Position, match.Enemy->Transform2D.Position) = (new(-4, 0), new(4, 0));
        match.Player->CharacterStatus.Stats.XP = 1;
        match.Tick(new() { UpgradeInput = new() { Upgrade = true, AbilityNum = ability } });
        match.Tick(new() { Ability1 = ability == 1, Ability2 = ability == 2, AbilityAim = new(1, 0) });
        // As long as a person needs to see the lane and answer.
        match.Wait(seconds: 0.3);
        match.EnemyStick = new(0, stepsAside ? 1 : 0);
        match.Wait(seconds: 1);
        Assert.Equal(stepsAside, match.HealthLost(match.Enemy) == 0);
    }

    [Fact]
    public void WhoeverIsStoppedByAWallBesideItsEnemyFightsOn()
    {
        var match = new ShippedMatch("carnotaurus");
        match.LearnFirstAbility();
        (match.Player->Transform2D.Position, match.Enemy->Transform2D.Position) = (new(-20, 18), new(-17, 18));
        match.Attack(match.Enemy);
        match.Wait(seconds: 0.6);
        match.Tick(new() { Ability1 = true, AbilityAim = new(0, -1) });
        match.Wait(seconds: 2);
        Assert.InRange(match.Player->Transform2D.Position.Y, 15, 19);
        Assert.True(match.Player->AbilityStatus.SpecialAbilityCooldownTimers[0] > 0 && match.Player->IsAutoAttacking);
    }

    [Fact]
    public void WhoeverChargesFromOneEnemyIntoAnotherFightsOn()
    {
        var match = new ShippedMatch("carnotaurus");
        match.LearnFirstAbility();
        var boss = match.Frame.GetCharacter(match.BossCamp->Mobs[0]);
        match.Player->Transform2D.Position = boss->Transform2D.Position + new FPVector2(0, 5);
        match.Enemy->Transform2D.Position = match.Player->Transform2D.Position + new FPVector2(0, 3);
        match.Attack(boss);
        match.Wait(seconds: 0.6);
        match.Tick(new() { Ability1 = true, AbilityAim = new(0, 1) });
        match.Wait(seconds: 2);
        Assert.True(match.HealthLost(match.Enemy) > 0 && match.Player->IsAutoAttacking);
    }

    [Theory]
    [InlineData(6, 40)]
    [InlineData(10, 0)]
    [InlineData(10, 1)]
    public void WhoeverChargesIntoTheNextEnemyAfterAKillFightsOn(int distance, int ticksAfterTheKill)
    {
        var match = new ShippedMatch("carnotaurus");
        match.LearnFirstAbility();
        var boss = match.Frame.GetCharacter(match.BossCamp->Mobs[0]);
        match.Player->Transform2D.Position = boss->Transform2D.Position + new FPVector2(0, 3);
        match.Enemy->Transform2D.Position = match.Player->Transform2D.Position + new FPVector2(0, distance);
        match.Attack(boss);
        boss->CharacterStatus.Health = 1;
        match.Until(() => boss->CharacterStatus.IsDead);
        for (var tick = 0; tick < ticksAfterTheKill; tick++)
            match.Tick();
        match.UseFirstAbility(aim: new(0, 1));
        match.Wait(seconds: 2);
        Assert.True(match.HealthLost(match.Enemy) > 0 && match.Player->IsAutoAttacking);
    }

    [Fact]
    public void WhoeverChargesAtAnEnemyThatFallsMeanwhileFightsTheNextOne()
    {
        var match = new ShippedMatch("carnotaurus");
        match.LearnFirstAbility();
        var boss = match.Frame.GetCharacter(match.BossCamp->Mobs[0]);
        match.Player->Transform2D.Position = boss->Transform2D.Position + new FPVector2(0, 3);
        match.Enemy->Transform2D.Position = match.Player->Transform2D.Position + new FPVector2(0, 12);
        boss->Transform2D.Position = match.Player->Transform2D.Position + new FPVector2(0, 4);
        match.Attack(boss);
        match.UseFirstAbility(aim: new(0, 1));
        match.Kill(boss);
        match.Wait(seconds: 2);
        Assert.True(match.HealthLost(match.Enemy) > 0 && match.Player->IsAutoAttacking);
    }

    [Theory]
    [InlineData("carnotaurus")]
    [InlineData("duskraptor")]
    public void WhoeverLeapsAwayFromTheNextEnemyAfterAKillStaysAway(string hero)
    {
        var match = new ShippedMatch(hero);
        match.LearnFirstAbility();
        var boss = match.Frame.GetCharacter(match.BossCamp->Mobs[0]);
        match.Player->Transform2D.Position = boss->Transform2D.Position + new FPVector2(0, 5);
        match.Enemy->Transform2D.Position = match.Player->Transform2D.Position + new FPVector2(0, 3);
        match.Attack(boss);
        match.Kill(boss);
        match.UseFirstAbility(aim: new(0, -1));
        match.Wait(seconds: 2);
        Assert.False(match.Player->IsAutoAttacking);
    }

    [Theory]
    [InlineData("carnotaurus", "2")]
    [InlineData("duskraptor", "2")]
    [InlineData("carnotaurus", "4.6")]
    [InlineData("duskraptor", "4.6")]
    public void WhoeverStandsAtTheSideOfAGateWalksAlongItToAttack(string hero, string fromMiddle)
    {
        var match = new ShippedMatch(hero);
        var gate = match.Frame.GetCharacter(match.Frame.Global->ObjectiveController.RedBottomGate);
        match.Player->Transform2D.Position = gate->Transform2D.Position + new FPVector2(FP.Parse("-2.2"), FP.Parse(fromMiddle));
        match.Attack(gate);
        match.Wait(seconds: 1);
        Assert.True(match.Player->AbilityStatus.BasicAbilityCooldownTimer > 0);
    }

    [Fact]
    public void TheWayOutOfTheEnemysBaseLeadsThroughTheGateThatIsOpen()
    {
        var match = new ShippedMatch();
        match.Kill(match.Frame.GetCharacter(match.Frame.Global->ObjectiveController.RedMiddleGate));
        PathfindingHelper.FindPath(match.Frame, match.Player, startPos: new(66, 24), endPos: new(-47, 39));
        ReadOnlySpan<FPVector2> points = match.Player->AICharacterStatus.AIPathfindingPoints.Points;
        Assert.DoesNotContain(points.ToArray(), point => point.X < 58 && point.Y > 20);
    }

    [Fact]
    public void TwoWhoGoAroundAGeneratorInOppositeWaysPassEachOther()
    {
        var match = new ShippedMatch("carnotaurus");
        var middle = match.Generator->Transform2D.Position;
        match.Kill(match.Frame.GetCharacter(match.Frame.GetCamp(match.Generator->AICharacterStatus.ObjectiveProtectorCamp)->Mobs[0]));
        var (playersGoal, enemysGoal) = (middle + new FPVector2(-5, 0), middle + new FPVector2(1, 5));
        match.Send(match.Player, from: middle + new FPVector2(3, -2), to: playersGoal);
        match.Send(match.Enemy, from: middle + new FPVector2(1, -4), to: enemysGoal);
        match.Wait(seconds: 3);
        Assert.InRange(FPVector2.Distance(match.Player->Transform2D.Position, playersGoal), 0, 2);
        Assert.InRange(FPVector2.Distance(match.Enemy->Transform2D.Position, enemysGoal), 0, 2);
    }

    /// <summary>All places are in tenths, seen from the generator.</summary>
    [Theory]
    [InlineData(24, -24, 0, -40, 50, 0)]
    [InlineData(50, -155, 72, -152, -10, -120)]
    [InlineData(41, 111, -5, 96, 72, 95)]
    public void NobodyIsCaughtBetweenASentinelAndItsGeneratorOrAWall(int sentinelX, int sentinelY, int fromX, int fromY, int toX, int toY)
    {
        var match = new ShippedMatch();
        var middle = match.Generator->Transform2D.Position;
        var sentinel = match.Frame.GetCharacter(match.Frame.GetCamp(match.Generator->AICharacterStatus.ObjectiveProtectorCamp)->Mobs[0]);
        var goal = middle + new FPVector2(toX, toY) / 10;
        match.Send(match.Enemy, from: middle + new FPVector2(fromX, fromY) / 10, to: goal);
        var jerks = 0;
        for (var tick = 0; tick < 180; tick++)
        {
            sentinel->Transform2D.Position = middle + new FPVector2(sentinelX, sentinelY) / 10;
            var direction = match.Enemy->CharacterStatus.MoveInputDirection;
            match.Tick();
            if (FPVector2.Distance(direction, match.Enemy->CharacterStatus.MoveInputDirection) > FP.Half)
                jerks++;
        }
        Assert.InRange(FPVector2.Distance(match.Enemy->Transform2D.Position, goal), 0, 2);
        // It sets out and it stops.
        Assert.InRange(jerks, 0, 2);
    }

    [Fact]
    public void WhoeverSlidesToAndFroBehindAWallFindsAnotherWay()
    {
        var match = new ShippedMatch();
        var (goal, behindTheWall) = (new FPVector2(46, -26), new FPVector2(42, -18));
        match.Send(match.Enemy, from: new(43, -10), to: goal);
        match.Enemy->DynamicBody.Velocity = new(7, 0);
        match.Enemy->AICharacterStatus.AIPathfindingPoints = default;
        match.Enemy->AICharacterStatus.AIPathfindingPoints.Points[0] = behindTheWall;
        match.Wait(seconds: 6);
        Assert.InRange(FPVector2.Distance(match.Enemy->Transform2D.Position, goal), 0, 2);
    }

    /// <summary>All but the first of a herd have one place, and none may push the others off it for ever.</summary>
    [Fact]
    public void AGrownHerdComesToRest()
    {
        var match = new ShippedMatch();
        var camps = match.Frame.GetAllCamps();
        while (camps.Next() && camps.Current->CampData.Name != "grazer-camp")
            continue;
        var camp = camps.Current;
        camp->levelData.Level = 2;
        camp->CampData.RespawnCamp(match.Frame, camp);
        // They come home from different sides, and the first one could stop where the others belong.
        FPVector2[] places = [new(-3, 3), new(5, 4), new(5, -1)];
        for (var i = 0; i < places.Length; i++)
            match.Frame.GetCharacter(camp->Mobs[i])->Transform2D.Position = camp->Transform2D.Position + places[i];
        match.Wait(seconds: 5);
        for (var i = 0; i < places.Length; i++)
            Assert.Equal(FPVector2.Zero, match.Frame.GetCharacter(camp->Mobs[i])->DynamicBody.Velocity);
    }

    [Fact]
    public void TheBossStillPaysWhenItsTamedSelfHasFallen()
    {
        var match = new ShippedMatch();
        match.Kill(match.Frame.GetCharacter(match.BossCamp->Mobs[0]));
        match.Kill(match.Frame.GetCharacter(match.Frame.Global->ObjectiveController.CapturedBoss));
        match.Player->CharacterStatus.AttackStatusEffect = default;
        match.BossCamp->CampStatus.RespawnTimer = 0;
        match.Wait(seconds: 0.1);

        match.Kill(match.Frame.GetCharacter(match.BossCamp->Mobs[0]));
        Assert.True(match.Player->CharacterStatus.AttackStatusEffect.Duration > 0);
    }
}
