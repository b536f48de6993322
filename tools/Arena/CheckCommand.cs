using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Arena;

/// <summary>Looks for mistakes in all content: matches, scenes, templates, assets, pictures, the server's files, and what they say of each other.</summary>
internal static class CheckCommand
{
    public const string Help = "checks all content and names file and field of each fault";

    public static int Run(string[] args)
    {
        var files = MatchContent.ReadFiles(MatchContent.Folder);
        var faults = ContentCheck.Run(files);
        var (others, otherFaults) = FileCheck.Run();
        foreach (var fault in faults)
            Console.WriteLine(fault);
        foreach (var fault in otherFaults)
            Console.WriteLine(fault);
        if (faults.Count + otherFaults.Count > 0)
            return 1;

        // References are followed only between files that can be read.
        var broken = ReferenceCheck.Run(files) is { Count: > 0 } references ? references : ScreenCheck.Run();
        foreach (var fault in broken)
            Console.WriteLine(fault);
        if (broken.Count > 0)
            return 1;
        if (ExportCommand.Run(["--check"]) is var old and not 0)
            return old;
        Console.WriteLine($"{files.Count + others} files are sound.");
        return 0;
    }
}
