using System.Runtime.InteropServices;

namespace Thornmaw.Desktop;

/// <summary>The console that Windows opens beside a game that was started by its icon.</summary>
internal static unsafe partial class OwnConsole
{
    /// <summary>Does nothing on other systems, and to a console that the game was started from.</summary>
    public static void Close()
    {
        uint process;
        if (!OperatingSystem.IsWindows() || GetConsoleProcessList(&process, 1) != 1)
            return;
        // What is written to a console that has gone would throw.
        Console.SetOut(TextWriter.Null);
        Console.SetError(TextWriter.Null);
        FreeConsole();
    }

    [LibraryImport("kernel32")]
    private static partial uint GetConsoleProcessList(uint* processes, uint room);

    [LibraryImport("kernel32")]
    private static partial int FreeConsole();
}
