using System.Numerics;
using SkiaSharp;
using Xunit;

namespace Thornmaw.Engine.Tests.Interface;

public sealed class CanvasTests : IDisposable
{
    private readonly Screen _screen = new();

    public void Dispose() => _screen.Dispose();

    [Fact]
    public void AHalfOpaqueGroupInsideAnotherShowsAQuarter()
    {
        var outer = _screen.Add<CanvasGroup>(0, 0, 400, 400);
        var inner = _screen.Add<CanvasGroup>(0, 0, 200, 200, outer);
        _screen.Add<Image>(0, 0, 100, 100, inner);
        outer.Alpha = inner.Alpha = 0.5f;
        Assert.Equal(64, _screen.PixelAt(50, 50).Red);

        inner.IgnoreParentGroups = true;
        Assert.Equal(128, _screen.PixelAt(50, 50).Red);
        inner.Enabled = false;
        Assert.Equal(128, _screen.PixelAt(50, 50).Red);
        outer.SceneObject.SetActive(false);
        Assert.Equal(0, _screen.PixelAt(50, 50).Red);
    }

    [Fact]
    public void LaterSiblingsAndHigherOrdersLieOnTop()
    {
        var red = _screen.Add<Image>(0, 0, 100, 100);
        var window = _screen.Add<Canvas>(0, 0, 100, 100);
        var green = _screen.Add<Image>(0, 0, 100, 100, window);
        var blue = _screen.Add<Image>(0, 0, 100, 100);
        (red.Color, green.Color, blue.Color) = (new(1, 0, 0), new(0, 1, 0), new(0, 0, 1));
        Assert.Equal(new SKColor(0, 0, 255), _screen.PixelAt(9, 9));

        blue.Transform.SiblingIndex = 0;
        Assert.Equal(new SKColor(0, 255, 0), _screen.PixelAt(9, 9));
        red.Transform.SiblingIndex = 2;
        Assert.Equal(new SKColor(255, 0, 0), _screen.PixelAt(9, 9));
        (window.OwnOrder, window.Order) = (true, 1);
        Assert.Equal(new SKColor(0, 255, 0), _screen.PixelAt(9, 9));
        window.Enabled = false;
        Assert.Equal(new SKColor(255, 0, 0), _screen.PixelAt(9, 9));
    }

    [Fact]
    public void RectanglesFollowTheirParentAndTheScreen()
    {
        var panel = _screen.Add<RectTransform>(100, 100, 400, 200);
        var label = _screen.Add<RectTransform>(0, 0, 0, 0, panel);
        label.Pin = Pin.FillTop;
        (label.AnchoredPosition, label.SizeDelta) = (new(0, -10), new(-40, 30));
        Assert.Equal(new Rect(120, 260, 360, 30), label.ScreenRect);

        panel.SetSize(0, 600);
        Assert.Equal(new Rect(120, 260, 560, 30), label.ScreenRect);
        label.Position = new(400, 200, 0);
        Assert.Equal(new Vector2(0, -100), label.AnchoredPosition);
        Assert.True(label.TryScreenToLocal(new(420, 195), out var local));
        Assert.Equal(new Vector2(20, -5), local);

        Devices.ScreenSize = new(1024, 600);
        _screen.Step();
        Assert.Equal(new Vector2(1920, 1125), _screen.Canvas.RectTransform.Rect.Size);
        Assert.Equal(1024 / 1920f * 600, panel.ScreenRect.Width, 0.01f);
    }

    [Fact]
    public void WhatLiesOutsideOfAClipIsNeitherSeenNorHit()
    {
        var clip = _screen.Add<RectClip>(100, 100, 100, 100);
        var image = _screen.Add<Image>(-50, 0, 100, 100, clip);
        var inner = _screen.Add<Canvas>(60, 0, 100, 100, clip);
        _screen.Add<Image>(0, 0, 100, 100, inner);
        Assert.Equal([0, 255, 0, 255, 0], [Red(90), Red(110), Red(155), Red(190), Red(210)]);

        image.RectTransform.AnchoredPosition = new(0, 0);
        Assert.Equal(255, Red(155));

        // Also when nothing has changed for so long that the canvas is drawn from a recording.
        inner.SceneObject.SetActive(false);
        for (var frame = 0; frame < 8; frame++)
            Assert.Equal(255, Red(155));
        image.RectTransform.AnchoredPosition = new(500, 0);
        Assert.Equal(0, Red(155));

        int Red(float x) => _screen.PixelAt(x, 150).Red;
    }

    [Fact]
    public void AGraphicBesideAnInnerCanvasIsDrawnAnewAfterTheOuterOneHasChanged()
    {
        var image = _screen.Add<Canvas>(0, 0, 100, 100).SceneObject.AddComponent<Image>();
        _screen.PixelAt(50, 50);
        _screen.Add<Image>(200, 0, 10, 10);
        for (var frame = 0; frame < 8; frame++)
            _screen.PixelAt(50, 50);

        image.Color = Color.Black;
        Assert.Equal(0, _screen.PixelAt(50, 50).Red);
    }

    [Fact]
    public void AGraphicThatWasResizedWhileItsPageWasHiddenComesBackInItsNewSize()
    {
        var page = _screen.Add<RectTransform>(0, 0, 200, 100);
        var bar = _screen.Add<Image>(0, 0, 200, 100, page);
        _screen.Step();
        Assert.Equal([255, 255], Reds());

        page.SceneObject.SetActive(false);
        bar.RectTransform.SizeDelta = new(100, 100);
        _screen.Step();
        page.SceneObject.SetActive(true);
        _screen.Step();
        Assert.Equal([255, 0], Reds());

        int[] Reds() => [_screen.PixelAt(50, 50).Red, _screen.PixelAt(150, 50).Red];
    }

    [Fact]
    public void ComponentsHearOfTheirGroupWhenItMattersToThem()
    {
        var group = _screen.Add<CanvasGroup>(0, 0, 100, 100);
        var listener = _screen.Add<Listener>(0, 0, 10, 10, group);
        listener.Enabled = false;
        listener.Heard.Clear();
        group.Interactable = false;
        Assert.Empty(listener.Heard);

        listener.Enabled = true;
        listener.Transform.SetParent(_screen.Canvas.Transform);
        listener.Transform.SetParent(group.Transform);
        group.Enabled = false;
        Assert.Equal([false, true, false, true], listener.Heard);
    }

    [Fact]
    public void ACustomGraphicIsBuiltAgainOnlyWhenItLooksDifferent()
    {
        var marks = _screen.Add<Marks>(100, 100, 100, 50);
        Assert.Equal([255, 0], [_screen.PixelAt(110, 125).Green, _screen.PixelAt(190, 125).Green]);
        marks.Part = 1;
        marks.RectTransform.AnchoredPosition = new(100, 110);
        Assert.Equal([0, 1], [_screen.PixelAt(190, 125).Green, marks.Built]);
        marks.Color = new(1, 0.5f, 1);
        Assert.Equal([128, 2], [_screen.PixelAt(190, 125).Green, marks.Built]);
    }

    private sealed class Marks : MeshGraphic
    {
        public float Part = 0.5f;
        public int Built;

        protected override void BuildMesh(GraphicMesh mesh)
        {
            Built++;
            var rect = PixelAdjustedRect;
            mesh.AddLine(rect.At(new(0, 0.5f)), rect.At(new(Part, 0.5f)), rect.Height, Color.White);
        }
    }

    private sealed class Listener : Behaviour
    {
        public readonly List<bool> Heard = [];

        protected override void OnCanvasGroupChanged() => Heard.Add(CanvasGroup.AllowsInteraction(Transform));
    }
}
