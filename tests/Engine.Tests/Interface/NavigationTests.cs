using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

public sealed class NavigationTests : IDisposable
{
    private readonly Screen _screen = new();
    private readonly List<string> _pressed = [];

    public NavigationTests()
    {
        _screen.Canvas.SceneObject.AddComponent<GraphicRaycaster>();
        new SceneObject("events").AddComponent<EventSystem>();
    }

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void AHeldStickStepsAtOnceThenAfterHalfASecondThenTenTimesASecond()
    {
        for (var i = 0; i < 12; i++)
            AddButton($"{i}", i * 150, 500);
        Devices.Gamepads[0].SetAxis(GamepadAxis.LeftX, 0.59f);
        Run(1);
        Assert.Null(EventSystem.Current!.SelectedObject);

        Devices.Gamepads[0].SetAxis(GamepadAxis.LeftX, 0.9f);
        Run(1);
        Assert.Equal("0", Selected);
        Run(49);
        Assert.Equal("0", Selected);
        Run(1);
        Assert.Equal("1", Selected);
        Run(30);
        Assert.Equal("4", Selected);

        Devices.Gamepads[0].SetAxis(GamepadAxis.LeftX, -1);
        Run(1);
        Assert.Equal("3", Selected);

        void Run(int hundredths)
        {
            for (var i = 0; i < hundredths; i++)
                _screen.Step(0.01f);
        }
    }

    [Fact]
    public void KeysReachWhatCanBeUsedAndPressIt()
    {
        AddButton("title", 0, 900);
        var off = AddButton("off", 0, 700);
        AddButton("play", 0, 500);
        AddButton("aside", 600, 480);
        off.Interactable = false;
        foreach (var key in new[] { Key.Down, Key.Down, Key.Return, Key.Right, Key.Return, Key.Up })
            Tap(key);
        Assert.Equal(["play", "aside"], _pressed);
        Assert.Equal("title", Selected);

        // A window over the screen keeps what it covers out of reach.
        _screen.Add<Image>(0, 450, 1920, 150);
        AddButton("close", 800, 500);
        Tap(Key.Down);
        Assert.Equal("close", Selected);
        Devices.BeginTouch(0, new(900, 100));
        _screen.Step();
        Assert.Null(EventSystem.Current!.SelectedObject);
    }

    [Fact]
    public void TheVirtualCursorPressesOnce()
    {
        var button = AddButton("play", 100, 100);
        var module = EventSystem.Current!.SceneObject.AddComponent<CursorInputModule>();
        module.Cursor = _screen.Add<RectTransform>(300, 300, 10, 10);
        _screen.Step();
        module.Cursor.Position = button.Transform.Position;
        _screen.Step();
        Assert.Equal(button.SceneObject, module.FocusedObject);

        // What is held when the window loses the focus presses nothing, then or later.
        Devices.Gamepads[0].Press(GamepadButton.South);
        _screen.Step();
        Devices.ReleaseAll();
        Application.SetFocus(false);
        _screen.Step();
        Application.SetFocus(true);
        for (var i = 0; i < 2; i++)
        {
            Devices.Gamepads[0].Press(GamepadButton.South);
            _screen.Step();
            Devices.Gamepads[0].Release(GamepadButton.South);
            _screen.Step();
        }
        Assert.Equal(["play", "play"], _pressed);
    }

    [Fact]
    public void InAToggleGroupTheOldOneHearsFirstAndCodeCountsToo()
    {
        var group = _screen.Add<ToggleGroup>(0, 0, 10, 10);
        var (day, night) = (AddToggle("day"), AddToggle("night"));
        day.IsOn = true;
        night.IsOn = true;
        night.IsOn = false;
        Assert.Equal(["day True", "day False (night True)", "night True (night True)"], _pressed);
        Assert.Equal(night, group.Active);
        group.AllowSwitchOff = true;
        night.IsOn = false;
        Assert.False(group.AnyOn);

        Toggle AddToggle(string name)
        {
            var toggle = _screen.Add<Toggle>(0, 0, 40, 40, null, name);
            toggle.Group = group;
            toggle.OnValueChanged.AddListener(on =>
                _pressed.Add($"{name} {on}" + (name == "day" && on ? "" : $" (night {Objects.FindAll<Toggle>()[1].IsOn})")));
            return toggle;
        }
    }

