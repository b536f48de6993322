using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine.Tests.Interface;

/// <summary>A canvas of 1920 × 1080 to put things on, and a way to see them.</summary>
internal sealed class Screen : IDisposable
{
    public Screen()
    {
        GameLoop.Reset();
        Canvas = new SceneObject("canvas").AddComponent<Canvas>();
    }

    public Canvas Canvas { get; }

    /// <summary>Adds a rectangle whose lower left corner lies at x and y of its parent's.</summary>
    public T Add<T>(float x, float y, float width, float height, Component? parent = null, string name = "") where T : Component, new()
    {
        var rect = new SceneObject(name, parent?.Transform ?? Canvas.Transform).AddComponent<RectTransform>();
        rect.Pin = Pin.BottomLeft;
        rect.AnchoredPosition = new(x, y);
        rect.SizeDelta = new(width, height);
        return rect as T ?? rect.SceneObject.AddComponent<T>();
    }

    public void Step(float seconds = 0.02f) => GameLoop.Step(seconds);

    /// <summary>Draws everything on black and reads one pixel, counted from the bottom left.</summary>
    public SKColor PixelAt(float x, float y)
    {
        var size = Devices.ScreenSize;
        using var bitmap = new SKBitmap((int)size.X, (int)size.Y);
        using var target = new SKCanvas(bitmap);
        target.Clear(SKColors.Black);
        Canvases.Draw(target);
        return bitmap.GetPixel((int)x, (int)(size.Y - 1 - y));
    }

    public static Vector2 Middle(Component component) => component.SceneObject.RectTransform!.ScreenRect.Center;

    public void Dispose() => GameLoop.Reset();
}
