using System.Numerics;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

public sealed unsafe class ControlsTests : PlayedMatch
{
    private const float SnareRange = 10;

    [Fact]
    public void AKeyMovesTheHeroWithinTwoFramesAndLettingGoStopsIt()
    {
        Open("duskraptor");
        var start = ViewHelper.localPlayerView!.Transform.Position;
        Devices.PressKey(Key.D);
        Devices.PressKey(Key.W);
        Frames(2);
        Assert.True(ViewHelper.localPlayerView.Transform.Position.X > start.X);
        Seconds(0.5f);
        var velocity = Hero->DynamicBody.Velocity;
        Assert.True(velocity.X > 1);
        Assert.Equal(velocity.X.AsFloat, velocity.Y.AsFloat, 0.01f);
        Devices.ReleaseKey(Key.D);
        Devices.ReleaseKey(Key.W);
        Seconds(1);
        Assert.Equal(FPVector2.Zero, Hero->DynamicBody.Velocity);
    }

    [Theory]
    [InlineData("keys and mouse")]
    [InlineData("gamepad")]
    [InlineData("fingers")]
    public void AHeroIsPlayedWith(string kind)
    {
        Open("tracker");
        var hands = Hands.Of(kind);
        Assert.False(CanSee("Abilities/First"));
        hands.LearnFirstAbility();
        Until(() => Hero->AbilityStatus.AbilityLevels[1] == 0, 1);
        Frames(2);
        Assert.True(CanSee("Abilities/First"));
        Assert.Equal((kind == "keys and mouse", kind == "gamepad"), (CanSee("How to walk/Keys"), CanSee("How to walk/Stick")));

        // The ability goes where it is aimed while the hero walks on, and the aim shows that place beforehand.
        var aim = new Vector2(0.5f, 0.3f);
        hands.Walk(Vector2.UnitX);
        Seconds(0.3f);
        hands.Aim(aim, SnareRange);
        // Aim helpers that were left on other heroes would be found here too.
        var shown = Assert.Single(Objects.FindAll<MobaPreviewCircle>());
        Assert.True(shown.preview!.Enabled);
        var place = shown.Transform.Position - ViewHelper.localPlayerView!.Transform.Position;
        AssertNear(aim * SnareRange, new(place.X, place.Z), 0.5f);
        Assert.True(Hero->DynamicBody.Velocity.X > 1);
        Assert.Null(NewestArea());
        hands.Fire();
        Until(() => NewestArea() != null, 0.2f);
        AssertNear(aim * SnareRange, NewestArea()!.Value, 0.7f);
        Assert.False(shown.preview.Enabled);
        hands.Stop();
        Recover();

        hands.Aim(aim, SnareRange);
        Assert.True(shown.preview.Enabled);
        hands.Cancel();
        Seconds(0.3f);
        Assert.True(NewestArea() == null && !shown.preview.Enabled);

        // A tap leaves the aim to the game.
        var enemy = Face(5, 0);
        Until(() => enemy->VisionStatus.VisibleToBlueTeam, 1);
        hands.TapFirstAbility();
        Until(() => NewestArea() != null, 0.2f);
        var way = enemy->Transform2D.Position - Hero->Transform2D.Position;
        AssertNear(new(way.X.AsFloat, way.Y.AsFloat), NewestArea()!.Value, 2.5f);
        Recover();

        var health = enemy->CharacterStatus.Health;
        Face(3, 0);
        hands.Attack();
        Seconds(1.5f);
        Assert.True(enemy->CharacterStatus.Health < health);
    }

    [Fact]
    public void AGamepadPointsItsWayOutOfAMatchThatIsOver()
    {
        Open("pyro");
        var gamepad = Devices.Gamepads[0];
        gamepad.Connect();
        new SceneObject("End").AddComponent<NexusBreaker>();
        var button = (RectTransform)Objects.Find<BrakkaUIView>()!.EndGameButton.Transform;
        // A player who still hammers on the attack button doesn't skip the result.
        for (var presses = 0; presses < 300 && !button.SceneObject.ActiveInHierarchy; presses++)
            Tap(GamepadButton.South);
        Frames(2);
        var cursor = Objects.Find<VirtualCursor>()!.cursor!;
        gamepad.SetStick(false, Vector2.Normalize(button.ScreenRect.Center - cursor.ScreenRect.Center));
        Until(() => button.ContainsScreenPoint(cursor.ScreenRect.Center), 3);
        gamepad.SetStick(false, default);
        Tap(GamepadButton.South);
        Assert.Null(LockstepRunner.Current.OrNothing());
    }

