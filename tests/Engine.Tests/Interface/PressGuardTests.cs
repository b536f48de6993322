using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

public sealed class PressGuardTests : IDisposable
{
    private const float QuickAgain = 0.12f;

    private readonly Screen _screen = new();
    private readonly List<string> _pressed = [];

    public PressGuardTests()
    {
        _screen.Canvas.SceneObject.AddComponent<GraphicRaycaster>();
        new SceneObject("events").AddComponent<EventSystem>();
    }

    public enum Hand
    {
        Mouse,
        Finger,
        Key,
        Gamepad,
    }

    public void Dispose() => _screen.Dispose();

    [Theory]
    [InlineData(Hand.Mouse)]
    [InlineData(Hand.Finger)]
    [InlineData(Hand.Key)]
    [InlineData(Hand.Gamepad)]
    public void WhoeverPressesTwiceGetsWhatOnceGives(Hand hand)
    {
        _screen.Add<FocusScope>(0, 0, 1920, 1080);
        var below = AddButton("below");
        var above = AddButton("above");
        above.OnClick.AddListener(() => above.SceneObject.SetActive(false));
        above.Select();
        Rest(0.4f);
        PressTwice(hand);
        Assert.Equal(["above"], _pressed);

        below.Select();
        Rest(0.4f);
        PressTwice(hand);
        Assert.Equal(["above", "below"], _pressed);
        Rest(0.4f);
        below.AnswersAgainAtOnce = true;
        PressTwice(hand);
        Assert.Equal(4, _pressed.Count);
    }

    [Theory]
    [InlineData("comes", 0.2f, false)]
    [InlineData("comes", 0.4f, true)]
    [InlineData("moves", 0.2f, false)]
    [InlineData("moves", 0.4f, true)]
    [InlineData("is uncovered", 0.2f, false)]
    [InlineData("is uncovered", 0.4f, true)]
    [InlineData("is switched on", 0.2f, false)]
    [InlineData("is switched on", 0.4f, true)]
    [InlineData("scrolls along with its list", 0.1f, true)]
    public void AControlAnswersOnceItHasBeenThereForAMoment(string whatItDoes, float seconds, bool answers)
    {
        _screen.Add<FocusScope>(0, 0, 1920, 1080);
        var list = _screen.Add<ScrollView>(0, 0, 400, 200);
        var button = AddButton("play", whatItDoes.StartsWith("scrolls", StringComparison.Ordinal) ? list.Content : null);
        var cover = _screen.Add<Image>(0, 0, 600, 300);
        cover.SceneObject.SetActive(whatItDoes == "is uncovered");
        button.SceneObject.SetActive(whatItDoes != "comes");
        button.Interactable = whatItDoes != "is switched on";
        Rest(1);

        cover.SceneObject.SetActive(false);
        button.SceneObject.SetActive(true);
        button.Interactable = true;
        if (whatItDoes == "moves")
            button.RectTransform.AnchoredPosition += new Vector2(0, 60);
        if (whatItDoes.StartsWith("scrolls", StringComparison.Ordinal))
            list.Content!.AnchoredPosition += new Vector2(0, 30);
        Rest(seconds);
        Press(Hand.Finger);
        Assert.Equal(answers, _pressed.Count == 1);
    }

    [Fact]
    public void WhatStartsSomethingTakesNoPressThatWasMeantForWhatLayThereBefore()
    {
        _screen.Add<FocusScope>(0, 0, 1920, 1080);
        AddButton("battle").Commits = true;
        var above = AddButton("continue");
        above.OnClick.AddListener(() => above.SceneObject.SetActive(false));
        Rest(0.4f);
        Press(Hand.Mouse);
        Rest(0.6f);
        Press(Hand.Mouse);
        Assert.Equal(["continue"], _pressed);
        Rest(0.5f);
        Press(Hand.Mouse);
        Assert.Equal(["continue", "battle"], _pressed);
    }

    [Fact]
    public void InAMatchEveryPressCountsAtOnce()
    {
        AddButton("attack");
        _screen.Step();
        PressTwice(Hand.Mouse);
        PressTwice(Hand.Finger);
        Assert.Equal(4, _pressed.Count);
    }

    private Button AddButton(string name, Component? parent = null)
    {
        var button = _screen.Add<Button>(0, 0, 300, 100, parent, name);
        button.OnClick.AddListener(() => _pressed.Add(name));
        return button;
    }

    private void PressTwice(Hand hand)
    {
        Press(hand);
        Rest(QuickAgain);
        Press(hand);
    }

    private void Press(Hand hand)
    {
        var place = Screen.Middle(Objects.FindAll<Button>().Last());
        Devices.MoveMouse(place);
        (Action down, Action up) = hand switch
        {
            Hand.Mouse => (() => Devices.PressMouse(), () => Devices.ReleaseMouse()),
            Hand.Finger => (() => Devices.BeginTouch(0, place), () => Devices.EndTouch(0)),
            Hand.Key => ((Action)(() => Devices.PressKey(Key.Return)), (Action)(() => Devices.ReleaseKey(Key.Return))),
            _ => (() => Devices.Gamepads[0].Press(GamepadButton.South), () => Devices.Gamepads[0].Release(GamepadButton.South)),
        };
        down();
        _screen.Step();
        up();
        _screen.Step();
    }

    private void Rest(float seconds)
    {
        for (var time = 0f; time < seconds - 0.001f; time += 0.02f)
            _screen.Step();
    }
}
