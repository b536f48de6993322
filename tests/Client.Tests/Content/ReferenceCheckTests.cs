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
        Assert.Equal("", string.Join('\n', ScreenCheck.Run()));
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
        Assert.Contains("the store 'skins' doesn't sell it", faults);
    }

    [Fact]
    public void EveryBrokenReferenceIsNamedWithFileAndField()
    {
        UseACopy();
        File.Delete(Content.PathOf("views/pyro-ring.xml"));
        File.Delete(Content.PathOf("looks/tracker-roll.xml"));
        File.Delete(Content.PathOf("scenes/broken-canopy.xml"));
        Replace("looks/broken-canopy-layout.xml", "first-match-hints", "first-match-hint");
        Replace("looks/mortar.xml", "MortarKillStreakAsset", "KillstreakDataAsset");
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
                "broken-canopy.json: kind: There is no scenes/broken-canopy.xml", "pathHelperScene: There is no scenes/first-match-hint.xml",
                "mortar.json: kind: It needs a look: looks/mortar.xml, with a <MortarKillStreakAsset>",
                "looks/pyro.xml: Index:", "goods.json: pyro-frost.ItemImageUrl:", "goods.json: tracker-neon.CustomData.heroId:",
                "goods.json: pyro.CustomData.Rarety:", "title.json: TelemBatchTimr:",
                "pyro.json: BasicAbility:", "abilities.json: pyro-flames.ItemId:", "title.json: TierTable[1].RankBadge:", "missions.json: rank-ape.Guid:",
                "first-steps.StepRewards.first-steps-camp: The mission promises 300 GO", "first-steps.StepRewards.first-steps-champ:",
                "first-steps.StepRewards.first-steps-generator: The mission promises 20 GE",
            ],
            (string expected) => Assert.Contains(expected, faults));
    }

    [Fact]
    public void WhatHasNoPlaceOnAScreenIsNamed()
    {
        UseACopy();
        Replace("animation/beast.animator", "OnFootStepRight", "OnFootStpRight");
        Replace("server/season.json", "\"Type\": \"standard\", \"Week\": 6", "\"Type\": \"standard\", \"Week\": 7");
        Replace("server/season.json", "\"Challenges\": [",
            "\"Challenges\": [{\"Key\": \"playerKilled:pyro\", \"KeyMax\": 1, \"RewardAmount\": 1, \"Season\": 1, \"Type\": \"battle\", \"Week\": 2},");
        Replace("server/stores.json", "\"season\": [", "\"season\": [{\"ItemId\": \"emote_wow\", \"VirtualCurrencyPrices\": {\"GO\": 1}},");
        Replace("server/stores.json", "\"specials\": [", "\"specials\": [{\"ItemId\": \"emote_wow\", \"VirtualCurrencyPrices\": {\"GO\": 1}},");
        Replace("server/news.json", "art/jungle", "art/jungel");
        Replace("server/news.json", "12/31/2099", "31.12.2099");
        Replace("server/news.json", "\\\"featured\\\"", "\\\"fetured\\\"");
        Replace("server/title.json", "\"en-US\"", "\"en\"");
        Replace("boot/Core.xml", "emote_nice", "emote_wow");
        Replace("scenes/broken-canopy.xml", "Map=\"broken-canopy\"", "Map=\"broken-canpoy\"");
        Replace("match/missions/first-steps.json", "\"Snare\"", "\"Snair\"");
        Replace("match/missions/first-steps.json", "{Upgrade1}", "{Upgrad1}");
        Replace("match/missions/first-steps.json", "icon=rifle", "icon=rifel");
        Replace("match/missions/first-steps.json", ";Push the left stick;", ";");
        Assert.Equal("", Check());

        File.WriteAllText(Content.PathOf("bodies/bent.body"), "color coat #3a7d44");
        File.WriteAllText(Content.PathOf("bodies/bent-red.body"), "use bent");
        File.WriteAllText(Content.PathOf("bodies/loop.body"), "use loop");
        File.WriteAllText(Content.PathOf("animation/loop.animator"), "use loop");
        File.WriteAllText(Content.PathOf("bodies/crate-blue.body"), "use crate\ncolour woood #3a447d");
        File.WriteAllText(Content.PathOf("music/long.song"), "instrument bass\nsaw\npattern A 2\nbass C2 | D2 E2\nplay A");
        Replace("controls.txt", "Key.E ", "Key.Q ");
        var broken = FileCheck.Run().Faults;
        Assert.Contains(broken, static fault => fault.Contains("beast.animator line") && fault.Contains("'OnFootStpRight'"));
        Assert.Contains("bodies/crate-blue.body: the body that it uses has no colour 'woood' to repaint.", broken);
        Assert.Contains("bodies/loop.body: loop.body line 1: 'loop' would use itself.", broken);
        Assert.Contains("animation/loop.animator: An animator can't use itself.", broken);
        Assert.Contains("music/long.song, line 4: The track has 3 steps, but its pattern only 2.", broken);
        Assert.Contains("controls.txt: Ability1 and Ability2 share Key.Q.", broken);
        Assert.StartsWith("bodies/bent.body: ", Assert.Single(broken, static fault => fault.Contains("'color'")));
        var faults = string.Join('\n', ScreenCheck.Run());
        Assert.All(
            [
                "season.json: Challenges[", "none for week 7.", "Week 2 has 4 tasks", "stores.json: season[1]:", "stores.json: specials[0]:",
                "There is no picture 'art/jungel'.", "news.json: [0].Body.ExpireDateIsolated:", "there is no 'store fetured'",
                "Core.xml: DefaultLoadoutItems: 'emote_wow'", "has no animation 'Snair'", "title.json: LoadingTips:",
                "has no control 'Upgrad1'", "There is no picture 'icons/rifel'.", "stand three wordings",
                "scenes/broken-canopy.xml: Arena.Map: There is no 'broken-canpoy'.",
            ],
            (string expected) => Assert.Contains(expected, faults));
    }

    private static string Check()
    {
        MatchContent.Load();
        var (faults, remarks) = ReferenceCheck.Run(MatchContent.ReadFiles(MatchContent.Folder));
        return string.Join('\n', faults.Concat(remarks));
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
