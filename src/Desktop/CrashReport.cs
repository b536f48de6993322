using System.Runtime.InteropServices;
using SDL;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Says why the game had to stop: on the console, and in a file for those who started it without one.</summary>
internal static class CrashReport
{
    public const int ExitCode = 1;

    // On a virtual screen nobody would close the message box, and the game would never end.
    private static bool WasStartedByIcon => OperatingSystem.IsWindows() || Console.IsErrorRedirected
        && (OperatingSystem.IsMacOS() || !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("XDG_CURRENT_DESKTOP")));

    public static void Tell(string reason)
    {
        var path = Write(reason);
        Log.Print(Console.Error, $"Thornmaw had to stop. {reason}");
        if (path is not null)
            Log.Print(Console.Error, $"This is also written in {path}.");
    }

    /// <summary>Reports what the machine lacks. A player who sees no console gets a message box.</summary>
    public static unsafe void Tell(StartException lack)
    {
        Write(lack.Message);
        Log.Print(Console.Error, lack.Message);
        if (WasStartedByIcon && !lack.WasShown)
            SDL3.SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, "Thornmaw", lack.Message, null);
    }

    private static string? Write(string reason)
    {
        try
        {
            var path = Path.Combine(Application.PersistentFolder, "crash.txt");
            File.WriteAllText(path, $"{DateTime.UtcNow:u}\nThornmaw {Application.Version} on {RuntimeInformation.OSDescription}\n{reason}\n");
            return path;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // The console still tells the reason.
            return null;
        }
    }
}
