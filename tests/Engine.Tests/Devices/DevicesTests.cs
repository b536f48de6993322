using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests.Hardware;

public sealed class DevicesTests : IDisposable
{
    public DevicesTests() => GameLoop.Reset();

    public void Dispose() => GameLoop.Reset();

    [Theory]
    [InlineData('a', "A", Key.Q)]
    [InlineData('é', "É", Key.A)]
    [InlineData('й', "Q", Key.A)]
    [InlineData('\0', "Q", Key.A)]
    public void PromptsAndShortcutsGoByWhatIsPrintedOnTheKey(char typedByQ, string prompt, Key selectsAll)
    {
        KeyboardLayout.Set(Key.Q, typedByQ);
        Assert.Equal((prompt, selectsAll), (((Control)Key.Q).Label, KeyboardLayout.KeyOf('A')));
    }

    [Fact]
    public void APressShorterThanAFrameIsSeenGoingDownAndUp()
    {
        Devices.PressKey(Key.Return);
        Devices.ReleaseKey(Key.Return);
        Devices.BeginTouch(3, new(10, 20));
        Devices.EndTouch(3);
        Devices.BeginTouch(3, new(50, 60));
        GameLoop.Step(0.02f);

        Assert.Equal((true, true, false), (Devices.KeyDown(Key.Return), Devices.KeyUp(Key.Return), Devices.KeyHeld(Key.Return)));
        Assert.Equal((true, false), (Devices.ButtonDown("Submit"), Devices.ButtonUp("Submit")));
        Assert.Equal((TouchPhase.Began, new Vector2(10, 20)), (Devices.Touches[0].Phase, Devices.MousePosition));
        Assert.True(Devices.MouseDown(0));

        GameLoop.Step(0.02f);
        Assert.False(Devices.KeyDown(Key.Return) || Devices.ButtonDown("Submit"));
        Assert.True(Devices.ButtonUp("Submit"));
        Assert.Equal(TouchPhase.Ended, Devices.Touches.Single().Phase);

        GameLoop.Step(0.02f);
        Assert.Equal((TouchPhase.Began, new Vector2(50, 60)), (Devices.Touches.Single().Phase, Devices.Touches[0].Position));
    }

    [Fact]
    public void AQuickPressIsASignOfLife()
    {
        Devices.PressKey(Key.Tab);
        Devices.ReleaseKey(Key.Tab);
        GameLoop.Step(0.1f);
        Assert.True(Devices.AnyHeld);
        GameLoop.Step(0.1f);
        Assert.False(Devices.AnyHeld);
    }

    [Fact]
    public void AQuickPressCountsWhereItBegan()
    {
        Devices.MoveMouse(new(10, 20));
        Devices.PressMouse(1);
        Devices.MoveMouse(new(300, 20));
        GameLoop.Step(0.02f);
        Assert.Equal((true, new Vector2(10, 20)), (Devices.MouseDown(1), Devices.MousePosition));

        Devices.BeginTouch(0, new(50, 60));
        Devices.MoveTouch(0, new(90, 60));
        GameLoop.Step(0.02f);
        Assert.Equal((TouchPhase.Began, new Vector2(50, 60)), (Devices.Touches[0].Phase, Devices.Touches[0].Position));
        GameLoop.Step(0.02f);
        Assert.Equal((TouchPhase.Moved, new Vector2(40, 0)), (Devices.Touches[0].Phase, Devices.Touches[0].Delta));
    }

    [Fact]
    public void AFingerWhoseLiftWasNeverReportedCanComeBack()
    {
        Devices.BeginTouch(0, new(50, 60));
        GameLoop.Step(0.02f);

        Devices.BeginTouch(0, new(70, 80));
        GameLoop.Step(0.02f);
        Assert.Equal(TouchPhase.Cancelled, Devices.Touches.Single().Phase);
        GameLoop.Step(0.02f);
        Assert.Equal((TouchPhase.Began, new Vector2(70, 80)), (Devices.Touches.Single().Phase, Devices.Touches[0].Position));
    }

    [Fact]
    public void AGamepadShakesThroughAPatternUnlessItShakesHarder()
    {
        var pad = Devices.Gamepads[0];
        pad.Vibrate(new Shake(0.5f, 0, 0.03f), new Shake(0, 0.2f, 0.03f));
        pad.Vibrate(new Shake(0.1f, 0.1f, 1));
        var felt = new List<(float, float)>();
        for (var frame = 0; frame < 4; frame++)
        {
            felt.Add((pad.Shake.Heavy, pad.Shake.Light));
            GameLoop.Step(0.02f);
        }
        Assert.Equal([(0.5f, 0), (0.5f, 0), (0, 0.2f), (0, 0)], felt);
    }

    [Fact]
    public void MistakesInTheControlsAreNamedWithTheirLinesAndTheRestCounts()
    {
        using var content = new ContentFolder();
        content.Write("controls.txt", "Jump: Key.Spcae Key.J\nDuck");
        var faults = FileCheck.Run().Faults;
        Assert.Equal(2, faults.Count);
        Assert.StartsWith("controls.txt(1): 'Key.Spcae'", faults[0]);
        Assert.StartsWith("controls.txt(2): ", faults[1]);
        Assert.Equal([Key.J], Devices.Actions.Find("Jump")!.Positive);
    }

