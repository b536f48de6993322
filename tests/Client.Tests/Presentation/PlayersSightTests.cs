using System.Numerics;
using Thornmaw.Client.DevScenes;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Presentation;

/// <summary>What a player of a team sees. An onlooker sees everybody, and so meets none of these faults.</summary>
public sealed unsafe class PlayersSightTests : PlayedMatch
{
    [Fact]
    public void EveryDeathInSightBurstsAndItsOrbsReachTheKiller()
    {
        Open("pyro");
        Hero->CharacterStatus.CannotBeAttacked = true;
        foreach (var name in (string[])["a hero", "grazer", "gate"])
        {
            var victim = name == "a hero" ? Face(4, 0) : Foe(name);
            Hero->Transform2D.Position = victim->Transform2D.Position - new FPVector2(5, 0);
            Seconds(0.5f);
            Kill(victim, Hero);
            var (burst, dust) = (ViewOf(victim).deathParticlesEffect!, ViewOf(victim).SceneObject.GetComponentInChildren<DeathDustFXHandler>());
            if (dust != null)
                Until(() => dust.deathDustParticleSystem!.Live.Length > 0, 1);
            Until(() => burst.rootParticleSystem!.Live.Length > 10, 1.5f);
            // By now the match has hidden the dead.
            Seconds(1.7f);
            Assert.True(burst.xpParticleSystem!.Live.Length == 10, $"The orbs of {name} are gone.");
            foreach (var orb in burst.xpParticleSystem.Live)
                Assert.InRange(Vector3.Distance(orb.Position, ViewHelper.localPlayerView!.MainRenderer!.Bounds.Center), 0, 1.5f);
        }
    }

    [Fact]
    public void AnEnemyInBrushLeavesNoTraceUntilItComesOut()
    {
        Open("pyro");
        var brush = LockstepGame.Frame!.Layout.Brush[0].Position;
        Hero->Transform2D.Position = brush - new FPVector2(0, 9);
        var enemy = Face(0, 9);
        var view = ViewOf(enemy);
        var tread = view.SceneObject.GetComponentInChildren<Tread>()!;

        Assert.Equal(0, TracesAt(brush));
        Assert.DoesNotContain(tread, Tread.All);
        Assert.True(TracesAt(brush - new FPVector2(0, 5)) > 0);
        Assert.Contains(tread, Tread.All);

        // Holds the enemy at a place, lets it do all that leaves a trace, and counts the particles around it.
        int TracesAt(FPVector2 place)
        {
            Hold(60);
            foreach (var name in (string[])["wade", "respawn", "step-left"])
                view.SequenceController!.Play(Resources.Load<Sequence>("sequences/" + name), view.SceneObject, null);
            StagedEvents.Raise(events => events.OnCharacterDamaged(enemy->EntityRef, Hero->EntityRef, default, 50));
            Hold(10);
            var traces = 0;
            foreach (var system in Objects.FindAll<ParticleSystem>().Where(static system => system.Name is not ("Air" or "Leaves")))
            {
                foreach (var particle in system.Live)
                    traces += Vector3.Distance(particle.Position, place.ToWorld()) < 3 ? 1 : 0;
            }
            return traces;

            void Hold(int frames)
            {
                for (var i = 0; i < frames; i++)
                {
                    (enemy->Transform2D.Position, enemy->AbilityStatus.AbilityUseLocked, enemy->AbilityStatus.AbilityUseLockedTimer) = (place, true, 1);
                    Frames(1);
                }
            }
        }
    }

    [Fact]
    public void WhoeverDiesInBrushIsSeenFallingByThoseWhoStepIn()
    {
        Open("pyro");
        Hero->CharacterStatus.CannotBeAttacked = true;
        var brush = LockstepGame.Frame!.Layout.Brush[0].Position;
        var outside = Hero->Transform2D.Position = brush - new FPVector2(0, 9);
        var enemy = Face(0, 9);
        var view = ViewOf(enemy);
        var body = view.SceneObject.GetComponentInChildren<GraphicsMap>()!;
        Frames(3);
        Kill(enemy, Hero);
        Assert.Equal((false, false), (view.IsVisible, body.IsShown));
        Hero->Transform2D.Position = brush;
        Until(() => body.IsShown, 0.5f);

        // It has burst now, and doesn't appear again.
        Until(() => !body.IsShown, 1.5f);
        Hero->Transform2D.Position = outside;
        Until(() => !view.IsVisible, 0.3f);
        Hero->Transform2D.Position = brush;
        Until(() => view.IsVisible, 0.3f);
        Assert.False(body.IsShown);

        // If it comes back just as its fall ends, it stays.
        enemy->CharacterStatus.RespawnTimer = 0;
        Until(() => !view.IsDead, 0.3f);
        view.OnDespawn();
        Frames(2);
        enemy->Transform2D.Position = brush;
        Until(() => view.IsVisible && body.IsShown, 0.3f);
    }

