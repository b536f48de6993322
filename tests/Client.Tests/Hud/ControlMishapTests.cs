using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Hud;

/// <summary>Players who press too early, slip, or do two things at once.</summary>
public sealed unsafe class ControlMishapTests : PlayedMatch
{
    private const float SnareRange = 10;

    private static MiniMapCameraTap Map => Objects.Find<MiniMapCameraTap>()!;
    private static bool ShowsAim => Objects.Find<MobaPreviewCircle>()!.preview!.Enabled;

    [Theory]
    [InlineData("keys and mouse")]
    [InlineData("gamepad")]
    [InlineData("fingers")]
    public void AnAbilityLetGoBeforeItIsReadyGoesWhereItWasAimedWith(string kind)
    {
        var hands = Learn(kind);
        Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] = 9;
        hands.Aim(new(0, 0.7f), SnareRange);
        Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] = FP.One * 2 / 5;
        hands.Fire();
        Until(() => NewestArea() != null, 1);
        Assert.InRange(Vector2.Distance(new(0, 7), NewestArea()!.Value), 0, 0.7f);
    }

    [Theory]
    [InlineData("keys and mouse")]
    [InlineData("fingers")]
    public void AnAimThatMovesInTheMomentOfTheReleaseStillCountsWith(string kind)
    {
        var hands = Learn(kind);
        hands.Aim(new(0.7f, 0), SnareRange);
        hands.MoveAim(new(0, 0.7f), SnareRange);
        hands.Fire();
        Until(() => NewestArea() != null, 1);
        Assert.InRange(Vector2.Distance(new(0, 7), NewestArea()!.Value), 0, 0.7f);
    }

    [Theory]
    [InlineData(1, 60)]
    [InlineData(6, 60)]
    [InlineData(1, 14)]
    public void AStickLetGoBeforeTheButtonLeavesTheAimWhereItWas(int framesBefore, int frameRate)
    {
        var hands = Learn("gamepad");
        SecondsPerFrame = 1f / frameRate;
        var aim = new Vector2(0.5f, 0.8f);
        hands.Aim(aim, SnareRange);
        // A thumb that draws the stick back aims nearer. Then it lets go, and the stick springs back.
        foreach (var push in new[] { 0.95f, 0.9f, 0.85f, 0.8f, 0.75f, 0.7f, 0.65f, 0.3f, 0 })
        {
            hands.MoveAim(push * aim, SnareRange);
            Frames(1);
        }
        Frames(framesBefore);
        hands.Fire();
        Until(() => NewestArea() != null, 1);
        Assert.InRange(Vector2.Distance(0.7f * SnareRange * aim, NewestArea()!.Value), 0, 0.7f);
    }

    [Fact]
    public void ARollGoesWhereTheStickAimedItThoughTheHeroWalksElsewhere()
    {
        Open("tracker");
        (Hero->AbilityStatus.AbilityLevels[2], Hero->AbilityStatus.SpecialAbilityLocked[1]) = (0, false);
        var gamepad = Devices.Gamepads[0];
        gamepad.Connect();
        gamepad.SetStick(false, Vector2.UnitY);
        Frames(5);
        gamepad.Press(GamepadButton.RightShoulder);
        gamepad.SetStick(true, Vector2.UnitX);
        Frames(6);
        gamepad.SetStick(true, default);
        Frames(3);
        var start = Hero->Transform2D.Position;
        gamepad.Release(GamepadButton.RightShoulder);
        Until(() => Hero->Transform2D.Position.X > start.X + 3, 1);
    }

    [Fact]
    public void ARollGoesWhereTheHeroFleesThoughTheStickIsOnlyJustLeavingTheAimBefore()
    {
        var hands = Learn("gamepad");
        (Hero->AbilityStatus.AbilityLevels[2], Hero->AbilityStatus.SpecialAbilityLocked[1]) = (0, false);
        hands.Walk(-Vector2.UnitY);
        hands.Aim(Vector2.UnitY, SnareRange);
        var gamepad = Devices.Gamepads[0];
        gamepad.Release(GamepadButton.LeftShoulder);
        Frames(2);
        gamepad.Press(GamepadButton.RightShoulder);
        Frames(2);
        gamepad.SetStick(true, default);
        Frames(3);
        var start = Hero->Transform2D.Position;
        gamepad.Release(GamepadButton.RightShoulder);
        Until(() => Hero->Transform2D.Position.Y < start.Y - 3, 1);
    }

    [Fact]
    public void ATapHitsAnEnemyThatTouchesTheHero()
    {
        var hands = Learn("gamepad");
        var enemy = Face(3, 0);
        Until(() => enemy->VisionStatus.VisibleToBlueTeam, 1);
        // Bodies that press against each other may overlap by a hair. Without its own, this enemy surely does.
        enemy->DynamicBody.Enabled = false;
        Face(1, 0);
        hands.TapFirstAbility();
        Until(() => NewestArea() != null, 1);
        Assert.InRange(NewestArea()!.Value.Length(), 0, 1);
    }

    [Fact]
    public void AGamepadThatIsPulledOutFiresNothing()
    {
        Learn("gamepad").Aim(new(0.5f, 0), SnareRange);
        Devices.Gamepads[0].Disconnect();
        Seconds(0.3f);
        Assert.True(!ShowsAim && NewestArea() == null);
    }

    [Fact]
    public void WornSticksStandStillAndAimTrue()
    {
        var hands = Learn("gamepad");
        var place = Hero->Transform2D.Position;
        Devices.Gamepads[0].SetStick(false, new(0.17f, 0.17f));
        Devices.Gamepads[0].SetStick(true, new(-0.25f, 0));
        Seconds(0.5f);
        Assert.Equal(place, Hero->Transform2D.Position);
        var enemy = Face(6, 0);
        Until(() => enemy->VisionStatus.VisibleToBlueTeam, 1);
        hands.TapFirstAbility();
        Until(() => NewestArea() != null, 0.2f);
        Assert.InRange(NewestArea()!.Value.X, 2.5f, 7);
    }

    [Fact]
    public void TheAimOutlastsAnAttackButNotACancelOrAStun()
    {
        var hands = Learn("keys and mouse");
        hands.Aim(new(0.5f, 0), SnareRange);
        hands.Attack();
        Assert.True(ShowsAim);

        // A right click over the stick's corner cancels, and walks nowhere.
        var place = Hero->Transform2D.Position;
        Drag(1, new(300, 300), new(450, 300));
        hands.Fire();
        Devices.ReleaseMouse(1);
        Assert.Equal((false, place), (ShowsAim, Hero->Transform2D.Position));

        var button = PlaceOf("Abilities/First/Face");
        Drag(1, button, button);
        Devices.ReleaseMouse(1);
        Assert.Equal(0, Controls.abilityJoystickCanvasGroup!.Alpha);
        Drag(0, button, button + new Vector2(-120, 0));
        Assert.True(ShowsAim);
        hands.Cancel();
        Devices.ReleaseMouse();
        Seconds(0.3f);
        Assert.True(!ShowsAim && NewestArea() == null);
        var cross = PlaceOf("Abilities/Cancel");
        Drag(0, button, cross);
        Assert.True(ShowsAim && Controls.IsCancelling);
        Devices.ReleaseMouse();
        Frames(2);
        Devices.PressKey(Key.Q);
        Drag(0, cross, new(800, 600));
        hands.Fire();
        Devices.ReleaseMouse();
        Seconds(0.3f);
        Assert.True(!ShowsAim && NewestArea() == null);

        hands.Aim(new(0.5f, 0), SnareRange);
        (Hero->CharacterStatus.Speed, Hero->CharacterStatus.MovementStatusEffect.Duration) = (0, 1);
        Controls.OnUpdateLocalPlayerUI();
        Frames(1);
        Assert.False(ShowsAim);

        static void Drag(int mouseButton, Vector2 from, Vector2 to)
        {
            Devices.MoveMouse(from);
            Frames(2);
            Devices.PressMouse(mouseButton);
            Frames(2);
            Devices.MoveMouse(to);
            Frames(10);
        }
    }

    [Fact]
    public void TheAimIsShownAgainAfterTheOtherAbility()
    {
        var hands = Learn("keys and mouse");
        Hero->CharacterStatus.Stats.XP = 1;
        Frames(2);
        Tap(Key.U);
        Tap(Key.Digit3);
        Until(() => Hero->AbilityStatus.AbilityLevels[2] == 0, 1);
        Frames(2);
        hands.Aim(new(0.5f, 0), SnareRange);
        Tap(Key.E);
        Until(() => Hero->AbilityStatus.SpecialAbilityCooldownTimers[1] > 0, 1);
        Assert.True(ShowsAim);
    }

    /// <summary>With the right button, and with the left one on the cross.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(0)]
    public void ACancelTakesNothingBackOfTheOtherAbility(int mouseButton)
    {
        Learn("keys and mouse");
        (Hero->AbilityStatus.AbilityLevels[2], Hero->AbilityStatus.SpecialAbilityLocked[1]) = (0, false);
        Hero->AbilityStatus.SpecialAbilityCooldownTimers[1] = 1;
        Frames(2);
        Tap(Key.E);
        Devices.PressKey(Key.Q);
        Devices.MoveMouse(PlaceOf("Abilities/Cancel"));
        Frames(2);
        Devices.PressMouse(mouseButton);
        Frames(2);
        Devices.ReleaseMouse(mouseButton);
        Devices.ReleaseKey(Key.Q);
        Until(() => Hero->AbilityStatus.SpecialAbilityCooldownTimers[1] > 1, 1.5f);
        Assert.Null(NewestArea());
    }

    [Theory]
    [InlineData("keys and mouse")]
    [InlineData("gamepad")]
    public void AMouseThatLiesOnTheCancelZoneStopsNobodyWith(string kind)
    {
        var hands = Learn(kind);
        Devices.MoveMouse(PlaceOf("Abilities/Cancel"));
        Frames(2);
        hands.TapFirstAbility();
        Until(() => NewestArea() != null, 0.5f);
    }

    [Fact]
    public void AThumbAimsByAShortDragAndCancelsOnlyOnPurpose()
    {
        Learn("fingers");
        var button = PlaceOf("Abilities/First/Face");
        Devices.BeginTouch(1, button);
        Frames(3);
        Devices.BeginTouch(2, PlaceOf("Abilities/Cancel"));
        Frames(3);
        Devices.EndTouch(2);
        Frames(3);
        Devices.EndTouch(1);
        Seconds(0.3f);
        Assert.Null(NewestArea());

        Devices.BeginTouch(1, button);
        Frames(3);
        Devices.MoveTouch(1, button + new Vector2(0, 60));
        Frames(3);
        Devices.EndTouch(1);
        Until(() => NewestArea() != null, 0.2f);
        Assert.InRange(NewestArea()!.Value.Y, 3, 6);

        // Drags as far as a thumb goes in the heat of a fight, in every direction in which there is room.
        foreach (var ability in new[] { "First", "Second" })
        {
            for (var angle = 90; angle <= 180; angle += 15)
            {
                var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
                var end = PlaceOf($"Abilities/{ability}/Face") + 220 * new Vector2(cos, sin);
                Assert.False(((RectTransform)Controls.Transform.Find("Abilities/Cancel")!).ContainsScreenPoint(end), $"{ability}, {angle}°");
            }
        }
    }

    [Fact]
    public void AThumbThatRestsOrASecondOneStopsNobody()
    {
        Open("pyro");
        // The resting thumb trembles while the hero attacks.
        Devices.BeginTouch(1, new(60, 300));
        Controls.BasicAttackPressedDown();
        Frames(3);
        for (var frame = 0; frame < 30; frame++)
        {
            Devices.MoveTouch(1, new(60 + frame % 4, 300));
            Frames(1);
            Assert.Equal(Vector2.Zero, Controls.MovementInput);
        }

        // At the very edge, a thumb steers as anywhere else, and goes on when another finger comes down beside it.
        Devices.MoveTouch(1, new(60, 400));
        Frames(2);
        Devices.BeginTouch(2, new(500, 300));
        Frames(2);
        Devices.MoveTouch(2, new(400, 200));
        Frames(2);
        Assert.Equal((0, 1), (Controls.MovementInput.X, Controls.MovementInput.Y));
        Assert.True(VirtualJoystick.InputVector is { X: < 0.1f and > -0.1f, Y: > 0.5f });
        Devices.EndTouch(2);
        Frames(2);
        Assert.Equal(1, Controls.MovementInput.Y);
        Devices.EndTouch(1);
        Frames(2);
        Assert.Equal(Vector2.Zero, Controls.MovementInput);
    }

    [Fact]
    public void AThumbAimsWhileTheOtherOneWalksWithAGamepad()
    {
        var hands = Learn("fingers");
        var aim = new Vector2(0.5f, 0.3f);
        hands.Aim(aim, SnareRange);
        Devices.Gamepads[0].Connect();
        Devices.Gamepads[0].SetStick(false, Vector2.UnitY);
        Seconds(0.3f);
        Assert.NotEqual(PlaceOf("Abilities/AimPad"), PlaceOf("Abilities/AimPad/Knob"));
        hands.Fire();
        Until(() => NewestArea() != null, 0.2f);
        Assert.InRange(Vector2.Distance(aim * SnareRange, NewestArea()!.Value), 0, 1);

        Until(() => NewestArea() == null);
        Hero->AbilityStatus.SpecialAbilityCooldownTimers[0] = 0;
        var enemy = Face(5, -3);
        Until(() => enemy->VisionStatus.VisibleToBlueTeam, 1);
        hands.TapFirstAbility();
        Until(() => NewestArea() != null, 0.4f);
        Assert.InRange(NewestArea()!.Value.Y, -6, -1);
    }

    [Fact]
    public void AThumbThatWaitsForTheDeadHeroSteersItAsSoonAsItIsBack()
    {
        Open("pyro");
        Kill(Hero, Face(4, 0));
        Seconds(1);
        Devices.BeginTouch(1, new(300, 300));
        Frames(2);
        Devices.MoveTouch(1, new(300, 400));
        Until(() => !Hero->CharacterStatus.IsDead, 30);
        Frames(5);
        Assert.Equal((0, 1), (Controls.MovementInput.X, Controls.MovementInput.Y));
        Devices.EndTouch(1);
        Frames(2);
        Assert.Equal(Vector2.Zero, Controls.MovementInput);
    }

    [Theory]
    [InlineData("tracker", "Arrow")]
    [InlineData("dilophosaurus-reef", "Cursor")]
    public void AGamepadIsShownItsAim(string hero, string mark)
    {
        var hands = Learn("gamepad", hero);
        Assert.Empty(Marks());
        hands.Aim(new(0, 1), SnareRange);
        Assert.Equal([mark], Marks());
        Seconds(0.3f);
        hands.Fire();
        Until(() => NewestArea() is { Y: > 5 }, 1);
        Assert.Empty(Marks());

        static IEnumerable<string> Marks() =>
            Objects.FindAll<Projector>().Where(static mark => mark.Enabled && mark.Name is "Arrow" or "Cursor").Select(static mark => mark.Name);
    }

    [Fact]
    public void AGamepadPingsAndChoosesATargetWithoutSideEffects()
    {
        Open("pyro", "hunter-drone");
        var gamepad = Devices.Gamepads[0];
        gamepad.Connect();
        Tap(GamepadButton.LeftTrigger);
        gamepad.SetStick(true, Vector2.UnitX);
        Seconds(0.3f);
        gamepad.SetStick(true, default);
        Tap(GamepadButton.South);
        Assert.True(!Map.IsMapOpen && Map.miniMapPlayerAlertIcon is { IsPlaying: true, Transform: RectTransform { AnchorMin.X: > 0.6f } });

        Charge();
        Tap(GamepadButton.North);
        Tap(GamepadButton.Right);
        var picker = Objects.Find<DiscreteTargetUIManager>()!;
        Assert.Equal((true, InputTargetType.Auto), (picker.Host != null, Controls.TargetType));
        Tap(GamepadButton.East);
        Assert.Null(picker.Host);
    }

    [Fact]
    public void AimingAKillstreakLeavesTheCameraAloneAndEndsWithDeath()
    {
        Open("pyro");
        Charge();
        Tap(Key.R);
        Seconds(0.5f);
        var eye = Camera.Main!.Transform.Position;
        Devices.MoveMouse(Map.MapTransform.ScreenRect.Center);
        Frames(2);
        Devices.PressMouse();
        Frames(3);
        Assert.Equal((true, eye), (Map.IsMapOpen, Camera.Main.Transform.Position));

        Kill(Hero, Face(40, 0));
        Hero->CharacterStatus.RespawnTimer = 60;
        Frames(2);
        Assert.Equal("60", Objects.Find<DeathTimer>()!.numberDisplay.GetComponent<Text>()!.Value);
        Tap(Key.R);
        Tap(Key.U);
        Assert.False(Map.IsMapOpen || Controls.InUpgradeMode);
    }

    private static Hands Learn(string kind, string hero = "tracker")
    {
        Open(hero);
        var hands = Hands.Of(kind);
        hands.LearnFirstAbility();
        Until(() => Hero->AbilityStatus.AbilityLevels[1] == 0, 1);
        Frames(2);
        return hands;
    }
}