    [Fact]
    public void OnAScreenTheStickMovesOnlyTheCursorAndTheFirstClickBringsTheMouseBack()
    {
        Open("pyro");
        var settings = Get<SettingsScreenController>();
        settings.Show();
        Frames(2);
        Devices.MoveMouse(Find("Foot/Done")!.ScreenRect.Center);
        Seconds(0.5f);
        Tap(Key.Up);
        Assert.NotNull(EventSystem.Current!.SelectedObject);

        var gamepad = Devices.Gamepads[0];
        gamepad.Connect();
        gamepad.SetStick(false, Vector2.UnitY);
        Seconds(0.5f);
        gamepad.SetStick(false, default);
        Frames(2);
        Assert.Null(EventSystem.Current.SelectedObject);

        Devices.PressMouse();
        Frames(2);
        Devices.ReleaseMouse();
        Frames(2);
        Assert.False(settings.IsOpen);
    }

    [Fact]
    public void PointsAreOfferedUntilTheLastOneIsSpent()
    {
        Open("scientist");
        var (hands, controls) = (Hands.Of("keys and mouse"), Objects.Find<MobaAbilityButtonsManager>()!);
        ViewHelper.GetLocalLockstepCharacter()->CharacterStatus.Stats.XP = 2;
        hands.LearnFirstAbility();
        Until(() => controls.GetAbilityLevelIndex(1) == 0, 1);
        Assert.Equal((true, 1), (controls.canUpgrade, controls.abilityUpgradeCanvasGroup!.Alpha));

        // When the upgrades were opened by mistake, each way out keeps the point for later.
        foreach (var leave in new[] { Key.U, Key.Escape })
        {
            Tap(Key.U);
            Assert.True(controls.InUpgradeMode);
            Tap(leave);
            Assert.Equal((false, true), (controls.InUpgradeMode, controls.canUpgrade));
        }

        // While the upgrades are open, other keys choose an ability, so its usual one isn't shown.
        Tap(Key.U);
        Assert.Equal([false, false, false], controls.prompts.Select(static prompt => prompt.ActiveSelf));
        Tap(Key.Digit2);
        Until(() => controls.GetAbilityLevelIndex(1) == 1, 1);
        Assert.Equal([true, true, true], controls.prompts.Select(static prompt => prompt.ActiveSelf));
        Assert.False(controls.canUpgrade);
    }

