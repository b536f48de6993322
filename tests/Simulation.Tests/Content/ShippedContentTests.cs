using Thornmaw.Simulation.Authoring;
using Thornmaw.Simulation.Campaign.Editor;
using Thornmaw.Simulation.Content;
using Xunit;

namespace Thornmaw.Simulation.Tests.Content;

/// <summary>The content that the game comes with.</summary>
public sealed class ShippedContentTests
{
    [Fact]
    public void ItCanBePlayed() => Assert.Empty(ContentCheck.Run(Read("match")));

    /// <summary>When a graph has changed, `arena export` has to write its asset again.</summary>
    [Fact]
    public void BrainsAndMissionsAreAsTheirGraphsSay()
    {
        var made = Read("match").ToDictionary(file => file.Name, file => file.Text);
        var brains = Read("graphs/brains");
        foreach (var graph in brains)
            Assert.Equal(ContentWriter.Write(BrainReader.Read(graph, name => brains.Find(other => other.Name == name))), made[graph.Name]);
        foreach (var graph in Read("graphs/missions"))
            Assert.Equal(ContentWriter.Write(MissionReader.Read(graph)), made[graph.Name]);
    }

    internal static List<ContentFile> Read(string folder)
    {
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(root!.FullName, "assets")))
            root = root.Parent;
        var place = Path.Combine(root.FullName, "assets", folder);
        // Version control knows no empty folders.
        if (!Directory.Exists(place))
            return [];
        return [.. Directory.EnumerateFiles(place, "*.json", SearchOption.AllDirectories)
            .Select(path => new ContentFile(path, File.ReadAllText(path)))];
    }
}
