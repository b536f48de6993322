using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Opens the system's window, in a size that suits the screen.</summary>
internal static unsafe class NativeWindow
{
    private const string Icon = "art/icon.png";

    private static readonly (int Width, int Height) Usual = (1280, 720);
    private static readonly (int Width, int Height) Smallest = (1024, 600);

    /// <summary>How raylib's log begins when there is no screen, no OpenGL, too old a one, or no pixel format that suits.</summary>
    private static readonly string[] FatalComplaints = ["GLFW: Failed to initialize", "GLFW: Error: 65542", "GLFW: Error: 65543", "GLFW: Error: 65545"];

    private static bool _isOpen;

    public static void Open(Options options)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetTraceLogCallback(&OnLog);
        // A minimised game must go on: the other players wait for its input.
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint | ConfigFlags.AlwaysRunWindow);
        var (width, height) = options.Size ?? Usual;
        Raylib.InitWindow(width, height, "Thornmaw");
        _isOpen = true;
        Raylib.SetExitKey(KeyboardKey.Null);
        Raylib.SetWindowMinSize(Math.Min(width, Smallest.Width), Math.Min(height, Smallest.Height));
        if (options is { Size: null, PicturePath: null })
            FitToScreen();
        // There, only program bundles have icons.
        if (!OperatingSystem.IsMacOS())
            SetIcon();
    }

    // Two thirds of a large screen, and no more than fits on a small one.
    private static void FitToScreen()
    {
        var monitor = Raylib.GetCurrentMonitor();
        var (screenWidth, screenHeight) = (Raylib.GetMonitorWidth(monitor), Raylib.GetMonitorHeight(monitor));
        var room = Math.Min(screenWidth / (float)Usual.Width, screenHeight / (float)Usual.Height);
        var scale = Math.Max(room * 2 / 3, Math.Min(1, room * 0.9f));
        var width = Math.Max((int)MathF.Round(Usual.Width * scale), Smallest.Width);
        var height = Math.Max((int)MathF.Round(Usual.Height * scale), Smallest.Height);
        if (room <= 0 || (width, height) == Usual)
            return;
        var corner = Raylib.GetMonitorPosition(monitor);
        Raylib.SetWindowSize(width, height);
        Raylib.SetWindowPosition((int)corner.X + Math.Max(screenWidth - width, 0) / 2, (int)corner.Y + Math.Max(screenHeight - height, 0) / 2);
    }

    // On Windows, raylib itself opens no file below a folder such as "Jürgen".
    private static void SetIcon()
    {
        var icon = Raylib.LoadImageFromMemory(".png", File.ReadAllBytes(Content.PathOf(Icon)));
        Raylib.SetWindowIcon(icon);
        Raylib.UnloadImage(icon);
    }

    // Without a window raylib would go on and crash, and no exception can leave a callback: so the program ends in here.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnLog(int level, sbyte* format, sbyte* arguments)
    {
        var text = Logging.GetLogMessage((nint)format, (nint)arguments);
        if (!_isOpen && FatalComplaints.Any(complaint => text.StartsWith(complaint, StringComparison.Ordinal)))
        {
            CrashReport.Tell($"No window could be opened: is there a screen, and a driver for OpenGL 3.3?\n{text}");
            Environment.Exit(CrashReport.ExitCode);
        }
        Log.Warning(text);
    }
}