    [Fact]
    public void WhatAnEnemyLearnsInBrushDoesNotShowWhenItComesOut()
    {
        Open("pyro");
        Hero->CharacterStatus.CannotBeAttacked = true;
        var brush = LockstepGame.Frame!.Layout.Brush[0].Position;
        Hero->Transform2D.Position = brush - new FPVector2(0, 9);
        var enemy = Face(0, 9);
        var (view, growth) = (ViewOf(enemy), ViewOf(enemy).Transform.Find("Growth")!.GetComponent<ParticleSystem>()!);
        Frames(3);
        Learn();
        enemy->Transform2D.Position = brush - new FPVector2(0, 5);
        Until(() => view.IsVisible, 1);
        Frames(10);
        Assert.Equal(0, growth.Live.Length);
        Learn();
        Frames(10);
        Assert.True(growth.Live.Length > 0);

        void Learn() => StagedEvents.Raise(events => events.OnCharacterAppliedUpgrade(enemy->EntityRef, 0));
    }

    [Fact]
    public void WhatAPlayerLearnsWhileDeadShowsAtTheReturn()
    {
        Open("pyro");
        Kill(Hero, Face(5, 0));
        Hero->CharacterStatus.RespawnTimer = 4;
        Until(() => !ViewHelper.localPlayerView!.IsVisible, 3);
        StagedEvents.Raise(events => events.OnCharacterAppliedUpgrade(Hero->EntityRef, 0));
        var growth = ViewHelper.localPlayerView!.Transform.Find("Growth")!.GetComponent<ParticleSystem>()!;
        Until(() => growth.Live.Length > 0, 3);
    }

    [Fact]
    public void ATamedBossAndAHeroThatReturnsAreSeenInTheirPlaceAtOnce()
    {
        Open("pyro");
        var look = ViewOf(Foe("wild-tyrant")).characterGraphic!.Transform.Forward;
        Kill(Foe("wild-tyrant"), Hero);
        Frames(1);
        var tamed = Objects.FindAll<BossView>().Single(static boss => !boss.IsDead);
        Assert.True(tamed.IsVisible);
        Assert.True(Vector3.Dot(tamed.characterGraphic!.Transform.Forward, look) > 0.7f);

        // A hero that falls beside its nexus must not slide home.
        Hero->Transform2D.Position += new FPVector2(10, 0);
        Seconds(0.5f);
        Kill(Hero, Face(5, 0));
        Hero->CharacterStatus.RespawnTimer = 4;
        Until(() => !Hero->CharacterStatus.IsDead);
        var view = ViewHelper.localPlayerView!;
        Assert.InRange(Vector3.Distance(view.Transform.Position, Hero->Transform2D.Position.ToWorld()), 0, 0.1f);
        Frames(1);
        Assert.True(view.IsVisible);
        Until(() => Objects.FindAll<TimedPrefabEffect>().Exists(light => light.Name == "Return"
            && Vector3.Distance(light.Transform.Position, view.Transform.Position) < 1), 0.2f);
    }

    [Fact]
    public void ABossThatEnemiesTameStaysInSightAndOnceItHasFallenTheNextWildOneFallsToo()
    {
        Open("pyro");
        Hero->CharacterStatus.CannotBeAttacked = true;
        var wild = Foe("wild-tyrant");
        Hero->Transform2D.Position = wild->Transform2D.Position + new FPVector2(0, 7);
        Until(() => ViewOf(wild).IsVisible, 0.5f);
        Kill(wild, Face(1, 2));
        Frames(1);
        var tamed = Objects.FindAll<BossView>().Single(static boss => !boss.IsDead);
        Assert.True(tamed.IsVisible);

        Kill(LockstepGame.Frame!.GetCharacter(tamed.EntityRef), Hero);
        LockstepGame.Frame.GetCamp(wild->Owner)->CampStatus.RespawnTimer = 0;
        Until(() => !ViewOf(wild).IsDead, 1);
        Kill(wild, Hero);
        Until(() => ViewOf(wild).deathParticlesEffect!.rootParticleSystem!.Live.Length > 10, 3);
    }

