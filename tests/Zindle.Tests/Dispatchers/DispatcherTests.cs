using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;
using ZindleTools.Dispatchers;

namespace Thornmaw.Zindle.Tests.Dispatchers;

public sealed class DispatcherTests : EngineTest
{
    private readonly Camera _camera;

    public DispatcherTests()
    {
        new SceneObject("events").AddComponent<EventSystem>();
        _camera = new SceneObject("camera").AddComponent<Camera>();
        _camera.SceneObject.AddComponent<PhysicsRaycaster>();
        _camera.SceneObject.AddComponent<Physics2DRaycaster>();
        _camera.Transform.Position = new(0, 0, -10);
    }

    [Theory]
    [InlineData((MouseButtons)0, "")]
    [InlineData(MouseButtons.LeftOrTouch | MouseButtons.Right, "Left Right")]
    [InlineData(MouseButtons.Middle, "Middle")]
    public void ClicksAreFilteredByButton(MouseButtons buttons, string expected)
    {
        var sign = new SceneObject("sign").AddComponent<BoxCollider2D>().SceneObject.AddComponent<OnClickDispatcher>();
        sign.mouseButtons = buttons;
        sign.OnClick.AddListener(data => Trace.Add(((PointerEventData)data).Button.ToString()));
        PointAt(sign);
        for (var button = 0; button < 3; button++)
        {
            Devices.PressMouse(button);
            Step();
            Devices.ReleaseMouse(button);
            Step();
        }
        Assert.Equal(expected, string.Join(" ", Trace));
    }

    [Fact]
    public void ThingsInTheWorldAreHoveredPressedAndLeftAgain()
    {
        var (chest, behind) = (Place("chest", 0, 0), Place("behind", 0, 0));
        behind.Transform.Position = new(0, 0, 3);
        PointAt(chest);
        Step();
        Assert.Equal(PhysicsSelectible.SelectionState.Highlighted, chest.selectionState);
        chest.navigation = NavigationMode.Automatic;
        Devices.PressMouse();
        Step();
        Assert.Equal(PhysicsSelectible.SelectionState.Pressed, chest.selectionState);
        chest.SceneObject.SetActive(false);
        Assert.Equal(["chest entered", "chest selected", "chest exited", "chest deselected"], Trace);
    }

    [Theory]
    [InlineData(NavigationMode.Automatic, "near", "above")]
    [InlineData(NavigationMode.Vertical, null, "above")]
    [InlineData(NavigationMode.Explicit, "off", null)]
    public void KeysFindTheNearestThing(NavigationMode mode, string? right, string? up)
    {
        var start = Place("start", 0, 0);
        foreach (var (name, x, y) in new[] { ("far", 5f, 0f), ("near", 2f, 0.5f), ("twin", 2f, -0.5f), ("above", 0f, 3f), ("left", -1f, 0f), ("off", 1f, 0f) })
            Place(name, x, y).navigation = NavigationMode.Automatic;
        var off = PhysicsSelectible.allSelectibles[^1];
        off.interactible = false;
        (start.navigation, start.selectOnRight) = (mode, off);
        Assert.Equal(right, start.FindSelectibleOnRight()?.Name);
        Assert.Equal(up, start.FindSelectibleOnUp()?.Name);
    }

    [Fact]
    public void MissingPartsAreNamedInTheLog()
    {
        var warnings = new List<string>();
        Log.Written += Collect;
        new SceneObject("bare").AddComponent<OnPointerEnterDispatcher>();
        var canvas = new SceneObject("canvas").AddComponent<Canvas>();
        new SceneObject("empty", canvas.Transform).AddComponent<OnPointerEnterDispatcher>();
        Log.Written -= Collect;
        Assert.Collection(warnings,
            text => Assert.Contains("missing a Collider", text),
            text => Assert.Contains("missing a GraphicsRayCaster", text),
            text => Assert.Contains("must have an enabled Graphic", text));

        void Collect(LogLevel level, string text, object? context) => warnings.Add(text);
    }

    private PhysicsSelectible Place(string name, float x, float y)
    {
        var placed = new SceneObject(name).AddComponent<PhysicsSelectible>();
        placed.Transform.Position = new(x, y, 0);
        placed.OnEntered.AddListener(_ => Trace.Add($"{name} entered"));
        placed.OnExited.AddListener(_ => Trace.Add($"{name} exited"));
        placed.OnSelected.AddListener(_ => Trace.Add($"{name} selected"));
        placed.OnDeselected.AddListener(_ => Trace.Add($"{name} deselected"));
        return placed;
    }

    private void PointAt(Component target) => Devices.MoveMouse(_camera.WorldToScreen(target.Transform.Position + new Vector3(0.1f, 0.1f, 0)));
}