    [Fact]
    public void PlayersChooseTheirOwnControlsAndKeepThem()
    {
        var (before, folder) = (Application.PersistentFolder, Directory.CreateTempSubdirectory("thornmaw-controls-").FullName);
        Application.PersistentFolder = folder;
        var mapper = _screen.Add<ControlMapper>(0, 0, 10, 10);
        mapper.OnScreenClosed.AddListener(() => _pressed.Add("closed"));
        mapper.Open();
        _screen.Step(0.1f);
        var cells = Objects.FindAll<Button>().FindAll(button => button.Name == "Control");
        var row = cells.FindIndex(button => button.Label == "Q");
        Choose(row);
        Press(GamepadButton.Start);
        Assert.Contains(Objects.FindAll<Text>(), text => text.Value.StartsWith("This place is for a key", StringComparison.Ordinal));
        Tap(Key.None);
        Tap(Key.G);
        Choose(row + 1);
        Devices.PressMouse();
        _screen.Step();
        Assert.Contains(Objects.FindAll<Text>(), text => text.Value.StartsWith("Left click points", StringComparison.Ordinal));
        Devices.ReleaseMouse();
        _screen.Step();
        Tap(Key.Keypad0);
        Choose(row + 2);
        Tap(Key.Escape);
        Assert.Equal(["G", "Keypad 0", "Left shoulder"], cells.GetRange(row, 3).Select(button => button.Label));

        // With keys alone, while the gamepad lies on its trigger.
        Rest();
        Devices.Gamepads[0].Press(GamepadButton.LeftTrigger);
        Rest();
        cells[row + 1].Select();
        Rest();
        Tap(Key.Return);
        Rest();
        Tap(Key.H);
        Rest();
        Assert.Equal("H", cells[row + 1].Label);
        Devices.Gamepads[0].Release(GamepadButton.LeftTrigger);

        // By gamepad alone: refused where a menu needs the button, changed without pressing the place again, and left.
        var confirm = Devices.Actions.Find("Submit")!.Positive;
        Choose(cells.Count - 1);
        Press(GamepadButton.Left);
        Assert.Contains(GamepadButton.South, confirm);
        Press(GamepadButton.West);
        Rest();
        Assert.Equal([Key.Return, Key.KeypadEnter, GamepadButton.West], confirm);
        Press(GamepadButton.East);
        Rest();
        Assert.Equal((false, "closed"), (mapper.IsOpen, _pressed.Single()));

        GameLoop.Reset();
        Application.PersistentFolder = folder;
        ControlMapper.LoadSaved();
        Devices.PressKey(Key.G);
        GameLoop.Step(0.02f);
        Assert.True(Devices.ButtonDown("Ability1"));
        Application.PersistentFolder = before;
        Directory.Delete(folder, recursive: true);
    }

    private void Choose(int cell)
    {
        Rest();
        Objects.FindAll<Button>().FindAll(button => button.Name == "Control")[cell].Select();
        Rest();
        Press(GamepadButton.South);
    }

    private void Press(GamepadButton button)
    {
        Devices.Gamepads[0].Press(button);
        _screen.Step();
        Devices.Gamepads[0].Release(button);
        _screen.Step();
        _screen.Step();
    }

    private void Rest()
    {
        for (var frame = 0; frame < 20; frame++)
            _screen.Step();
    }

    private string? Selected => EventSystem.Current!.SelectedObject?.Name;

    private Button AddButton(string name, float x, float y)
    {
        var button = _screen.Add<Button>(x, y, 100, 60, null, name);
        button.OnClick.AddListener(() => _pressed.Add(name));
        return button;
    }

    private void Tap(Key key)
    {
        Devices.PressKey(key);
        _screen.Step();
        Devices.ReleaseKey(key);
        _screen.Step();
    }
}
