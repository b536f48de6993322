using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>What a player reads off the screen, compared with the match.</summary>
public sealed unsafe class DisplayTests : PlayedMatch
{
    private static HealthBarTemplate Colours => HealthBarHelper.CurrentTemplate;

    [Fact]
    public void ABarFollowsItsHeroAndShowsWhoItIsAndHowItFares()
    {
        Open("carnotaurus");
        var entity = Face(4, 1)->EntityRef;
        Seconds(1);
        var enemy = LockstepGame.Frame!.GetCharacter(entity);
        var own = ViewHelper.localPlayerView!.uiBar!;
        Assert.True(entity.TryGetCharacterView(out var enemyView));
        var other = enemyView.uiBar!;
        Assert.Equal((Colours.SelfPlayer, Colours.EnemyPlayer), (own.Color, other.Color));
        Assert.Equal((enemyView.Name, enemy->CharacterStatus.Stats.Level + 1), (other.HeroNamePlate!.Value, other.HeroLevelNumberDisplay!.CurrentValue));
        var above = Camera.Main!.WorldToScreen(enemyView.Transform.Position + new Vector3(enemyView.UI_Offset, 0));
        Assert.InRange(Vector2.Distance(above, new(other.Transform.Position.X, other.Transform.Position.Y)), 0, 1);

        enemy->CharacterStatus.Health /= 2;
        Frames(1);
        Assert.InRange(other.heroScreenHPBarImage!.FillAmount, 0.3f, 0.52f);
        LockstepGame.Frame!.GetCharacter(entity)->Transform2D.Position += new FPVector2(60, 0);
        Seconds(1.2f);
        Assert.Equal(0, other.TopCanvasGroup.Alpha);
        HealthBarDrawer.OnTopDownActivated.Invoke(true);
        Frames(1);
        Assert.Equal((0, 1), (own.GameplayGroup.Alpha, own.TopDownGroup.CombinedAlpha));
    }

    /// <summary>As after a rejoin, when the views come in the middle of a fight.</summary>
    [Fact]
    public void APortraitKnowsAnEnemyWhoIsInSightAlready()
    {
        Open("pyro");
        var view = (HeroView)ViewOf(Face(4, 1));
        Until(() => view.IsVisible, 1);
        LockstepGame.Frame!.GetCharacter(view.EntityRef)->CharacterStatus.Health /= 2;
        view.infoPortrait!.SetUp(view, 0);
        Frames(2);
        Assert.InRange(view.infoPortrait.healthSlider.Value, 0.3f, 0.6f);
    }

    [Fact]
    public void BlowsAddUpInOneNumberThatFliesOffAndIsUsedAgain()
    {
        Open("carnotaurus");
        var (view, numbers) = (ViewHelper.localPlayerView!, DamageNumbersManager.Instance!);
        foreach (var sum in (int[])[11, 21, 31])
        {
            numbers.LocalPlayerTookDamage(FP.Parse("10.2"), view);
            Frames(6);
            Assert.Equal([sum], Shown());
        }
        numbers.LocalPlayerGotHealed(5, view);
        Frames(1);
        Assert.Equal([5, 31], Shown().Order());
        Seconds(2);
        Assert.Empty(Shown());
        var count = Objects.FindAll<DamageNumberDisplay>(includeInactive: true).Count;
        numbers.LocalPlayerTookDamage(31, view);
        Frames(1);
        Assert.Equal([31], Shown());
        DamageNumbersManager.Disable.Invoke(true);
        numbers.LocalPlayerGotHealed(7, view);
        Assert.Equal(count, Objects.FindAll<DamageNumberDisplay>(includeInactive: true).Count);

        static List<int> Shown() => [.. Objects.FindAll<DamageNumberDisplay>().Select(number => (int)number.textRenderer.CurrentValue)];
    }

