using Thornmaw.Client;
using Thornmaw.Client.DevScenes;
using Thornmaw.Desktop;
using Thornmaw.Engine;

// At a lower level, the match would log every decision of every bot, which costs time.
Log.MinimumLevel = LogLevel.Warning;
// This also reports what other threads throw.
AppDomain.CurrentDomain.UnhandledException += static (_, crash) =>
{
    CrashReport.Tell($"{crash.ExceptionObject}");
    Environment.Exit(CrashReport.ExitCode);
};

if (args.Contains("--help") || args.Contains("-h"))
{
    DeveloperScenes.Define();
    Console.WriteLine(Options.Usage);
    return 0;
}

OwnConsole.Close();
Options options;
try
{
    options = Options.Parse(args);
    if (options.DataFolder is { } folder)
        Application.PersistentFolder = folder;
    ServerChoice.Choose(options.Server, options.Trust);
}
catch (ArgumentException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
{
    Console.Error.WriteLine($"{fault.Message} See that it belongs to you, or choose another folder with --data.");
    return 2;
}

try
{
    RequireContent();
    using var signals = new EndingSignals();
    using var window = new GameWindow(options);
    window.Run();
    return 0;
}
catch (StartException lack)
{
    CrashReport.Tell(lack);
    return CrashReport.ExitCode;
}
catch (Exception crash) when (Report(crash))
{
    return CrashReport.ExitCode;
}

// Runs before the window is closed. That may take so long that the program is ended.
static bool Report(Exception crash)
{
    CrashReport.Tell($"{crash}");
    Environment.ExitCode = CrashReport.ExitCode;
    return true;
}

static void RequireContent()
{
    try
    {
        _ = Content.Folder;
    }
    catch (DirectoryNotFoundException lack)
    {
        throw new StartException($"{lack.Message} Unpack the game once more, with all that belongs to it.");
    }
}
