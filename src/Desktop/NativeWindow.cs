using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using Silk.NET.OpenGL;
using SkiaSharp;
using Thornmaw.Engine;
using static SDL.SDL3;

namespace Thornmaw.Desktop;

/// <summary>The system's window, with OpenGL in it.</summary>
public sealed unsafe partial class NativeWindow : IDisposable
{
    private const string Icon = "art/icon.png";

    private static readonly (int Width, int Height) Usual = (1280, 720);
    private static readonly (int Width, int Height) Smallest = (1024, 600);

    private readonly SDL_GLContextState* _context;

    /// <summary>A window of the size that the player asks for, or one that suits the screen.</summary>
    /// <exception cref="StartException">There is no screen, or no OpenGL 3.3.</exception>
    public NativeWindow(Options options) : this(null, SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY, options)
    {
    }

    /// <summary>A hidden window of the given size in pixels, for tools that keep what they draw in it.</summary>
    /// <inheritdoc cref="NativeWindow(Options)"/>
    public NativeWindow(int width, int height) : this((width, height), SDL_WindowFlags.SDL_WINDOW_HIDDEN, new())
    {
    }

    private NativeWindow((int Width, int Height)? hiddenSize, SDL_WindowFlags flags, Options options)
    {
        SDL_SetAppMetadata("Thornmaw", Application.Version, "thornmaw");
        // A finger isn't to be reported as a mouse too, nor a pen as a finger.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0");
        // The game has an on-screen keyboard of its own.
        SDL_SetHint(SDL_HINT_ENABLE_SCREEN_KEYBOARD, "0");
        // Wayland needs this folder, and complains on the console when it is missing.
        if (OperatingSystem.IsLinux() && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR")))
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11");
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new StartException($"Thornmaw needs a screen, and there is none here ({SDL_GetError()}).");
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        var (width, height) = hiddenSize ?? options.Size ?? (options.PicturePath is null ? SizeForScreen() : Usual);
        Handle = SDL_CreateWindow("Thornmaw", width, height, flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        _context = Handle is null ? null : SDL_GL_CreateContext(Handle);
        if (_context is null)
            throw new StartException($"Thornmaw needs OpenGL 3.3, which this machine's graphics driver doesn't offer ({SDL_GetError()}).");
        SDL_GL_SetSwapInterval(1);
        SDL_SetWindowMinimumSize(Handle, Math.Min(width, Smallest.Width), Math.Min(height, Smallest.Height));
        var icon = SDL_LoadPNG(Content.PathOf(Icon));
        SDL_SetWindowIcon(Handle, icon);
        SDL_DestroySurface(icon);
        OpenGl.Connect();
    }

    /// <summary>In pixels.</summary>
    public Vector2 Size
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(Handle, &width, &height);
            return new(width, height);
        }
    }

    /// <summary>False while the window is minimised; some systems then give it no pixels.</summary>
    public bool IsSeen => !Has(SDL_WindowFlags.SDL_WINDOW_MINIMIZED) && Size is { X: > 0, Y: > 0 };

    /// <summary>A Wayland desktop has ended, as on a logout. SDL may then wait for ever for events, or to show a picture.</summary>
    public bool HasLostDesktop =>
        SDL_GetPointerProperty(SDL_GetWindowProperties(Handle), SDL_PROP_WINDOW_WAYLAND_DISPLAY_POINTER, 0) is not 0 and var display
        && GetWaylandError(display) != 0;

    internal SDL_Window* Handle { get; }

    /// <summary>A notch or the like leaves less room in the window for what must be seen and touched.</summary>
    internal bool HasNotch
    {
        get
        {
            int width, height;
            SDL_Rect safe;
            return SDL_GetWindowSize(Handle, &width, &height) && SDL_GetWindowSafeArea(Handle, &safe) && (safe.w < width || safe.h < height);
        }
    }

    /// <summary>What has been drawn since the last <see cref="Show"/>.</summary>
    public SKBitmap TakePicture()
    {
        var picture = new SKBitmap(new SKImageInfo((int)Size.X, (int)Size.Y, SKColorType.Rgba8888, SKAlphaType.Opaque));
        // OpenGL counts rows from the bottom.
        for (var row = 0; row < picture.Height; row++)
            OpenGl.Gl.ReadPixels(0, picture.Height - 1 - row, (uint)picture.Width, 1, PixelFormat.Rgba, PixelType.UnsignedByte,
                (void*)picture.GetAddress(0, row));
        return picture;
    }

    /// <summary>Puts what has been drawn on the screen.</summary>
    public void Show()
    {
        // The loss may have been noticed only while drawing.
        if (!HasLostDesktop)
            SDL_GL_SwapWindow(Handle);
    }

    public void Dispose()
    {
        SDL_GL_DestroyContext(_context);
        SDL_DestroyWindow(Handle);
        SDL_Quit();
    }

    internal void ToggleFullScreen() => SDL_SetWindowFullscreen(Handle, !Has(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN));

    private bool Has(SDL_WindowFlags flag) => (SDL_GetWindowFlags(Handle) & flag) != 0;

    [LibraryImport("libwayland-client.so.0", EntryPoint = "wl_display_get_error")]
    private static partial int GetWaylandError(nint display);

    // Two thirds of a large screen, and no more than fits on a small one.
    private static (int Width, int Height) SizeForScreen()
    {
        SDL_Rect screen;
        if (!SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &screen))
            return Usual;
        var room = Math.Min(screen.w / (float)Usual.Width, screen.h / (float)Usual.Height);
        var scale = Math.Max(room * 2 / 3, Math.Min(1, room * 0.9f));
        return ((int)MathF.Round(Usual.Width * scale), (int)MathF.Round(Usual.Height * scale));
    }
}