    [Fact]
    public void BlowsAndChargesAreSeenTogetherWithWhoeverMakesThem()
    {
        Open("pyro");
        Hero->Transform2D.Position = default;
        Face(5, 0);
        Seconds(0.4f);
        var enemy = Face(5, 0);
        StagedEvents.Raise(_ => LockstepGame.Frame!.Signals.OnCharacterUseAbility(
            enemy->EntityRef, AssetDatabase.Current.Find<AbilityData>("carnotaurus-charge"), 0, new(-1, 0)));
        Until(() => Objects.FindAll<DangerMark>().Exists(mark => mark.Root!.Name == "carnotaurus-charge" && mark.IsActiveAndEnabled), 0.3f);

        var place = Foe("sentinel")->Transform2D.Position - new FPVector2(2, 0);
        Until(() =>
        {
            (Hero->Transform2D.Position, Hero->CharacterStatus.Health) = (place, 500);
            return Objects.FindAll<TimedEffect>().Exists(blow => Vector3.Distance(blow.Transform.Position, place.ToWorld()) < 3);
        }, 5);
    }

    [Fact]
    public void NoFogLiesOverWhatTheOwnCampsAndABossThatWasWonOverSee()
    {
        Introduce("pyro");
        Begin();
        FogOfWar.Enabled = true;
        var frame = LockstepGame.Frame!;
        var enemy = Face(5, 0)->EntityRef;
        var lair = frame.GetCamp(frame.Global->ObjectiveController.BossCamp);
        Tame(frame.GetCharacter(enemy));
        Assert.Equal(0, SightAtBoss());
        Tame(Hero);
        Assert.True(SightAtBoss() > 0.9f);
        Tame(LockstepGame.Frame!.GetCharacter(enemy));
        Assert.Equal(0, SightAtBoss());

        var camps = LockstepGame.Frame!.GetAllCamps();
        while (camps.Next())
            if (camps.Current->CampData.Name == "strider-camp")
                Assert.Equal(camps.Current->CampStatus.Team == ViewHelper.localTeam, FogOfWar.SightAt(camps.Current->Transform2D.Position.ToWorld()) > 0.9f);

        void Tame(Character* hero) => StagedEvents.Raise(_ => CampTameBoost.TameCampBoost.GrantBoost(LockstepGame.Frame!, lair, hero, default));

        static float SightAtBoss()
        {
            Seconds(1);
            var boss = LockstepGame.Frame!.GetCharacter(LockstepGame.Frame.Global->ObjectiveController.CapturedBoss);
            return FogOfWar.SightAt(boss->Transform2D.Position.ToWorld());
        }
    }

