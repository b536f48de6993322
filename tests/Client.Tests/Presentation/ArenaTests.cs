using System.Numerics;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

/// <summary>What the arena and those in it show a player who walks through it.</summary>
public sealed unsafe class ArenaTests : PlayedMatch
{
    private static Vector3 HeroPlace => ViewHelper.localPlayerView!.Transform.Position;

    [Fact]
    public void TheOwnTeamStandsReadyBelowARoofThatHidesOnlyAboveThePlayer()
    {
        Introduce("tracker");
        Assert.Equal(GameState.Intro, CharacterView.GetLockstepGameState());
        Assert.All(ViewHelper.blueHeroViews, static hero => Assert.True(hero.visionHandler!.GetIsShowing));
        Assert.All(ViewHelper.redHeroViews, static hero => Assert.False(hero.visionHandler!.GetIsShowing));
        Assert.Equal([true, true], Roofs());
        Begin();
        Seconds(0.5f);
        Assert.Equal([false, true], Roofs());
        Put(Hero, -80, 0);
        Seconds(1);
        Assert.Equal([true, true], Roofs());
        // North of the hall, but behind its roof.
        Put(Hero, -92, 16);
        Seconds(1);
        Assert.Equal([false, true], Roofs());

        static bool[] Roofs() =>
            [.. Objects.FindAll<HangarView>().OrderBy(static hall => hall.minBoundsCorner.X).Select(static hall => hall.topHalf!.ActiveSelf)];
    }

    [Fact]
    public void TheRoofLeavesTheOwnTeamInSightOnTheSmallerMapToo()
    {
        Introduce("tracker", map: "training-ground");
        var roof = Objects.FindAll<HangarView>().MinBy(static hall => hall.minBoundsCorner.X)!.topHalf!;
        var edge = roof.GetComponentsInChildren<MeshRenderer>().Max(static part => part.Bounds.Center.X + part.Bounds.Extents.X);
        Assert.All(ViewHelper.blueHeroViews, hero => Assert.True(edge < hero.Transform.Position.X));
    }

    [Fact]
    public void FogLiftsAroundTheOwnTeamAndBrushHidesEnemies()
    {
        Preferences.SetInt("FOW", 1);
        Introduce("pyro");
        Begin();
        var enemy = Face(0, 0);
        Assert.True(enemy->EntityRef.TryGetCharacterView(out var view));
        foreach (var (x, y, isSeen) in (ReadOnlySpan<(int, int, bool)>)[(-13, -4, true), (-13, 6, false), (60, 30, false)])
        {
            // Both are put back in every frame, so that the enemy has no time to strike, which would reveal it.
            for (var frame = 0; frame < 60; frame++)
            {
                Put(Hero, -24, 0);
                Put(enemy, x, y);
                enemy->VisionStatus.RevealTimer = 0;
                Frames(1);
            }
            Assert.Equal(isSeen, view.MainRenderer!.Enabled);
        }
        Assert.InRange(FogOfWar.SightAt(HeroPlace + new Vector3(8, 0, 0)), 0.9f, 1);
        Assert.InRange(FogOfWar.SightAt(view.Transform.Position), 0, 0.1f);
    }

    [Fact]
    public void AllBeastsOfGrownHerdsShowTheirFaces()
    {
        Open("tracker");
        var camps = LockstepGame.Frame!.GetAllCamps();
        while (camps.Next())
        {
            camps.Current->levelData.Level = 2;
            camps.Current->CampData.RespawnCamp(LockstepGame.Frame, camps.Current);
        }
        Seconds(1);
        Assert.All(Objects.FindAll<RestingStance>(), static beast => Assert.True(Vector3.Transform(Vector3.UnitZ, beast.body.Rotation).Z < 0));
    }

