using System.Diagnostics;
using Corvane.AssetBundles;
using SDL;
using Silk.NET.OpenGL;
using SkiaSharp;
using Thornmaw.Client;
using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using static SDL.SDL3;

namespace Thornmaw.Desktop;

/// <summary>The window: steps the game once a frame and draws the result.</summary>
public sealed class GameWindow : IDisposable
{
    // After a hitch the world goes on from where it was, in place of leaping ahead.
    private const float LongestFrame = 0.1f;

    private const float StillFrame = 1 / 60f;

    private static readonly TimeSpan PreparingFrame = TimeSpan.FromMilliseconds(50);

    private readonly Options _options;
    private readonly Task _warmUp;
    private readonly NativeWindow _window;
    private readonly InterfaceSurface _interface;
    private readonly DeviceReader _devices;
    private readonly GamepadPorts _gamepads;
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
        _window = new(options);
        (_interface, _devices, _gamepads, _link) = (new(), new(_window), new(), new(_window));
        if (options.PicturePath is null)
            _quality = new(OpenGl.Renderer, OpenGl.IsSoftware, options.Quality);
        else
            Quality.Level = options.Quality ?? QualitySettingsDropdown.StoredLevel ?? Quality.Level;
        (_world, _loudspeaker) = (new(), new());
        WebRequest.Handler = new BuiltInAssetHost();
        if (options.AssetHost is { } host)
            AssetBundleManager.RemoteServerURL = host;
    }

    /// <summary>A picture has gone to the screen.</summary>
    public event Action? Shown;

    /// <summary>Seconds that pass in the game with each frame, however long it takes; so a measurement meets the same frames each time.</summary>
    public float? EvenStep { get; init; }

    /// <summary>Triangles of the world in the last picture.</summary>
    public long Triangles => _world.Triangles;

    private bool IsOpen => !_isClosing && !Application.IsQuitting && !_window.HasLostDesktop;

    // A picture of a developer's scene is the same every time: even steps, and no waiting for a slow screen.
    private bool IsStill => _options is { Scene: { } scene, PicturePath: not null } && !DeveloperScenes.IsOnline(scene);

    /// <exception cref="StartException">A file that every start needs is missing or faulty. The player has read which, and pressed "Close".</exception>
    public void Run()
    {
        // Developers see the faults of their scenes on the console, and go on.
        if (_options.Scene is null)
            StartWatch.Begin();
        try
        {
            Play();
        }
        catch (Exception fault) when (StartWatch.IsUnderWay)
        {
            StartWatch.Fail(fault);
        }
        if (Application.Failure is not { } reason)
            return;
        new FaultScreen(_window, _interface, reason).Show();
        throw new StartException(reason, wasShown: true);
    }

    private void Play()
    {
        ControlMapper.LoadSaved();
        ShowPreparing();
        Scenes.Load(_options.Scene ?? "splash");
        ReadDevices();
        while (IsStill && IsOpen && Clock.UnscaledNow < _options.PictureAfter)
            GameLoop.Step(StillFrame);
        var frameStart = Stopwatch.GetTimestamp();
        while (IsOpen)
        {
            _link.AwaitFrame();
            var seconds = (float)Stopwatch.GetElapsedTime(frameStart).TotalSeconds;
            frameStart = Stopwatch.GetTimestamp();
            if (EvenStep is null && Application.HasFocus && _window.IsSeen)
                _quality?.Note(seconds, _link.RateLimit, _world.HasFilledWindow);
            _link.Exchange();
            ReadDevices();
            GameLoop.Step(IsStill ? 0 : EvenStep ?? MathF.Min(seconds, LongestFrame));
            Present(DrawGame);
        }
    }

    /// <summary>Tells the game what has happened to the window and the player's devices since the last call.</summary>
    public unsafe void ReadDevices()
    {
        SDL_Event happened;
        while (!_window.HasLostDesktop && SDL_PollEvent(&happened))
        {
            _devices.Take(happened);
            _gamepads.Take(happened);
            _loudspeaker.Take(happened);
            _isClosing |= happened.Type == SDL_EventType.SDL_EVENT_QUIT;
        }
        _gamepads.Shake();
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
        _window.Dispose();
    }

    // On a new machine, sculpting the bodies' meshes takes seconds of all cores, and no menu would run smoothly beside it.
    private void ShowPreparing()
    {
        var card = Resources.Load<SceneObject>("boot/Preparing")!.Instantiate(null);
        // Sculpting would hold up the first picture, so it begins after that.
        Show(0);
        var preparing = Task.WhenAll(_warmUp, Bodies.Prepare());
        while (!preparing.Wait(PreparingFrame) && IsOpen)
            Show(Bodies.Prepared);
        card.Destroy();

        void Show(float progress)
        {
            ReadDevices();
            card.GetComponentInChildren<ProgressBar>()!.Value = progress;
            GameLoop.Step(0);
            Present(() => _interface.Draw(Canvases.Draw));
        }
    }

    private void Present(Action draw)
    {
        if (!_window.IsSeen)
            return;
        OpenGl.Gl.ClearColor(0.09f, 0.15f, 0.2f, 1);
        OpenGl.Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        draw();
        _window.Show();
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

    private void SavePicture(string path)
    {
        using var picture = _window.TakePicture();
        using var file = File.Create(path);
        picture.Encode(file, SKEncodedImageFormat.Png, 100);
    }
}