    [Fact]
    public void MarksAndNumbersAreOffTheScreenTogetherWithWhomTheyBelongTo()
    {
        Open("carnotaurus");
        var (reticle, numbers) = (Objects.Find<AttackTargetReticle>()!, DamageNumbersManager.Instance!);
        var mark = new SceneObject("Target").Transform;
        var hero = ViewHelper.localPlayerView!.Transform.Position;
        reticle.SetTarget(mark);
        Assert.True(IsSeenAt(new(0, 0, 4)));
        Assert.False(IsSeenAt(new(0, 0, 16)));
        Assert.False(IsSeenAt(new(0, 0, -70)));

        // As when a killstreak strikes at the other end of the arena.
        var enemy = Face(0, -70)->EntityRef;
        Frames(2);
        numbers.LocalPlayerGotHealed(5, ViewOf(LockstepGame.Frame!.GetCharacter(enemy)));
        Frames(1);
        Assert.False(IsOnScreen(Objects.Find<DamageNumberDisplay>()!.Transform));

        bool IsSeenAt(Vector3 fromHero)
        {
            mark.Position = hero + fromHero;
            Frames(1);
            return IsOnScreen(reticle.reticleIcon.Transform);
        }

        static bool IsOnScreen(Transform thing) => new Rect(Vector2.Zero, Devices.ScreenSize).Contains(new(thing.Position.X, thing.Position.Y));
    }

    [Fact]
    public void ABossThatChangesSidesChangesTheColourOfItsBar()
    {
        Open("carnotaurus");
        var enemy = Face(4, 1)->EntityRef;
        Assert.Equal(Colours.TeamBoss, ColourAfterTaming(Hero->EntityRef));
        Assert.Equal(Colours.EnemyBoss, ColourAfterTaming(enemy));

        Color ColourAfterTaming(EntityRef captor)
        {
            var frame = LockstepGame.Frame!;
            var lair = frame.GetCamp(frame.Global->ObjectiveController.BossCamp);
            CampTameBoost.TameCampBoost.GrantBoost(frame, lair, frame.GetCharacter(captor), default);
            Frames(3);
            frame = LockstepGame.Frame!;
            return ViewOf(frame.GetCharacter(frame.Global->ObjectiveController.CapturedBoss)).uiBar!.mobScreenHPBarImage!.Color;
        }
    }

    [Fact]
    public void AnEmoteSpeaksAboveItsHeroAndTheDeadSeeWhenTheyComeBack()
    {
        Open("carnotaurus");
        CheckEmote();
        var timer = Objects.Find<DeathTimer>()!;
        Assert.Equal(0, timer.GetComponent<CanvasGroup>()!.Alpha);
        Hero->CharacterData.CharacterDamaged(LockstepGame.Frame!, Hero, default, 100_000, null, ignoreArmor: true);
        Until(() => Hero->CharacterStatus.IsDead);
        Frames(2);
        Assert.Equal(1, timer.GetComponent<CanvasGroup>()!.Alpha);
        Assert.Equal($"{MathF.Ceiling(Hero->CharacterStatus.RespawnTimer.AsFloat)}", ((TextNumberDisplay)timer.numberDisplay).label.Value);
        Until(() => !Hero->CharacterStatus.IsDead, seconds: 60);
        Frames(2);
        Assert.Equal(0, timer.GetComponent<CanvasGroup>()!.Alpha);
    }

