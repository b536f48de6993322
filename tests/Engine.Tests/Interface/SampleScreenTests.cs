using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

/// <summary>Plays the scene of all controls the way people would, with each device alone.</summary>
public sealed class SampleScreenTests : IDisposable
{
    public SampleScreenTests()
    {
        GameLoop.Reset();
        Scenes.Load("widgets");
        Step(3);
    }

    public void Dispose() => GameLoop.Reset();

    [Theory]
    [InlineData(1920, 1080)]
    [InlineData(1024, 600)]
    public void AMouseWorksItAlsoAfterResizing(int width, int height)
    {
        Devices.ScreenSize = new(width, height);
        Step(2);
        Click(At("Play"));
        Assert.True(Message.ActiveInHierarchy);
        Click(At("Train"));
        Click(At("Close"));
        Assert.False(Message.ActiveSelf);

        Click(At("Region"));
        Click(At("Option", 3));
        Assert.Equal((3, "Asia"), (Get<Dropdown>("Region").Value, Get<Dropdown>("Region").CaptionText!.Value));
        Click(At("Region"));
        Click(At("Play"));
        Assert.False(Get<Dropdown>("Region").IsOpen || Message.ActiveSelf);

        Click(At("Name"));
        Devices.Type("Ünal 龍<b>");
        Step(1);
        Devices.PressKey(Key.Return);
        Step(1);
        Assert.Equal(("Ünal 龍<b>", false), (Get<TextInput>("Name").Value, Get<TextInput>("Name").IsEditing));

        Devices.MoveMouse(At("Heroes"));
        Devices.TurnWheel(new(0, -20));
        Step(2);
        Assert.Equal(0, Get<ScrollView>("List").VerticalNormalizedPosition, 0.01f);
    }

    [Fact]
    public void TwoFingersDragTwoSlidersAtOnce()
    {
        var sliders = Objects.FindAll<Slider>();
        Devices.BeginTouch(0, Knob(0));
        Devices.BeginTouch(1, Knob(1));
        Step(1);
        Devices.MoveTouch(0, Knob(0) - new Vector2(2000, 0));
        Devices.MoveTouch(1, Knob(1) + new Vector2(2000, 30));
        Step(1);
        Devices.EndTouch(0);
        Devices.EndTouch(1);
        Step(30);
        Assert.Equal((0f, 1f), (sliders[0].Value, sliders[1].Value));
        // The first slider is wired to the bar without a line of code.
        Assert.Equal(0, Get<ProgressBar>("Bar").Value);

        Vector2 Knob(int index) => sliders[index].Handle!.ScreenRect.Center;
    }

    [Fact]
    public void KeysAloneReachAndUseEverything() => UseWithout(
        pointer: key => Tap(() => Devices.PressKey(key), () => Devices.ReleaseKey(key)));

    [Fact]
    public void AGamepadAloneReachesAndUsesEverything() => UseWithout(pointer: key =>
    {
        var button = key switch
        {
            Key.Left => GamepadButton.Left,
            Key.Right => GamepadButton.Right,
            Key.Up => GamepadButton.Up,
            Key.Down => GamepadButton.Down,
            Key.Return => GamepadButton.South,
            _ => GamepadButton.East,
        };
        Tap(() => Devices.Gamepads[0].Press(button), () => Devices.Gamepads[0].Release(button));
    });

    private static void UseWithout(Action<Key> pointer)
    {
        pointer(Key.Down);
        Assert.Equal("Play", Selected);
        pointer(Key.Return);
        Assert.True(Message.ActiveInHierarchy);
        pointer(Key.Down);
        Assert.Equal("Close", Selected);
        pointer(Key.Return);
        Assert.False(Message.ActiveSelf);

        // From anywhere, every enabled control can be reached.
        var (reached, open) = (new HashSet<Selectable>(), new Stack<Selectable>([Get<Button>("Play")]));
        while (open.TryPop(out var control))
        {
            if (!reached.Add(control))
                continue;
            foreach (var next in new[] { control.FindSelectableOnLeft(), control.FindSelectableOnRight(),
                control.FindSelectableOnUp(), control.FindSelectableOnDown() })
                if (next is not null)
                    open.Push(next);
        }
        var missed = Objects.FindAll<Selectable>().Where(control =>
            control.IsInteractable && control.Navigation != NavigationMode.None && !reached.Contains(control));
        Assert.Empty(missed.Select(control => control.Name));

        Get<Dropdown>("Region").Select();
        pointer(Key.Return);
        pointer(Key.Down);
        pointer(Key.Return);
        Assert.Equal((2, "Region"), (Get<Dropdown>("Region").Value, Selected));
        pointer(Key.Return);
        pointer(Key.Escape);
        Assert.False(Get<Dropdown>("Region").IsOpen);

        Get<Toggle>("Vibration").Select();
        pointer(Key.Return);
        Assert.False(Get<Toggle>("Vibration").IsOn);
        var slider = Objects.FindAll<Slider>()[0];
        slider.Select();
        pointer(Key.Left);
        Assert.Equal(0.6f, slider.Value, 0.001f);
    }

    private static SceneObject Message => Objects.FindAll<Canvas>(includeInactive: true).Find(canvas => canvas.Name == "Message")!.SceneObject;

    private static string? Selected => EventSystem.Current!.SelectedObject?.Name;

    private static T Get<T>(string name) where T : Component => Objects.FindAll<T>().Find(found => found.Name == name)!;

    private static Vector2 At(string name, int index = 0) =>
        Objects.FindAll<RectTransform>().Where(rect => rect.Name == name).ElementAt(index).ScreenRect.Center;

    private static void Click(Vector2 place)
    {
        Devices.MoveMouse(place);
        Tap(() => Devices.PressMouse(), () => Devices.ReleaseMouse());
    }

    // Waits as a person would, because screens that have just opened ignore presses.
    private static void Tap(Action press, Action release)
    {
        Step(20);
        press();
        Step(1);
        release();
        Step(2);
    }

    private static void Step(int frames)
    {
        for (var i = 0; i < frames; i++)
            GameLoop.Step(1 / 60f);
    }
}
