using Thornmaw.Client;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Arena;

/// <summary>Looks for mistakes in all content of matches.</summary>
internal static class CheckCommand
{
    public const string Help = "checks the content of matches and names file and field of each fault";

    public static int Run(string[] args)
    {
        var files = MatchContent.ReadFiles(MatchContent.Folder);
        var faults = ContentCheck.Run(files);
        foreach (var fault in faults)
            Console.WriteLine(fault);
        if (faults.Count > 0)
            return 1;
        if (ExportCommand.Run(["--check"]) is var old and not 0)
            return old;
        Console.WriteLine($"{files.Count} files are sound.");
        return 0;
    }
}
