using SkiaSharp;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests;

/// <summary>A test that plays the real game, and fails when that logs an error. One that expects errors empties the list.</summary>
[Collection(nameof(EngineTests))]
public abstract class OnlineGame : DrivenGame
{
    // Everything is new but the sculpted bodies: making them takes half a minute, and each is the same every time.
    protected OnlineGame()
    {
        Content.CacheFolder = Path.Combine(AppContext.BaseDirectory, "cache");
        BundleCache.Folder = Path.Combine(Folder, "bundles");
    }

    protected List<string> Trace { get; } = [];

    /// <summary>The control that keys and gamepads would press now is there, and nothing covers it.</summary>
    protected static bool HasSelectionInSight => EventSystem.Current?.SelectedObject?.GetComponent<Selectable>() is { } control && IsOnTop(control);

    public override void Dispose()
    {
        base.Dispose();
        Assert.True(Errors.Count == 0, $"The game has logged errors:\n{string.Join('\n', Errors.Distinct().Take(5))}");
        GC.SuppressFinalize(this);
    }

    /// <summary>Saves the interface as a PNG of <see cref="Devices.ScreenSize"/>. What cameras show needs a window, and is missing.</summary>
    protected static void SavePicture(string path)
    {
        using var surface = SKSurface.Create(new SKImageInfo((int)Devices.ScreenSize.X, (int)Devices.ScreenSize.Y));
        surface.Canvas.Clear(new SKColor(0x2C, 0x6E, 0x7C));
        Canvases.Draw(surface.Canvas);
        using var image = surface.Snapshot();
        using var png = image.Encode(SKEncodedImageFormat.Png, 90);
        File.WriteAllBytes(path, png.ToArray());
    }
}

/// <summary>The engine exists once in a process, so nothing else runs beside these tests.</summary>
[CollectionDefinition(nameof(EngineTests), DisableParallelization = true)]
public sealed class EngineTests;
