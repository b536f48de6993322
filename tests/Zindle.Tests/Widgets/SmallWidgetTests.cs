using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;

namespace Thornmaw.Zindle.Tests.Widgets;

public sealed class SmallWidgetTests : EngineTest
{
    private readonly Canvas _canvas;

    public SmallWidgetTests() => _canvas = new SceneObject("canvas").AddComponent<Canvas>();

    [Fact]
    public void ARowMakesRoomForWhatIsSwitchedOn()
    {
        _canvas.SceneObject.AddComponent<HorizontalLayout>();
        var details = Add<ConditionalLayoutElement>();
        details.onState.PreferredWidth = 300;
        details.offState.PreferredWidth = 40;
        Step();
        Assert.Equal(300, details.RectTransform.Rect.Width);
        details.IsOn = false;
        Step();
        Assert.Equal(300, details.RectTransform.Rect.Width);
        details.SetActive(false);
        Step();
        Assert.Equal(40, details.RectTransform.Rect.Width);
        details.offState.IgnoreLayout = true;
        Assert.Equal(-1, details.offState.PreferredWidth);
    }

    [Fact]
    public void AControlGrowsWhenItIsSwitchedOff()
    {
        _canvas.SceneObject.AddComponent<HorizontalLayout>();
        var tab = Add<SelectibleLayoutElement>();
        tab.SelectionLayouts.normalState.PreferredWidth = 100;
        tab.SelectionLayouts.disabledState.PreferredWidth = 200;
        Step();
        Assert.Equal(100, tab.RectTransform.Rect.Width);
        tab.Interactable = false;
        Step();
        Assert.Equal(200, tab.RectTransform.Rect.Width);
    }

    [Fact]
    public void APressBesideAPopUpClosesIt()
    {
        var events = new SceneObject("events").AddComponent<EventSystem>();
        _canvas.SceneObject.AddComponent<GraphicRaycaster>();
        var popUp = Add<Image>().SceneObject.AddComponent<ClickOutsideToClose>();
        popUp.onClose.AddListener(() => Trace.Add("closed"));
        var button = new SceneObject("button", popUp.Transform).AddComponent<Image>().SceneObject.AddComponent<Button>();
        Step();

        Press(button.RectTransform.ScreenRect.Center);
        Assert.Same(button.SceneObject, events.SelectedObject);
        Assert.Empty(Trace);
        Press(new(3, 3));
        Assert.Equal(["closed"], Trace);
    }

    [Fact]
    public void WhatComesLaterIsHiddenUntilThen()
    {
        var sparks = new SceneObject("sparks");
        var holder = new SceneObject("holder", null, active: false);
        holder.AddComponent<DelayedAnimationPlay>().objToTurnOn = sparks;
        holder.SetActive(true);
        Step(9);
        Assert.False(sparks.ActiveSelf);
        Step(2);
        Assert.True(sparks.ActiveSelf);
    }

    [Theory]
    [InlineData(3, 3, 2, "9 5 1 0")]
    [InlineData(2, 1, 5, "2 1 0")]
    [InlineData(2, 1, 0, "2 0")]
    public void ACoveredPanelIsUncoveredInHandfuls(int columns, int rows, int passes, string expected)
    {
        var cover = Add<GridAnimation>();
        (cover.width, cover.height, cover.passes, cover.duration) = (columns, rows, passes, 0.1f * Math.Max(passes, 1));
        cover.RectTransform.SizeDelta = new(300, 300);
        cover.SetupGrid();
        var squares = cover.SceneObject.GetComponentsInChildren<Image>();
        var steps = new List<int> { Covered() };
        var removal = cover.StartAnim();
        while (removal.MoveNext())
            steps.Add(Covered());
        Assert.Equal(expected, string.Join(" ", steps));
        Assert.True(cover.IsDestroyed);

        int Covered() => squares.Count(square => square is { IsDestroyed: false, Color.A: 1, RayTarget: true });
    }

    private T Add<T>() where T : Component, new() => new SceneObject(typeof(T).Name, _canvas.Transform).AddComponent<T>();

    private static void Press(System.Numerics.Vector2 place)
    {
        Devices.MoveMouse(place);
        Devices.PressMouse();
        Step();
        Devices.ReleaseMouse();
        Step();
    }
}
