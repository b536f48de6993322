using System.Diagnostics;
using System.Reflection;

namespace Thornmaw.Engine;

/// <summary>The program as a whole: its folders and version, what it asks of the window, and how it ends.</summary>
public static class Application
{
    private static string? _persistentFolder;

    /// <summary>Where the system wants programs to keep a user's files. A new account may not have it yet.</summary>
    internal static string UserFolder =>
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify) is { Length: > 0 } folder
            ? folder : AppContext.BaseDirectory;

    /// <summary>Where the player's own files live. Tests, and a second player on one machine, choose another.</summary>
    public static string PersistentFolder
    {
        get
        {
            _persistentFolder ??= Path.Combine(UserFolder, "Thornmaw");
            Directory.CreateDirectory(_persistentFolder);
            return _persistentFolder;
        }
        set
        {
            _persistentFolder = Path.GetFullPath(value);
            Preferences.Forget();
        }
    }

    public static string Version { get; } = typeof(Application).Assembly.GetName().Version!.ToString(3);

    /// <summary>True in builds for the people who make the game.</summary>
    public static bool IsDevelopmentBuild { get; } =
        typeof(Application).Assembly.GetCustomAttribute<AssemblyConfigurationAttribute>()?.Configuration == "Debug";

    /// <summary>Frames a second that the window aims at; 0 follows the screen.</summary>
    public static int TargetFrameRate { get; set; }

    /// <summary>Keeps the screen from switching itself off.</summary>
    public static bool KeepScreenOn { get; set; }

    public static bool HasFocus { get; private set; } = true;

    /// <summary>The window closes after this frame.</summary>
    public static bool IsQuitting { get; private set; }

    /// <summary>Why the program can't go on. The window stops the game and shows this reason.</summary>
    public static string? Failure { get; private set; }

    /// <summary>The last moment to store something.</summary>
    public static event Action? Quitting;

    /// <summary>What opens a link that has been found harmless. Tests put a listener here.</summary>
    public static Action<Uri> LinkOpener { get; set; } = OpenInBrowser;

    public static void Quit()
    {
        if (IsQuitting)
            return;
        IsQuitting = true;
        foreach (var listener in Delegate.EnumerateInvocationList(Quitting))
            Log.Guard(listener);
        Preferences.Save();
    }

    /// <summary>Ends the program with a reason for the player. The first one counts: others follow from it.</summary>
    public static void Fail(string reason)
    {
        Failure ??= reason;
        Quit();
    }

    /// <summary>
    /// Opens a web page or starts a mail; false for any other address. Links come from servers: one to a program or a file
    /// must not do anything.
    /// </summary>
    public static bool OpenUrl(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https" or "mailto"))
        {
            Log.Warning($"'{address}' was not opened: it is neither a web page nor a mail address.");
            return false;
        }
        try
        {
            LinkOpener(uri);
            return true;
        }
        catch (Exception exception)
        {
            Log.Warning($"No program could open '{address}': {exception.Message}");
            return false;
        }
    }

    /// <summary>The window gained or lost the focus: tells every active behaviour.</summary>
    public static void SetFocus(bool focused)
    {
        if (HasFocus == focused)
            return;
        HasFocus = focused;
        foreach (var behaviour in Objects.FindAll<Behaviour>(includeInactive: true))
            if (behaviour.IsActiveAndEnabled)
                behaviour.RunFocus(focused);
    }

    internal static void Reset()
    {
        (TargetFrameRate, KeepScreenOn, HasFocus, IsQuitting, Failure, Quitting) = (0, false, true, false, null, null);
        LinkOpener = OpenInBrowser;
        Battery.Reset();
    }

    // Each system's own opener gets the address as one argument; no shell reads it.
    private static void OpenInBrowser(Uri uri)
    {
        var start = OperatingSystem.IsWindows() ? new ProcessStartInfo(uri.AbsoluteUri) { UseShellExecute = true }
            : new ProcessStartInfo(OperatingSystem.IsMacOS() ? "open" : "xdg-open", [uri.AbsoluteUri]);
        Process.Start(start)?.Dispose();
    }
}
