using System.Numerics;
using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

public sealed class ScrollTests : IDisposable
{
    private readonly Screen _screen = new();

    public ScrollTests()
    {
        _screen.Canvas.SceneObject.AddComponent<GraphicRaycaster>();
        new SceneObject("events").AddComponent<EventSystem>();
    }

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void AListFollowsTheHandGlidesAndNeverStaysBeyondItsEnd()
    {
        var (list, rows, clicks) = AddList();
        Assert.Equal((1, 1600f), (list.VerticalNormalizedPosition, list.Content!.Rect.Height));

        Drag(from: new(150, 100), by: new(0, 30), frames: 5);
        Assert.Empty(clicks);
        var atRelease = list.Content.AnchoredPosition.Y;
        Assert.Equal(150, atRelease, 1f);
        Run(0.5f);
        Assert.True(list.Content.AnchoredPosition.Y > atRelease + 50);

        // A tap stops it and presses nothing; a hand that has come to rest leaves it where it is.
        Tap(new(150, 200));
        Assert.Empty(clicks);
        var stopped = list.Content.AnchoredPosition.Y;
        Drag(from: new(150, 100), by: new(0, 30), frames: 5, pause: 1);
        Run(0.5f);
        Assert.Equal(stopped + 150, list.Content.AnchoredPosition.Y, 1f);

        Drag(from: new(150, 50), by: new(0, -120), frames: 20);
        Assert.True(list.VerticalNormalizedPosition > 1);
        Run(1);
        Assert.Equal(1, list.VerticalNormalizedPosition, 0.001f);

        Tap(new(150, 380));
        Assert.Equal(["0"], clicks);
        Devices.MoveMouse(new(150, 200));
        Devices.TurnWheel(new(0, -1));
        Run(0.05f);
        Assert.Equal(90, list.Content.AnchoredPosition.Y, 0.01f);
        Assert.Equal(20, rows.Count);
    }

    [Fact]
    public void AListGlidesAsFarOnAFastScreen()
    {
        var (list, _, _) = AddList();
        // A finger that is reported 60 times a second, and lifted a moment after its last report.
        float Fling(int pictures)
        {
            list.VerticalNormalizedPosition = 1;
            Drag(from: new(150, 100), by: new(0, 15), frames: 10, pictures);
            var atRelease = list.Content!.AnchoredPosition.Y;
            Run(3);
            return list.Content.AnchoredPosition.Y - atRelease;
        }
        var usual = Fling(pictures: 1);
        Assert.All([2, 4, 6], pictures => Assert.InRange(Fling(pictures) / usual, 0.7f, 1.4f));
    }

    [Fact]
    public void AFingerThatRestsOnAListLeavesItToTheOther()
    {
        var (list, _, _) = AddList();
        float Move(int finger, float x, float y)
        {
            Devices.MoveTouch(finger, new(x, y));
            _screen.Step();
            return list.Content!.AnchoredPosition.Y;
        }
        Devices.BeginTouch(1, new(50, 100));
        _screen.Step();
        Move(1, 50, 140);
        Devices.BeginTouch(2, new(250, 100));
        _screen.Step();
        var pushed = Move(2, 250, 300);
        Assert.Equal(pushed, Move(1, 50, 141));
        Devices.EndTouch(1);
        Run(0.3f);
        Assert.Equal(pushed + 40, Move(2, 250, 340), 0.1f);
    }

    [Fact]
    public void KeysBringWhatTheySelectIntoSight()
    {
        var (list, rows, _) = AddList();
        rows[0].Select();
        for (var i = 0; i < 12; i++)
        {
            Devices.PressKey(Key.Down);
            _screen.Step();
            Devices.ReleaseKey(Key.Down);
            _screen.Step();
        }
        Assert.Equal(rows[12].SceneObject, EventSystem.Current!.SelectedObject);
        Assert.InRange(rows[12].RectTransform.ScreenRect.Y, 0, 320);
        Assert.InRange(list.VerticalNormalizedPosition, 0.3f, 0.7f);
    }

    [Fact]
    public void PagesTurnBySwipeByButtonAndByThemselves()
    {
        var view = _screen.Add<PagedView>(0, 0, 400, 300);
        var shown = new List<int>();
        view.OnPageChanged.AddListener(shown.Add);
        foreach (var title in new[] { "one", "two", "three" })
            view.AddPage(new SceneObject(title, _screen.Canvas.Transform).AddComponent<RectTransform>(), title);
        Run(0.1f);
        Drag(from: new(300, 200), by: new(-30, 0), frames: 6);
        Run(0.3f);
        Assert.Equal((1, "two"), (view.CurrentPage, view.CurrentTitle));
        Drag(from: new(300, 200), by: new(-4, 0), frames: 6);
        Run(0.3f);
        Assert.Equal(1, view.CurrentPage);

        Tap(Screen.Middle(view.PageButtons!.Children[0]));
        view.AutomaticPaging = true;
        Run(8.5f);
        Assert.Equal([1, 0, 1, 2], shown);
        view.PageButtons.Parent!.Find("Content/one")!.SceneObject.Destroy();
        view.RefreshPagination();
        Assert.Equal((2, "three"), (view.PageCount, view.CurrentTitle));
        view.ClearPages();
        Assert.Equal((0, ""), (view.PageCount, view.CurrentTitle));
    }

    private (ScrollView List, List<Button> Rows, List<string> Clicks) AddList()
    {
        var list = _screen.Add<ScrollView>(0, 0, 300, 400);
        var (rows, clicks) = (new List<Button>(), new List<string>());
        for (var i = 0; i < 20; i++)
        {
            var row = _screen.Add<Button>(0, 0, 300, 80, list.Content, $"{i}");
            row.OnClick.AddListener(() => clicks.Add(row.Name));
            rows.Add(row);
        }
        Run(0.1f);
        return (list, rows, clicks);
    }

    private void Drag(Vector2 from, Vector2 by, int frames, int pictures = 1, float pause = 0)
    {
        Devices.BeginTouch(0, from);
        _screen.Step(1 / 60f);
        for (var i = 1; i <= frames; i++)
        {
            Devices.MoveTouch(0, from + by * i);
            for (var picture = 0; picture < pictures; picture++)
                _screen.Step(1 / 60f / pictures);
        }
        Run(pause);
        Devices.EndTouch(0);
        _screen.Step(0.0001f);
    }

    private void Tap(Vector2 at)
    {
        Devices.BeginTouch(0, at);
        _screen.Step();
        Devices.EndTouch(0);
        Run(0.3f);
    }

    private void Run(float seconds)
    {
        for (var time = 0f; time < seconds; time += 1 / 60f)
            _screen.Step(1 / 60f);
    }
}
