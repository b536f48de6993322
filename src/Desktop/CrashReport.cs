using System.Runtime.InteropServices;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Says why the game had to stop: on the console, and in a file for those who started it without one.</summary>
internal static class CrashReport
{
    public const int ExitCode = 1;

    public static void Tell(string reason)
    {
        Console.Error.WriteLine($"Thornmaw had to stop. {reason}");
        try
        {
            var path = Path.Combine(Application.PersistentFolder, "crash.txt");
            File.WriteAllText(path, $"{DateTime.UtcNow:u}\nThornmaw {Application.Version} on {RuntimeInformation.OSDescription}\n{reason}\n");
            Console.Error.WriteLine($"This is also written in {path}.");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // The console has it.
        }
    }
}
