using Corvane.AssetBundles;
using Raylib_cs;
using Thornmaw.Client;
using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using Camera = Thornmaw.Engine.Camera;
using Color = Raylib_cs.Color;

namespace Thornmaw.Desktop;

/// <summary>The window: steps the game once a frame and draws what it left behind.</summary>
public sealed class GameWindow : IDisposable
{
    // After a hitch the world goes on from where it was, in place of leaping ahead.
    private const float LongestFrame = 0.1f;

    private readonly Options _options;
    private readonly InterfaceSurface _interface;
    private readonly Loudspeaker _loudspeaker = new();
    private readonly WorldRenderer _world;
    private readonly DeviceReader _devices = new();
    private readonly WindowLink _link = new();
    private readonly QualityWatch _quality = new();
    private bool _closing;

    public GameWindow(Options options)
    {
        _options = options;
        Quality.Level = options.Quality ?? QualitySettingsDropdown.StoredLevel ?? Quality.Level;
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint | (Quality.SmoothsEdges ? ConfigFlags.Msaa4xHint : 0));
        Raylib.InitWindow(options.Width, options.Height, "Thornmaw");
        if (!Raylib.IsWindowReady())
            throw new InvalidOperationException("No window could be opened: is there a screen, and a driver for OpenGL 3.3?");
        Raylib.SetExitKey(KeyboardKey.Null);
        Raylib.SetWindowMinSize(1024, 600);
        _interface = new InterfaceSurface();
        _world = new WorldRenderer();
        DeveloperScenes.Define();
        Bodies.Prepare();
        WebRequest.Handler = new BuiltInAssetHost();
        if (options.AssetHost is { } host)
            AssetBundleManager.RemoteServerURL = host;
        if (Scenes.Load(options.Scene ?? "splash").Scene is null)
            throw new ArgumentException($"There is no scene '{options.Scene}'.");
    }

    public void Run()
    {
        // A picture of a developer's scene is the same every time: even steps, and no waiting for a slow screen.
        var isStill = _options.Scene is not null && _options.PicturePath is not null;
        if (isStill)
            SpinWait.SpinUntil(static () => Bodies.Prepared == 1);
        _devices.Read();
        while (isStill && Clock.UnscaledNow < _options.PictureAfter)
            GameLoop.Step(1 / 60f);
        while (!_closing && !Application.IsQuitting && !Raylib.WindowShouldClose())
        {
            _link.Exchange();
            if (Raylib.IsKeyPressed(KeyboardKey.F11))
                Raylib.ToggleBorderlessWindowed();
            _devices.Read();
            GameLoop.Step(isStill ? 0 : MathF.Min(Raylib.GetFrameTime(), LongestFrame));
            Draw();
            if (_options is { Quality: null, PicturePath: null } && QualitySettingsDropdown.StoredLevel is null && Application.HasFocus)
                _quality.Note(Raylib.GetFrameTime());
        }
    }

    public void Dispose()
    {
        _link.Dispose();
        _world.Dispose();
        _interface.Dispose();
        _loudspeaker.Dispose();
        Raylib.CloseWindow();
    }

    private void Draw()
    {
        Raylib.BeginDrawing();
        Raylib.ClearBackground(new Color(24, 38, 52, 255));
        if (Camera.All.Count > 0)
            _world.Draw();
        _interface.Offer(_world.Pictures);
        _interface.Draw(Canvases.Draw);
        if (_options.PicturePath is { } path && Clock.UnscaledNow >= _options.PictureAfter)
        {
            SavePicture(path);
            _closing = true;
        }
        Raylib.EndDrawing();
    }

    private static void SavePicture(string path)
    {
        var image = Raylib.LoadImageFromScreen();
        var saved = Raylib.ExportImage(image, path);
        Raylib.UnloadImage(image);
        if (!saved)
            throw new IOException($"The picture could not be written to {path}.");
    }
}
