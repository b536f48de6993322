using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation.Authoring;
using Thornmaw.Simulation.Campaign.Editor;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Arena;

/// <summary>Makes the assets of brains and missions from their graphs.</summary>
internal static class ExportCommand
{
    public const string Help = "[--check]: writes the brains and missions of matches from assets/graphs; with --check it only tells which are out of date";

    public static int Run(string[] args)
    {
        Arguments.Check(args, $"export {Help}", [], "--check");
        var old = 0;
        foreach (var (path, text) in Export())
        {
            if (File.Exists(path) && File.ReadAllText(path) == text)
                continue;
            old++;
            var name = Path.GetRelativePath(Content.Folder, path);
            if (args.Contains("--check"))
            {
                Console.WriteLine($"{name} is older than its graph; run: arena export");
                continue;
            }

            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
            Console.WriteLine($"Wrote {name}");
        }

        return args.Contains("--check") && old > 0 ? 1 : 0;
    }

    /// <summary>The path and text of every asset that a graph makes.</summary>
    /// <exception cref="MatchContentException">A graph makes no sense; the message names file and node.</exception>
    public static List<(string Path, string Text)> Export()
    {
        var faults = new List<ContentFault>();
        var brains = MatchContent.ReadFiles(Content.PathOf("graphs/brains"));
        var made = Make("brains", brains,
            file => BrainReader.Read(file, name => brains.Cast<ContentFile?>().FirstOrDefault(other => other!.Value.Name == name)));
        made.AddRange(Make("missions", MatchContent.ReadFiles(Content.PathOf("graphs/missions")), MissionReader.Read));
        return faults.Count == 0 ? made : throw new MatchContentException(faults);

        List<(string, string)> Make(string folder, List<ContentFile> files, Func<ContentFile, AssetObject> read)
        {
            var results = new List<(string, string)>();
            foreach (var file in files)
            {
                try
                {
                    results.Add((Path.Combine(MatchContent.Folder, folder, file.Name + ".json"), ContentWriter.Write(read(file))));
                }
                catch (FormatException mistake)
                {
                    faults.Add(new ContentFault(file.Path, "", mistake.Message));
                }
            }

            return results;
        }
    }
}
