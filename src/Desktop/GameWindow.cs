using System.Diagnostics;
using Corvane.AssetBundles;
using Raylib_cs;
using SkiaSharp;
using Thornmaw.Client;
using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using Color = Raylib_cs.Color;

namespace Thornmaw.Desktop;

/// <summary>The window: steps the game once a frame and draws what it left behind.</summary>
public sealed class GameWindow : IDisposable
{
    // After a hitch the world goes on from where it was, in place of leaping ahead.
    private const float LongestFrame = 0.1f;

    private const float StillFrame = 1 / 60f;

    private static readonly TimeSpan MinimisedFrame = TimeSpan.FromMilliseconds(15);
    private static readonly TimeSpan PreparingFrame = TimeSpan.FromMilliseconds(50);

    private readonly Options _options;
    private readonly Task _warmUp;
    private readonly InterfaceSurface _interface;
    private readonly DeviceReader _devices;
    private readonly WindowLink _link;
    private readonly QualityWatch? _quality;
    private readonly WorldRenderer _world;
    private readonly Loudspeaker _loudspeaker;
    private bool _isClosing;

    public GameWindow(Options options)
    {
        _options = options;
        _warmUp = WarmUp.Begin();
        MemoryTidy.Begin();
        NativeWindow.Open(options);
        (_interface, _devices, _link) = (new(), new(), new());
        if (options.PicturePath is null)
            _quality = new(Gl.Renderer, Gl.IsSoftware, options.Quality);
        else
            Quality.Level = options.Quality ?? QualitySettingsDropdown.StoredLevel ?? Quality.Level;
        (_world, _loudspeaker) = (new(), new());
        WebRequest.Handler = new BuiltInAssetHost();
        if (options.AssetHost is { } host)
            AssetBundleManager.RemoteServerURL = host;
    }

    /// <summary>A picture has gone to the screen.</summary>
    public event Action? Shown;

    /// <summary>Triangles of the world in the last picture.</summary>
    public long Triangles => _world.Triangles;

    private bool IsOpen => !_isClosing && !Application.IsQuitting && !Raylib.WindowShouldClose();

    // A picture of a developer's scene is the same every time: even steps, and no waiting for a slow screen.
    private bool IsStill => _options is { Scene: { } scene, PicturePath: not null } && !DeveloperScenes.IsOnline(scene);

    public void Run()
    {
        ShowPreparing();
        Scenes.Load(_options.Scene ?? "splash");
        _devices.Read();
        while (IsStill && IsOpen && Clock.UnscaledNow < _options.PictureAfter)
            GameLoop.Step(StillFrame);
        var frameStart = Stopwatch.GetTimestamp();
        while (IsOpen)
        {
            var seconds = (float)Stopwatch.GetElapsedTime(frameStart).TotalSeconds;
            frameStart = Stopwatch.GetTimestamp();
            if (Application.HasFocus && WindowLink.IsSeen)
                _quality?.Note(seconds, _link.RateLimit, _world.HasFilledWindow);
            _link.Exchange();
            _devices.Read();
            GameLoop.Step(IsStill ? 0 : MathF.Min(seconds, LongestFrame));
            Present(DrawGame);
        }
    }

    /// <summary>Draws the game as it stands and saves that as a PNG, for a tool that steps the game itself.</summary>
    public void Photograph(string path) => Present(() =>
    {
        DrawGame();
        SavePicture(path);
    });

    public void Dispose()
    {
        _link.Dispose();
        _world.Dispose();
        _interface.Dispose();
        _loudspeaker.Dispose();
        Raylib.CloseWindow();
    }

    // On a new machine, sculpting takes seconds of all cores, beside which no menu would run smoothly.
    private void ShowPreparing()
    {
        var card = Resources.Load<SceneObject>("boot/Preparing")!.Instantiate(null);
        // By now the window has the size that it was given.
        Raylib.PollInputEvents();
        // Sculpting would hold up the first picture, so it begins after that.
        Show(0);
        var preparing = Task.WhenAll(_warmUp, Bodies.Prepare());
        while (!preparing.Wait(PreparingFrame) && IsOpen)
            Show(Bodies.Prepared);
        card.Destroy();

        void Show(float progress)
        {
            _devices.Read();
            card.GetComponentInChildren<ProgressBar>()!.Value = progress;
            GameLoop.Step(0);
            Present(() => _interface.Draw(Canvases.Draw));
        }
    }

    private void Present(Action draw)
    {
        if (!WindowLink.IsSeen)
        {
            Thread.Sleep(MinimisedFrame);
            Raylib.PollInputEvents();
            return;
        }
        Raylib.BeginDrawing();
        Raylib.ClearBackground(new Color(24, 38, 52, 255));
        draw();
        Raylib.EndDrawing();
        Shown?.Invoke();
    }

    private void DrawGame()
    {
        _world.Draw();
        _interface.Offer(_world.Pictures);
        _interface.Draw(Canvases.Draw);
        if (_options.PicturePath is not { } path || Clock.UnscaledNow < _options.PictureAfter)
            return;
        SavePicture(path);
        _isClosing = true;
    }

    // By Skia and .NET: on Windows, raylib itself writes no file below a folder such as "Jürgen".
    private static unsafe void SavePicture(string path)
    {
        var screen = Raylib.LoadImageFromScreen();
        var form = new SKImageInfo(screen.Width, screen.Height, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var picture = SKImage.FromPixelCopy(form, (nint)screen.Data);
        Raylib.UnloadImage(screen);
        using var file = File.Create(path);
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        png.SaveTo(file);
    }
}