    [Fact]
    public void ACapturedCampPaysOutToItsCaptor()
    {
        Open("tracker", boosts: new() { AttackMod = 900 });
        Put(Hero, -34, 8);
        Seconds(0.5f);
        var camp = Objects.FindAll<CampView>().MinBy(static camp => Vector3.Distance(camp.Transform.Position, HeroPlace))!;
        var riches = camp.chestOpenParticleSystem!;
        Assert.True(camp.chestActiveParticleSystem!.IsEmitting && riches.Live.IsEmpty);
        for (var i = 0; i < 60 && Hero->CharacterStatus.Stats.CampsDefeated == 0; i++)
            Tap(Key.Space);
        Seconds(0.6f);
        Assert.True(camp.chestAnimator!.GetBool(Animator.Hash("Open")) && !camp.chestActiveParticleSystem.IsEmitting);
        Assert.False(IsAnyAtTheHero());
        Until(IsAnyAtTheHero, seconds: 1.2f);

        bool IsAnyAtTheHero() => riches.Live.ToArray().Any(static coin => Vector3.Distance(coin.Position, HeroPlace) < 1.2f);
    }

    [Fact]
    public void AFallenGeneratorLeavesARuinAndTakesOnlyItsOwnShieldsAlong()
    {
        Open("pyro", boosts: new() { AttackMod = 100 });
        Assert.Equal((4, 4), (Shields(side: -1), Shields(side: 1)));
        var generator = Objects.FindAll<ObjectiveView>().Single(static view => view is not (GateView or NexusView) && view.Transform.Position.X > 0);
        var status = &LockstepGame.Frame!.GetCharacter(generator.EntityRef)->CharacterStatus;
        // Left alone, it would mend before the first blow.
        (status->Health, status->HealthRegenTimer) = (1, 6);
        Put(Hero, 32, 0);
        Tap(Key.X);
        Seconds(0.4f);
        Tap(Key.Space);
        Until(() => generator.IsDead, seconds: 3);
        Frames(3);
        Assert.Equal((4, 0), (Shields(side: -1), Shields(side: 1)));
        Assert.True(generator.ruin!.ActiveInHierarchy && !generator.characterGraphic!.ActiveInHierarchy);

        static int Shields(int side) =>
            Renderer.All.Count(surface => surface.SharedMaterial?.Shader == Shader.Field && surface.Transform.Position.X * side > 50);
    }

    [Fact]
    public void ALeapLeavesTheGroundAndComesDownAgain()
    {
        Open("duskraptor");
        var hands = Hands.Of("keys and mouse");
        hands.LearnFirstAbility();
        var body = ViewHelper.localPlayerView!.graphicsParent!;
        hands.Aim(new(0, 1), range: 9);
        hands.Fire();
        Until(() => body.Position.Y > 1.5f, seconds: 1);
        Until(() => body.Position.Y == 0, seconds: 1);
        Assert.InRange(HeroPlace.Z, 6, 10);
    }

    [Fact]
    public void AHeroComesBackAtHomeWithoutFlyingThere()
    {
        Open("tracker");
        Put(Hero, 0, 0);
        Seconds(0.5f);
        Kill(Hero, Face(3, 0));
        // Three ticks run between two pictures, as on a slow machine.
        SecondsPerFrame = 0.05f;
        Until(() => !Hero->CharacterStatus.IsDead, seconds: 60);
        Assert.InRange(Vector3.Distance(HeroPlace, Hero->Transform2D.Position.ToWorld()), 0, 1);
    }

    [Fact]
    public void WhatStrikesAroundItsUserBurstsThereWhereverItWasAimed()
    {
        Open("carnotaurus");
        Use("carnotaurus-roar", new(1, 0));
        AbilityView? roar = null;
        Until(() => (roar = Objects.FindAll<AbilityView>().Find(static view => view.activatedGraphic!.ActiveSelf)) is not null, seconds: 1);
        for (var frame = 0; frame < 4; frame++)
        {
            Assert.InRange(Vector3.Distance(roar!.activatedGraphic!.Transform.Position, Hero->Transform2D.Position.ToWorld()), 0, 0.01f);
            Frames(1);
        }
    }

    private static void Put(Character* character, int x, int y) => character->Transform2D.Position = new FPVector2(x, y);
}
