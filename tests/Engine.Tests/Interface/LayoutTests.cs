using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

public sealed class LayoutTests : IDisposable
{
    private readonly Screen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Theory]
    [InlineData(100, 100, 40, 40)] // too narrow even for the least sizes
    [InlineData(240, 130, 50, 40)] // half way between the least and the wanted sizes
    [InlineData(500, 160, 60, 260)] // what is left over goes to the flexible one
    public void ARowSharesItsWidth(float width, float first, float second, float third)
    {
        var row = _screen.Add<HorizontalLayout>(0, 0, width, 100);
        (row.Spacing, row.Padding) = (5, new(5, 0, 5, 0));
        var children = new[] { Child(100, 160, 0), Child(40, 60, 0), Child(40, 40, 1) };
        _screen.Step();

        Assert.Equal([first, second, third], children.Select(child => child.Rect.Width));
        Assert.Equal([5, 10 + first, 15 + first + second], children.Select(child => child.ScreenRect.X));
        Assert.Equal(50, children[0].ScreenRect.Center.Y);

        RectTransform Child(float min, float preferred, float flexible)
        {
            var element = _screen.Add<LayoutElement>(0, 0, 10, 10, row);
            (element.MinWidth, element.PreferredWidth, element.FlexibleWidth) = (min, preferred, flexible);
            return element.RectTransform;
        }
    }

    [Fact]
    public void PlainChildrenThatComeGoOrSwapArePlacedAnew()
    {
        var row = _screen.Add<HorizontalLayout>(0, 0, 500, 100);
        row.Spacing = 0;
        var first = _screen.Add<Image>(0, 0, 50, 50, row).RectTransform;
        _screen.Step();
        var second = _screen.Add<Image>(0, 0, 50, 50, row).RectTransform;
        AssertSecondAt(50);
        second.SiblingIndex = 0;
        AssertSecondAt(0);
        first.SiblingIndex = 0;
        AssertSecondAt(50);
        first.SceneObject.SetActive(false);
        AssertSecondAt(0);
        first.SceneObject.SetActive(true);
        AssertSecondAt(50);
        first.SceneObject.Destroy();
        AssertSecondAt(0);

        void AssertSecondAt(float x)
        {
            _screen.Step();
            Assert.Equal(x, second.ScreenRect.X);
        }
    }

    [Fact]
    public void AListGrowsWithItsRowsAndItsTexts()
    {
        var list = _screen.Add<VerticalLayout>(100, 100, 300, 10);
        (list.Spacing, list.Padding) = (10, new(20));
        list.RectTransform.Pivot = new(0, 1);
        list.SceneObject.AddComponent<ContentFitter>().Height = FitMode.Preferred;
        var text = _screen.Add<Text>(0, 0, 10, 10, list);
        text.Value = "One line";
        var icon = _screen.Add<Image>(0, 0, 40, 40, list);
        _screen.Step();
        var line = text.PreferredHeight;
        Assert.Equal((260, line), (text.RectTransform.Rect.Width, text.RectTransform.Rect.Height));
        Assert.Equal(line + 90, list.RectTransform.Rect.Height, 0.01f);

        text.Value = "This one needs more room than a single line of the list can give it";
        icon.SceneObject.SetActive(false);
        _screen.Step();
        Assert.Equal(4, text.LineCount);
        Assert.Equal(text.PreferredHeight + 40, list.RectTransform.Rect.Height, 0.01f);
        Assert.Equal(line * 4, text.PreferredHeight, 0.01f);
    }

    [Fact]
    public void WhatALayoutHasStretchedGivesTheRoomBack()
    {
        var column = _screen.Add<VerticalLayout>(0, 0, 900, 300);
        var row = _screen.Add<HorizontalLayout>(0, 0, 10, 10, column);
        var bar = _screen.Add<Image>(0, 0, 120, 40, row);
        bar.SceneObject.AddComponent<LayoutElement>().FlexibleWidth = 1;
        _screen.Step();
        Assert.Equal((900, 120), (bar.RectTransform.Rect.Width, column.PreferredWidth));

        column.RectTransform.SetSize(0, 300);
        _screen.Step();
        Assert.Equal((300, 40), (bar.RectTransform.Rect.Width, row.RectTransform.Rect.Height));
    }

    [Fact]
    public void AGridFillsRowsAndLeavesOutWhatIgnoresIt()
    {
        var grid = _screen.Add<GridLayout>(0, 0, 330, 300);
        (grid.CellSize, grid.Spacing) = (new(100, 50), new(10, 10));
        var cells = Enumerable.Range(0, 5).Select(_ => _screen.Add<Image>(0, 0, 7, 7, grid).RectTransform).ToArray();
        cells[1].SceneObject.AddComponent<LayoutElement>().IgnoreLayout = true;
        LayoutRebuilder.RebuildNow(grid.RectTransform);

        Assert.Equal(new Rect(0, 250, 100, 50), cells[0].ScreenRect);
        Assert.Equal(new Rect(0, 0, 7, 7), cells[1].ScreenRect);
        Assert.Equal(new Rect(220, 250, 100, 50), cells[3].ScreenRect);
        Assert.Equal(new Rect(0, 190, 100, 50), cells[4].ScreenRect);
        Assert.Equal(110, grid.PreferredHeight);
    }

    [Fact]
    public void ARebuildIsServedOnceAFrame()
    {
        var counter = _screen.Add<Counter>(0, 0, 10, 10);
        _screen.Step();
        counter.Count = 0;
        for (var i = 0; i < 3; i++)
            LayoutRebuilder.Mark(counter.RectTransform);
        Assert.Equal(0, counter.Count);
        _screen.Step();
        _screen.Step();
        Assert.Equal(1, counter.Count);
    }

    private sealed class Counter : InterfaceBehaviour, ILayoutController
    {
        public int Count;

        public void SetLayoutHorizontal() => Count++;

        public void SetLayoutVertical() { }
    }
}