    [Fact]
    public void TheMapShowsWhomTheTeamSeesAndLooksAroundAndPings()
    {
        Open("carnotaurus");
        var icons = Objects.Find<MapIconManager>()!;
        var hero = new Vector2(Hero->Transform2D.Position.X.AsFloat / icons.width, Hero->Transform2D.Position.Y.AsFloat / icons.height) + new Vector2(0.5f);
        Assert.Contains(Shown(), icon => Vector2.Distance(icon.AnchorMin, hero) < 0.01f);
        var seen = Shown().Count;
        Face(3, 0);
        Until(() => Shown().Count == seen + 1, seconds: 2);

        var (map, eye) = (Objects.Find<MiniMapCameraTap>()!, Camera.Main!.Transform);
        var home = eye.Position;
        Press(new(0.75f, 0.5f));
        Assert.Equal(map.mapBounds.X / 4, eye.Position.X - CameraController.instance!.cameraOffset.X, 1f);
        Release();
        Assert.Equal(home.X, eye.Position.X, 1f);
        Assert.False(map.miniMapPlayerAlertIcon!.IsPlaying);

        map.OpenMinimap();
        Frames(2);
        Press(new(0.25f, 0.5f));
        Assert.Equal(home.X, eye.Position.X, 1f);
        Release();
        Assert.True(map.miniMapPlayerAlertIcon.IsPlaying);
        Assert.False(map.IsMapOpen);
        Assert.Equal(0.25f, ((RectTransform)map.miniMapPlayerAlertIcon.Transform).AnchorMin.X, 0.01f);

        foreach (var (x, team, isShown) in (ReadOnlySpan<(float, Team, bool)>)[(0.5f, Team.Red, false),
            (1.5f, Team.Blue, false), (float.NaN, Team.Blue, false), (0.5f, Team.Blue, true)])
        {
            map.miniMapPlayerAlertIcon.Stop();
            map.Receive(new(x, 0.5f), (int)team);
            Assert.Equal(isShown, map.miniMapPlayerAlertIcon.IsPlaying);
        }

        List<RectTransform> Shown() => [.. icons.Transform.Children.OfType<RectTransform>().Where(static icon => icon.SceneObject.ActiveSelf)];

        void Press(Vector2 point)
        {
            Devices.MoveMouse(map.MapTransform.ScreenRect.At(point));
            Frames(2);
            Devices.PressMouse();
            Frames(2);
        }

        static void Release()
        {
            Devices.ReleaseMouse();
            Frames(2);
        }
    }

    [Fact]
    public void TheMapKnowsOfACampWhatTheTeamHasSeen()
    {
        Open("carnotaurus");
        var home = Hero->Transform2D.Position;
        var icons = Objects.FindAll<LockstepMappableCamp>().Where(static icon => Camp(icon)->CampData.Type() == CharacterSubType.CampMob).ToList();
        var near = icons.MaxBy(icon => FPVector2.Distance(home, Camp(icon)->Transform2D.Position).AsFloat)!;
        Hero->Transform2D.Position = Camp(near)->Transform2D.Position;
        Until(() => near.view.GetIsVisible(), seconds: 2);
        var far = icons.First(static icon => !icon.view.GetIsVisible());
        foreach (var icon in new[] { near, far })
            (Camp(icon)->CampStatus.IsDead, Camp(icon)->CampStatus.RespawnTimer) = (true, 30);
        Frames(2);
        Assert.Equal((30, 0), (near.SecondsLeft, far.SecondsLeft));
        Assert.InRange(near.IconFill, 0.1f, 0.5f);

        // While the camp is out of sight, its countdown goes on, and the team doesn't see who takes it again.
        Hero->Transform2D.Position = home;
        Until(() => !near.view.GetIsVisible(), seconds: 5);
        Camp(near)->CampStatus.RespawnTimer = 90;
        Seconds(2);
        Assert.InRange(near.SecondsLeft, 22, 28);
        Seconds(near.SecondsLeft + 1);
        Assert.Equal((0, 1, true), (near.SecondsLeft, near.IconFill, Camp(near)->CampStatus.IsDead));

        static Camp* Camp(LockstepMappableCamp icon) => LockstepGame.Frame!.GetCamp(icon.entityPrefabRoot.EntityRef);
    }

    private static void CheckEmote()
    {
        var emote = new CatalogItem
        {
            ItemId = "hello",
            Tags = ["Talk"],
            DisplayName = "<b>Hello</b>",
            CustomData = """{ "text": "Hi!", "Sprite": "elsewhere", "fontSize": 5000 }""",
        };
        PromiseCloudScript.OnGetCatalog.Invoke(Shop.MainCatalog, new() { Catalog = [emote] });
        NotificationMessageManager.QueueMessage.Invoke(new(Hero->CharacterStatus.RuntimeIndex, 0, false, "hello"));
        Seconds(0.5f);
        var speaking = Objects.FindAll<EntityUIBar>().Where(static bar => Bubble(bar) is { SceneObject.ActiveInHierarchy: true, Alpha: > 0 }).ToList();
        Assert.Equal([ViewHelper.localPlayerView!.uiBar!], speaking);
        Assert.Equal(("Hi!", 64), (speaking[0].emoteRenderer.text!.Value, speaking[0].emoteRenderer.text!.Size));

        static CanvasGroup Bubble(EntityUIBar bar) => bar.emoteRenderer.text!.RectTransform.Parent!.SceneObject.GetComponent<CanvasGroup>()!;
    }