    [Fact]
    public void ANexusOrACampThatWasWronglyForeseenToFallIsTakenBack()
    {
        Open("pyro");
        var (nexus, camera) = ((NexusView)ViewOf(Foe("nexus")), CameraController.instance!);
        StagedEvents.Raise(events => events.OnCharacterDeath(nexus.EntityRef, Hero->EntityRef, default));
        Assert.Equal((nexus.Transform, true), (camera.FollowTarget, nexus.EndGameExplosionObject!.ActiveSelf));
        Frames(2);
        Assert.Equal((ViewHelper.localPlayerView!.Transform, false), (camera.FollowTarget, nexus.EndGameExplosionObject.ActiveSelf));
        Assert.True(nexus.characterGraphic!.ActiveSelf && nexus.shieldObj!.ActiveSelf && !nexus.ruin!.ActiveSelf);

        var camp = StandBeside(Foe("grazer"));
        StagedEvents.Raise(events => events.OnCampCaptured(camp.EntityRef, Hero->EntityRef));
        Assert.True(camp.chestAnimator!.GetBool(Animator.Hash("Open")));
        Frames(2);
        Assert.False(camp.chestAnimator.GetBool(Animator.Hash("Open")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoHasJustDiedSeesTheNexusFallToo(bool usesMap)
    {
        Open("pyro");
        Kill(Hero, Face(4, 0));
        Seconds(1);
        // The dead look around by dragging.
        var place = usesMap ? Find("Map/Surface")!.ScreenRect.Center : Devices.ScreenSize / 2;
        Devices.MoveMouse(place);
        Devices.PressMouse();
        Frames(2);
        Devices.MoveMouse(place + new Vector2(30, 0));
        Frames(2);
        var camera = CameraController.instance!;
        Assert.Equal((null, usesMap), (camera.FollowTarget, camera.IsMapDragging));

        var nexus = Foe("nexus");
        Kill(nexus, Hero);
        Seconds(2);
        Assert.Equal(ViewOf(nexus).Transform, camera.FollowTarget);
        Assert.InRange(Vector3.Distance(camera.Transform.Position - camera.cameraOffset, camera.FollowTarget!.Position), 0, 2);
    }

    [Fact]
    public void AWatcherWhoLooksAroundSeesTheNexusFallToo()
    {
        MatchContent.Load();
        DirectMatch.Open(BotMatch.Create(7, "broken-canopy", null), showsLand: false, isWatched: true);
        Begin();
        BrakkaUIMediator.ForceTopDownOff.Invoke();
        Devices.MoveMouse(Devices.ScreenSize / 2);
        Devices.PressMouse();
        Frames(3);
        Assert.True(CameraController.instance!.IsFree);
        var nexus = ViewHelper.EntityRefToCharacterView.Values.OfType<NexusView>().First();
        var heart = LockstepGame.Frame!.GetCharacter(nexus.EntityRef);
        Kill(heart, heart);
        Frames(5);
        Assert.Equal(nexus.Transform, CameraController.instance.FollowTarget);
    }

    /// <summary>Ground that leaps to and fro flickers over the whole screen, which is a danger to some.</summary>
    [Fact]
    public void TheFallOfANexusShakesThePictureButSlowly()
    {
        Open("pyro");
        Kill(Foe("nexus"), Hero);
        Seconds(0.2f);
        var (camera, way) = (CameraController.instance!.Transform, 0f);
        for (var i = 0; i < 60; i++)
        {
            var place = camera.Position;
            Frames(1);
            way += Vector3.Distance(place, camera.Position);
        }
        Assert.InRange(way, 0.3f, 10);
    }

    [Fact]
    public void ADeadPlayerWatchesTheNextTeamMateWhenOneFalls()
    {
        Open("pyro");
        Kill(Hero, Face(5, 0));
        Hero->CharacterStatus.RespawnTimer = 1000;
        Until(() => Watched() is { isLocalPlayer: false }, 5);
        var first = Watched()!;
        Kill(LockstepGame.Frame!.GetCharacter(first.EntityRef), Foe("nexus"));
        Until(() => Watched() is { IsDead: false } next && next != first, 5);
    }

    [Fact]
    public void WhenAWholeTeamHasFallenItsDeadWatchTheNexusAndThenTheFirstToComeBack()
    {
        Open("pyro");
        foreach (var view in ViewHelper.blueHeroViews)
        {
            var hero = LockstepGame.Frame!.GetCharacter(view.EntityRef);
            Kill(hero, Foe("nexus"));
            hero->CharacterStatus.RespawnTimer = view.isLocalPlayer ? 1000 : 4;
        }
        var camera = CameraController.instance!;
        Until(() => Vector3.Distance(camera.Transform.Position - camera.cameraOffset, NexusView.Own!.Transform.Position) < 1, 3);
        Assert.True(camera.IsFree);
        Until(() => Watched() is { IsDead: false }, 5);
    }

    [Fact]
    public void NothingHangsInTheAirWhenTheMatchIsOver()
    {
        Open("duskraptor");
        var enemy = Face(0, 7);
        Seconds(0.4f);
        StagedEvents.Raise(_ => LockstepGame.Frame!.Signals.OnCharacterUseAbility(
            enemy->EntityRef, AssetDatabase.Current.Find<AbilityData>("pyro-fireball"), 0, new(1, 0)));
        Until(Flies, 0.6f);
        Use("duskraptor-leap", new(-1, 0));
        var body = ViewHelper.localPlayerView!.SceneObject.GetComponentInChildren<LeapArc>()!.Transform;
        Until(() => body.LocalPosition.Y > 1, 0.4f);
        Assert.True(Flies());
        Kill(Foe("nexus"), Hero);
        Until(() => !Flies() && body.LocalPosition.Y == 0, 0.5f);

        static bool Flies() =>
            Objects.FindAll<AbilityView>().Exists(static view => view is { Name: "pyro-fireball", Shot.SceneObject.ActiveInHierarchy: true });
    }

    [Fact]
    public void APotCountsDownByItselfAndIsHeardComingBack()
    {
        Open("pyro");
        Hero->CharacterStatus.CannotBeAttacked = true;
        var pot = Foe("health-pot");
        var (view, camp) = ((HealthPotView)ViewOf(pot), StandBeside(pot));
        Kill(pot, Hero);
        Seconds(3);
        Assert.Equal((1, 0), (view.potUIBar!.TimerUIParent.Alpha, camp.uiBar!.TimerUIParent.Alpha));

        LockstepGame.Frame!.GetCamp(camp.EntityRef)->CampStatus.RespawnTimer = FP.One / 4;
        Until(() => view.RespawnAudio!.IsPlaying, 1);
        Assert.Equal(0, view.potUIBar.TimerUIParent.Alpha);
    }

    [Fact]
    public void TheCountdownOfAnEmptyCampMakesRoomForWhoeverStandsThere()
    {
        Open("pyro");
        Hero->CharacterStatus.CannotBeAttacked = true;
        var view = StandBeside(Foe("grazer"));
        var camp = LockstepGame.Frame!.GetCamp(view.EntityRef);
        (camp->CampStatus.IsDead, camp->CampStatus.RespawnTimer) = (true, 30);
        Assert.Equal((1, 0, 1), (ShownFrom(6), ShownFrom(1), ShownFrom(6)));

        float ShownFrom(int distance)
        {
            Hero->Transform2D.Position = camp->Transform2D.Position - new FPVector2(distance, 0);
            Seconds(0.5f);
            return view.uiBar!.TimerUIParent.Alpha;
        }
    }

    [Fact]
    public void AFinishingBiteClosesJawsOnItsVictimAndThePulseShowsWhomItReaches()
    {
        Open("duskraptor", "global-pulse");
        Face(3, 0);
        Seconds(0.3f);
        Hero->CharacterStatus.Health /= 2;
        Charge();
        Tap(Key.R);
        var place = ViewHelper.localPlayerView!.Transform.Position;
        Assert.Contains(Objects.FindAll<TimedPrefabEffect>(), wave => wave.Name.StartsWith("Mend") && Vector3.Distance(wave.Transform.Position, place) < 5);

        var grazer = Foe("grazer");
        StandBeside(grazer);
        Kill(grazer, Hero);
        StagedEvents.Raise(events => events.OnFatalityUsed(Hero->EntityRef, grazer->EntityRef, AssetDatabase.Current.Find<FatalityData>("duskraptor-feast")));
        Until(() => Objects.Find<ChompDispatcherBehaviour>() is { } jaws && jaws.deathParticleEffect!.rootParticleSystem!.Live.Length > 0, 0.6f);
        Until(() => Objects.Find<ChompDispatcherBehaviour>() == null, 1);
    }

    [Fact]
    public void ABeastAtRestShowsItsFaceUntilItHasAnEnemy()
    {
        Open("pyro");
        var body = ViewOf(Foe("grazer")).characterGraphic!.Transform;
        Assert.True(body.Forward.Z < -0.5f);
        Foe("grazer")->Target = Hero->EntityRef;
        Foe("grazer")->Transform2D.Rotation = 1;
        Until(() => Vector3.Dot(body.Forward, new(-MathF.Sin(1), 0, MathF.Cos(1))) > 0.99f, 1);
    }

    [Fact]
    public void WhomThePlayerHurtsFlashes()
    {
        Open("pyro");
        var enemy = Face(4, 0);
        Frames(3);
        StagedEvents.Raise(events => events.OnCharacterDamaged(enemy->EntityRef, Hero->EntityRef, default, 50));
        Frames(1);
        Assert.Equal(Shader.Highlight, ViewOf(enemy).MainRenderer!.Material.Shader);
    }

    /// <summary>Brings the hero to the camp of a creature or a pot.</summary>
    private static CampView StandBeside(Character* inhabitant)
    {
        Hero->Transform2D.Position = inhabitant->Transform2D.Position - new FPVector2(3, 0);
        Seconds(0.5f);
        Assert.True(inhabitant->Owner.Ref.TryGetPrefabInstance(out var root));
        return root.GetComponent<CampView>()!;
    }

    private static HeroView? Watched() => CameraController.instance!.FollowTarget?.GetComponent<HeroView>();
}
