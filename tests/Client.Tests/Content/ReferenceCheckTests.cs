using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Backend;

/// <summary>What "arena check" says of the shipped content, and of a copy with one mistake in it.</summary>
public sealed class ReferenceCheckTests : OnlineGame
{
    private readonly string _shipped = Content.Folder;

    public override void Dispose()
    {
        Content.Folder = _shipped;
        MatchContent.Load();
        base.Dispose();
    }

    [Fact]
    public void TheShippedContentIsSound()
    {
        Assert.Equal("", string.Join('\n', FileCheck.Run().Faults));
        Assert.Equal("", Check());
    }

    [Fact]
    public void ACopiedHeroIsRefusedUntilItHasALookAPortraitAndAnItem()
    {
        UseACopy();
        File.Copy(Content.PathOf("match/heroes/pyro/pyro.json"), Content.PathOf("match/heroes/copycat.json"));
        Replace("match/heroes/copycat.json", "\"PrefabName\": \"pyro\"", "\"PrefabName\": \"copycat\"");

        var faults = Check();
        Assert.Contains("match/heroes/copycat.json: kind: It needs a look: looks/copycat.xml", faults);
        Assert.Contains("match/heroes/copycat.json: levelStats[0].PrefabName: It would be invisible", faults);
        Assert.Contains("run 'arena portraits copycat'", faults);
        Assert.Contains("server/goods.json has no item 'copycat'", faults);
    }

    [Fact]
    public void EveryBrokenReferenceIsNamedWithFileAndField()
    {
        UseACopy();
        File.Delete(Content.PathOf("views/pyro-ring.xml"));
        File.Delete(Content.PathOf("looks/tracker-roll.xml"));
        File.Copy(Content.PathOf("looks/pyro-ring.xml"), Content.PathOf("looks/nothing.xml"));
        Replace("looks/pyro.xml", "Index=\"3\"", "Index=\"0\"");
        Replace("server/goods.json", "\"portraits/pyro-frost\"", "\"portraits/pyro-frots\"");
        Replace("server/goods.json", "\\\"heroId\\\": \\\"tracker\\\"", "\\\"heroId\\\": \\\"traker\\\"");
        Replace("server/goods.json", "\\\"Rarity\\\"", "\\\"Rarety\\\"");
        Replace("server/abilities.json", "\"pyro-flame\"", "\"pyro-flames\"");
        Replace("server/title.json", "icons/ranks/forager", "icons/ranks/forger");
        Replace("server/title.json", "TelemBatchTimer", "TelemBatchTimr");
        Replace("server/missions.json", "rank-apex", "rank-ape");
        Replace("server/missions.json", "first-steps-camp", "first-steps-champ");
        Replace("server/missions.json", "\"Value\": 20}", "\"Value\": 25}");

        var faults = Check();
        Assert.All(
            [
                "pyro-ring.json: PrefabName: It would be invisible", "tracker-roll.json: kind: It needs a look", "looks/nothing.xml: It describes nothing",
                "looks/pyro.xml: Index:", "goods.json: pyro-frost.ItemImageUrl:", "goods.json: tracker-neon.CustomData.heroId:",
                "goods.json: pyro.CustomData.Rarety:", "title.json: TelemBatchTimr:",
                "pyro.json: BasicAbility:", "abilities.json: pyro-flames.ItemId:", "title.json: TierTable[1].RankBadge:", "missions.json: rank-ape.Guid:",
                "first-steps.StepRewards.first-steps-camp: The mission promises 300 GO", "first-steps.StepRewards.first-steps-champ:",
                "first-steps.StepRewards.first-steps-generator: The mission promises 20 GE",
            ],
            (string expected) => Assert.Contains(expected, faults));
    }

    private static string Check()
    {
        MatchContent.Load();
        return string.Join('\n', ReferenceCheck.Run(MatchContent.ReadFiles(MatchContent.Folder)));
    }

    private static void Replace(string file, string text, string changed) =>
        File.WriteAllText(Content.PathOf(file), File.ReadAllText(Content.PathOf(file)).Replace(text, changed));

    private void UseACopy()
    {
        Content.Folder = Path.Combine(Folder, "assets");
        foreach (var file in Directory.EnumerateFiles(_shipped, "*", SearchOption.AllDirectories))
        {
            var copy = Content.PathOf(Path.GetRelativePath(_shipped, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }
}
