using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Arena;

/// <summary>Looks for mistakes in all content: matches, scenes, assets, pictures, server files, and their references.</summary>
internal static class CheckCommand
{
    public const string Help = "checks all content and names file and field of each fault";

    public static int Run(string[] args)
    {
        Arguments.Check(args, $"check: {Help}", []);
        // The log would repeat some of the faults that are printed here.
        Log.MinimumLevel = LogLevel.Exception + 1;
        var files = MatchContent.ReadFiles(MatchContent.Folder);
        var (others, otherFaults) = FileCheck.Run();
        if (AreAny([.. ContentCheck.Run(files).Select(static fault => fault.ToString()), .. otherFaults]))
            return 1;

        // References are followed only between files that can be read.
        var (broken, remarks) = ReferenceCheck.Run(files);
        if (AreAny(broken) || AreAny(ScreenCheck.Run()))
            return 1;
        if (ExportCommand.Run(["--check"]) is var old and not 0)
            return old;
        foreach (var remark in remarks)
            Console.WriteLine(remark);
        Console.WriteLine($"{files.Count + others} files are sound.");
        return 0;
    }

    private static bool AreAny(IReadOnlyList<string> faults)
    {
        foreach (var fault in faults)
            Console.WriteLine(fault);
        return faults.Count > 0;
    }
}