    [Fact]
    public void TheSecondTapOnAnUpgradeDoesNotFireWhatTheFirstHasTaught()
    {
        Open("tracker");
        Devices.SupportsTouch = true;
        TapAt("Abilities/Growth/Announcement");
        Until(() => Controls.InUpgradeMode, 1);
        var place = PlaceOf("Abilities/UpgradeFirst/Face");
        TapAt("Abilities/UpgradeFirst/Face");
        Until(() => !Controls.InUpgradeMode, 0.2f);
        TapOn(place);
        Seconds(0.5f);
        Assert.Equal((0, true), (Hero->AbilityStatus.AbilityLevels[1], Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] <= 0));
        TapAt("Abilities/First/Face");
        Until(() => Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] > 0, 1);

        static void TapAt(string path) => TapOn(PlaceOf(path));

        static void TapOn(Vector2 place)
        {
            Devices.BeginTouch(2, place);
            Frames(3);
            Devices.EndTouch(2);
            Frames(1);
        }
    }

    [Fact]
    public void ButtonsAreLargeForThumbsAloneAndShowWhomTheyCover()
    {
        Open("pyro");
        var face = (RectTransform)Controls.Transform.Find("Abilities/Basic/Face")!;
        var group = face.GetComponent<CanvasGroup>()!;
        Devices.BeginTouch(1, PlaceOf("Stick"));
        Frames(2);
        Devices.EndTouch(1);
        Frames(3);
        var forThumbs = face.ScreenRect.Size.X;
        Tap(Key.Z);
        Assert.True(face.ScreenRect.Size.X < 0.8f * forThumbs);

        var covered = Camera.Main!.ScreenToGround(face.ScreenRect.Center)!.Value - ViewHelper.localPlayerView!.Transform.Position;
        Assert.Equal(1, group.Alpha);
        // A bot that finds itself alone among enemies doesn't stay.
        Until(() => Face((int)MathF.Round(covered.X), (int)MathF.Round(covered.Z)) != null && group.Alpha < 0.5f, 1);
        Face(-5, 0);
        Until(() => group.Alpha == 1, 1);
    }

    [Fact]
    public void AnAreaAroundTheHeroIsShownThereAndNeedsNoEnemy()
    {
        Open("scientist");
        var hands = Hands.Of("keys and mouse");
        hands.LearnFirstAbility();
        hands.Aim(new(1, 0), range: 4);
        Assert.Equal(ViewHelper.localPlayerView!.Transform.Position, Objects.Find<MobaPreviewCircle>()!.Transform.Position);
        hands.Fire();
        Until(() => NewestArea() == Vector2.Zero, 1);
    }

    [Fact]
    public void EscapeClosesTheMapFirstAndThenOpensTheSettingsOverARunningMatch()
    {
        Open("pyro");
        var settings = Bloomet.Instance.GetService<SettingsScreenController>();
        Tap(Key.M);
        Tap(Key.Escape);
        Assert.False(settings.IsOpen);

        // The gear button opens the settings at once; the key first closes what is open.
        var scoreboard = Objects.Find<ScoreboardManager>()!;
        scoreboard.Show();
        Click("Fixed/Pause");
        Assert.True(settings.IsOpen);
        Tap(Key.Escape);
        Tap(Key.Escape);
        Assert.Equal((false, false), (settings.IsOpen, scoreboard.on));

        Tap(Key.Escape);
        var (tick, place) = (LockstepGame.Frame!.Number, Hero->Transform2D.Position);
        Devices.PressKey(Key.D);
        Seconds(0.5f);
        Assert.Equal((true, true, place), (settings.IsOpen, LockstepGame.Frame.Number > tick + 20, Hero->Transform2D.Position));
        Devices.ReleaseKey(Key.D);

        Tap(Key.Escape);
        Devices.PressKey(Key.D);
        Seconds(0.5f);
        Assert.Equal((false, false), (settings.IsOpen, place == Hero->Transform2D.Position));
    }

    [Fact]
    public void AGamepadThatOpensTheSettingsPointsAtTheWayBack()
    {
        Open("pyro");
        var settings = Bloomet.Instance.GetService<SettingsScreenController>();
        Tap(GamepadButton.Start);
        Seconds(0.5f);
        Assert.True(settings.IsOpen);
        Tap(GamepadButton.South);
        Assert.False(settings.IsOpen);
        // In the fight the stick aims again.
        Frames(2);
        Assert.False(Objects.Find<VirtualCursor>()!.Canvas!.Enabled);
    }

    [Fact]
    public void TheMapStaysClosedBelowWhatCoversTheMatch()
    {
        Open("pyro");
        var (settings, map) = (Bloomet.Instance.GetService<SettingsScreenController>(), Objects.Find<MiniMapCameraTap>()!);
        Tap(GamepadButton.Start);
        Seconds(0.5f);
        Tap(GamepadButton.LeftTrigger);
        Assert.Equal((true, false), (settings.IsOpen, map.IsMapOpen));

        // The key is the answer to the question.
        Click(settings.View.RemapperButton);
        Click("Row/Control");
        Seconds(0.3f);
        Tap(Key.M);
        Assert.Equal((true, false), (Shows("M does two things"), map.IsMapOpen));
    }

    private static void Recover()
    {
        Until(() => NewestArea() == null);
        Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] = 0;
        Until(() => !Hero->AbilityStatus.AbilityUseLocked);
    }

    private static bool CanSee(string path) => Controls.Transform.Find(path)!.GetComponent<CanvasGroup>()!.CombinedAlpha > 0.5f;

    private static void AssertNear(Vector2 expected, Vector2 actual, float within) =>
        Assert.True(Vector2.Distance(expected, actual) <= within, $"{actual} is not within {within} of {expected}.");
}