    [Theory]
    [InlineData("", "Lower button")]
    [InlineData("A", "A button")]
    public void PromptsNameTheRoundButtonsAsThePadDoes(string printed, string prompt)
    {
        Devices.Gamepads[0].Connect("Pad", [printed, "", "", ""]);
        Assert.Equal(prompt, ((Control)GamepadButton.South).Label);
    }

    [Fact]
    public void NamedAxesFollowKeysSmoothlyAndSticksAtOnce()
    {
        Devices.PressKey(Key.D);
        GameLoop.Step(0.02f);
        Assert.Equal(1, Devices.RawAxis("Horizontal"));
        Assert.Equal(0.2f, Devices.Axis("Horizontal"), 0.001f);
        Assert.Equal(ControllerType.Keyboard, Devices.LastController);

        // A player who turns round presses the new key before letting go of the old one.
        Devices.PressKey(Key.A);
        GameLoop.Step(0.02f);
        Assert.Equal(-1, Devices.RawAxis("Horizontal"));
        Devices.ReleaseKey(Key.A);
        GameLoop.Step(0.02f);
        Assert.Equal(1, Devices.RawAxis("Horizontal"));

        Devices.ReleaseKey(Key.D);
        Devices.Gamepads[0].SetStick(right: false, new(0.07f, -0.6f));
        Devices.Gamepads[1].Connect();
        Devices.Gamepads[1].SetStick(right: false, new(-1, 0.04f));
        GameLoop.Step(0.02f);
        Assert.Equal(new Vector2(0.07f, -0.6f), Devices.Player(0).Axis2D("Horizontal", "Vertical"));
        Assert.Equal(new Vector2(-1, 0), Devices.Player(1).Axis2D("Horizontal", "Vertical"));
        Assert.Equal((ControllerType.Joystick, 2), (Devices.LastController, Devices.PlayerCount));
        Devices.Gamepads[1].SetStick(right: false, default);
        GameLoop.Step(0.02f);
        Assert.Equal(Vector2.Zero, Devices.Player(1).Axis2D("Horizontal", "Vertical"));
    }

    [Fact]
    public void AGamepadThatLiesOnItsStickLeavesTheMouseAlone()
    {
        Devices.Gamepads[0].SetStick(right: false, Vector2.UnitX);
        GameLoop.Step(0.02f);
        Assert.Equal(ControllerType.Joystick, Devices.LastController);
        GameLoop.Step(3);
        Devices.Gamepads[0].SetStick(right: false, new(0.97f, 0));
        Devices.MoveMouse(new(5, 5));
        GameLoop.Step(0.02f);
        Assert.Equal((ControllerType.Mouse, null), (Devices.LastController, Devices.PressedControl));

        // Somebody picks it up, and the stick springs back.
        foreach (var (push, pressed) in ((float, Control?)[])[(0.8f, null), (0, null), (0.8f, Control.Up(GamepadAxis.LeftX)), (1, null)])
        {
            Devices.Gamepads[0].SetStick(right: false, new(push, 0));
            GameLoop.Step(0.02f);
            Assert.Equal((ControllerType.Joystick, pressed), (Devices.LastController, Devices.PressedControl));
        }
    }

    [Fact]
    public void AGamepadThatLiesOnItsTriggerLeavesTheMouseAlone()
    {
        Devices.Gamepads[0].SetAxis(GamepadAxis.LeftTrigger, 1);
        Devices.Gamepads[0].Press(GamepadButton.LeftTrigger);
        GameLoop.Step(0.02f);
        Devices.MoveMouse(new(5, 5));
        GameLoop.Step(0.02f);
        Assert.Equal(ControllerType.Mouse, Devices.LastController);
    }

    [Fact]
    public void ARemappedButtonSurvivesSavingAndCanBeReset()
    {
        Devices.Actions.Find("Submit")!.Remap(Key.Return, Control.MouseButton(2));
        Devices.Actions.Find("Horizontal")!.Remap(Control.Down(GamepadAxis.LeftX), Key.Q);
        var saved = Devices.Actions.Save();
        GameLoop.Reset();
        Devices.Actions.Load(saved + "Gone: Key.A |\n");

        Devices.PressMouse(2);
        Devices.PressKey(Key.Q);
        GameLoop.Step(0.02f);
        Assert.True(Devices.ButtonDown("Submit"));
        Assert.Equal(-1, Devices.RawAxis("Horizontal"));
        Assert.Equal((Control)Key.Q, Devices.PressedControl);

        Devices.Actions.ResetAll();
        Devices.PressKey(Key.Return);
        GameLoop.Step(0.02f);
        Assert.Equal((true, 0f), (Devices.ButtonHeld("Submit"), Devices.RawAxis("Horizontal")));
        Assert.All(Enumerable.Range(0, 4), i => Assert.NotEmpty(Devices.Actions.Find($"Ability{i}")!.Positive));
    }

    [Fact]
    public void TheKeyBesideLeftShiftStaysChosenWhereItWasStoredWithoutAName()
    {
        Devices.Actions.Load("Ability0: Key.None Button.South |");
        Devices.PressKey(Key.NonUsBackslash);
        GameLoop.Step(0.02f);
        Assert.True(Devices.ButtonDown("Ability0"));
    }
}
