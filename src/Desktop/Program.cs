using Thornmaw.Client;
using Thornmaw.Desktop;
using Thornmaw.Engine;

// The match explains every decision of every bot to whoever listens, and that costs time.
Log.MinimumLevel = LogLevel.Warning;
try
{
    var options = Options.Parse(args);
    if (options.DataFolder is { } folder)
        Application.PersistentFolder = folder;
    ServerChoice.Choose(options.Server, options.Trust);
    using var window = new GameWindow(options);
    window.Run();
    return 0;
}
catch (ArgumentException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
catch (Exception crash)
{
    Console.Error.WriteLine($"Thornmaw had to stop: {crash}");
    return 1;
}