    [Theory]
    [InlineData(1920, 1080)]
    [InlineData(1024, 600)]
    [InlineData(2560, 1080)]
    public void TheOpenMapAndTheScoreboardCutNothingElseInTwo(int width, int height)
    {
        Devices.ScreenSize = new(width, height);
        Open("tracker");
        // Waits until the announcement at the start of the match has gone.
        Seconds(2);
        Assert.True(Controls.canUpgrade);
        StagedEvents.Raise(static events => events.OnNexusAttacked(default, ViewHelper.localTeam));
        KillNotificationManager.QueueKillMessage.Invoke("Fern", "Moss", Team.Red);
        Seconds(0.5f);
        var name = ViewHelper.localPlayerView!.uiBar!.HeroNamePlate!.RectTransform.ScreenRect;
        Assert.DoesNotContain(Objects.FindAll<Graphic>().Where(IsSeen),
            part => part.Transform.IsBelow(Find("Feeds")!) && part.RectTransform.ScreenRect.Overlaps(name));
        foreach (var (key, panels) in new[] { (Key.M, new[] { "Map/Frame" }), (Key.Tab, ["Scoreboard/Blue", "Scoreboard/Red"]) })
        {
            Tap(key);
            Seconds(0.5f);
            Assert.Empty(panels.SelectMany(panel => CutBy(Find(panel)!)));
        }
        // The scoreboard has closed the map, and the map closes the scoreboard.
        var (map, scoreboard) = (Objects.Find<MiniMapCameraTap>()!, Objects.Find<ScoreboardManager>()!);
        Assert.Equal((false, true), (map.IsMapOpen, scoreboard.on));
        Tap(Key.M);
        Assert.Equal((true, false), (map.IsMapOpen, scoreboard.on));

        static IEnumerable<string> CutBy(RectTransform panel)
        {
            var area = panel.ScreenRect.Grow(1);
            return Objects.FindAll<Graphic>().Where(IsSeen)
                .Where(part => part.RectTransform.ScreenRect is var place && area.Overlaps(place) && !(area.Contains(place.Min) && area.Contains(place.Max)))
                .Where(part => !part.Transform.IsBelow(panel.Parent!)).Select(static part => PathOf(part.Transform));
        }

        // Labels that float over the world are drawn below the panels.
        static bool IsSeen(Graphic part) => part.IsVisible && CanvasGroup.Around(part.Transform) is not { CombinedAlpha: 0 }
            && Canvas.Around(part.Transform) is { Enabled: true } canvas && !canvas.Transform.IsBelow(Find("Screen/Floating")!);
    }

    [Fact]
    public void AHitSinksIntoABarAndHealingGrowsIn()
    {
        var bar = new SceneObject("Bar", null, active: false).AddComponent<ImpactHealthbar>();
        (bar.m_damageImpactSlider, bar.m_actualHealthSlider, bar.m_healImpactSlider) = (Layer(), Layer(), Layer());
        (bar.m_impactDelay, bar.m_recoverDuration) = (0.5f, 0.5f);
        bar.SceneObject.SetActive(true);
        bar.SetHealthPercent(0.8f);
        bar.AddImpact(0.5f);
        Step();
        Check(0.8f, 0.5f, 0.5f);
        bar.AddImpact(0.4f);
        Step(4);
        Check(0.8f, 0.4f, 0.4f);
        Step(12);
        Check(0.4f, 0.4f, 0.4f);
        bar.AddImpact(1.3f);
        Check(1, 1, 0.4f);
        Step(12);
        Check(1, 1, 1);

        Image Layer()
        {
            var layer = new SceneObject("Layer", bar.Transform).AddComponent<Image>();
            layer.Fill = ImageFill.FromLeft;
            return layer;
        }

        void Check(float damage, float health, float healing)
        {
            Assert.Equal(damage, bar.m_damageImpactSlider!.FillAmount, 0.01f);
            Assert.Equal(health, bar.m_actualHealthSlider!.FillAmount, 0.01f);
            Assert.Equal(healing, bar.m_healImpactSlider!.FillAmount, 0.01f);
        }
    }
}
