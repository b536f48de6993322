using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Thornmaw.Simulation.Content;
using Xunit;

namespace Thornmaw.Client.Tests.Backend;

public sealed unsafe class GameDataTests : OnlineGame
{
    private static GameDataManager GameData => Get<GameDataManager>();

    [Fact]
    public void TheShippedCataloguesChangeNothingAndDescribeEverything()
    {
        MatchContent.Load();
        var before = AssetDatabase.Current;
        SignIn();
        foreach (var asset in Looks.Wrappers<IJsonOverwritable>())
            asset.JsonOverwrite(asset.ToJSON());
        GameData.BakeSkins();
        Assert.Same(before, AssetDatabase.Current);

        Assert.Equal(Enum.GetNames<SkinClassFilter>()[..6], GameData.Heros.Take(6).Select(hero => hero.Guid));
        Assert.Equal(GameData.Skins.Count, GameData.Heros.Sum(hero => hero.Skins.Length));
        Assert.All(GameData.Skins, skin =>
        {
            Assert.Contains(skin.Hero!.Guid, skin.CatalogItem.Tags);
            Assert.Equal(LoadoutConfig.Emote, Get<Shop>().FindItem(skin.SkinData.AITauntOnKill)?.ItemClass);
            Assert.NotSame(skin.SkinSprite_256, skin.storeCard);
            Assert.All([skin.BasicAbility, skin.SpecialAbility(0), skin.SpecialAbility(1)], ability => Assert.NotEmpty(ability!.CatalogItem.Description));
            Assert.InRange(skin.BasicAbility!.CalculateDPS(int.MaxValue), 1, Get<SkinUtils>().MaxAttack);
            Assert.InRange(skin.Settings.GetStatsForLevel(int.MaxValue).MaxHealth.AsFloat, 1, Get<SkinUtils>().MaxHealth);
        });
        string[] equippable = [LoadoutConfig.Skin, LoadoutConfig.Emote, LoadoutConfig.Killstreak, LoadoutConfig.LoadingScreen];
        Assert.DoesNotContain(equippable.SelectMany(Get<Shop>().GetItemsByCategory), item => item.LoadPicture() == null);
        Assert.All(GameData.AchievementMissions, mission => Assert.NotEmpty(mission.missionData.Rewards));
    }

    [Fact]
    public void AChangedHealthReachesTheNextMatchButNotTheRunningOne()
    {
        Item("Characters", "pyro").CustomData = """{"levelStats":[{"MaxHealth":777}]}""";
        SignIn();
        Assert.Equal(777, Play("pyro-frost"));

        Item("Characters", "pyro").CustomData = """{"levelStats":[{"MaxHealth":333}]}""";
        var during = AssetDatabase.Current;
        Await(Get<BackendManager>().FetchOutdatedData());
        Assert.Same(during, AssetDatabase.Current);
        Assert.Equal(777, (int)ViewHelper.GetLocalLockstepCharacter()->CharacterData!.GetStatsForLevel(0).MaxHealth);

        Await(LobbyScene.Return());
        Assert.Equal(333, Play("pyro-frost"));
    }

    /// <summary>The host's own game has the changed file. On a guest's machine, bots that walked elsewhere would play another match.</summary>
    [Fact]
    public void BotsFindTheirWayAroundANexusThatTheServerHasEnlarged()
    {
        Item("Characters", "nexus").CustomData = """{"defaultStats":{"ShapeConfig":{"CircleRadius":7}}}""";
        SignIn();
        var layout = AssetDatabase.Current.Find<MapObjectivePointsData>("broken-canopy-layout")!;
        Assert.DoesNotContain(layout.PathfindingData.Instance!.Nodes, node => FPVector2.Distance(node.Position, layout.BlueNexusLocation.Position) < 7);
    }

    [Fact]
    public void BrokenItemsLeaveTheOthersBoundAndTheServerMergesAlike()
    {
        MatchContent.Load();
        var shipped = AssetDatabase.Current;
        Item("Abilities", "carnotaurus-bite").CustomData = "{ broken";
        Item("Abilities", "pyro-flame").CustomData = """{"Skillshot":true,"levelBasedStatsData":[{"ShapeConfig":{"ColliderType":"Blob"}}]}""";
        Item("Abilities", "tracker-rifle").CustomData = """{"levelBasedStatsData":[{"Damage":0,"Cooldown":0.1}]}""";
        Item("Characters", "tracker").CustomData = """{"mass":99,"FrameColorEnum":"Green"}""";
        Item("Characters", "tracker-neon").CustomData = """{"heroId":"tracker","skinOverrideJson":"{\\\"HasNearSense\\\":false,\\\"mass\\\":5}"}""";
        SignIn();
        Assert.Equal(3, Errors.RemoveAll(error => error.Contains("keeps its former values")));

        var bound = AssetDatabase.Current;
        Assert.Same(shipped.Find<AbilityData>("pyro-flame"), bound.Find<AbilityData>("pyro-flame"));
        Assert.Equal(FP.Zero, bound.Find<AbilityData>("tracker-rifle")!.GetStatsForLevel(0).Damage);
        Assert.Equal([99, 99, 5], ((string[])["tracker", "tracker-arctic", "tracker-neon"]).Select(skin => (int)bound.Find<HeroData>(skin)!.Mass));

        var replayed = GameCatalogues.Merge(Server.Content, shipped);
        Errors.Clear();
        foreach (var (ours, theirs) in bound.All.Zip(replayed.All).Where(pair => pair.First != pair.Second))
            Assert.Equal(ContentWriter.Write(ours), ContentWriter.Write(theirs));
    }

    [Theory]
    [InlineData("pyro-flame", """[{"Damage":30,"Cooldown":2,"OnHitEffects":[{"Type":"DOT","Value":12,"Duration":3}]}]""", 19)]
    [InlineData("pyro-flame", """[{"Damage":30,"Cooldown":2,"OnHitEffects":[{"Type":"DOT","Value":12,"Duration":3,"IsFriendly":true}]}]""", 15)]
    [InlineData("pyro-ring", """[{"Damage":30,"Cooldown":2,"OnHitEffects":[],"ShapeConfig":{"CircleRadius":12.1825}}]""", 30)]
    [InlineData("pyro-ring", """[{"Cooldown":0}]""", 0)]
    public void DamagePerSecondCountsWhatLingersAndTheArea(string id, string levels, float expected)
    {
        var ability = (AbilityDataAsset)Looks.Wrapper(id)!;
        ability.JsonOverwrite($$"""{"levelBasedStatsData":{{levels}}}""");
        Assert.Equal(expected, ability.CalculateDPS(0), tolerance: 0.01);
    }

    [Fact]
    public void ASkinSpeaksWithItsHerosVoiceUnlessItHasItsOwn()
    {
        var (hero, skin) = ((SkinDataAsset)Looks.Wrapper("pyro")!, (SkinDataAsset)Looks.Wrapper("pyro-frost")!);
        var (growl, roar) = (Resources.Load<AudioClip>("sounds/growl"), Resources.Load<AudioClip>("sounds/roar"));
        string[] lines = ["shared", "own", "silenced", "missing", "unknown"];
        foreach (var line in lines[..4])
            hero.voicePack[line] = new() { pack = [growl] };
        (skin.voicePack["own"], skin.voicePack["silenced"], skin.voicePack["missing"]) = (new() { pack = [roar] }, new(), new() { pack = [null] });
        Assert.Equal([growl, roar, null, growl, null], lines.Select(line => skin.TryGetVoice(line, out var clip) ? clip : null));
    }

    public override void Dispose()
    {
        base.Dispose();
        MatchContent.Load();
    }

    /// <summary>Opens a match and returns the health with which the hero begins.</summary>
    private static int Play(string skin)
    {
        MatchContent.Prepare();
        DirectMatch.Open(BotMatch.Create(7, "broken-canopy", AssetDatabase.Current.Find<HeroData>(skin)), showsLand: false);
        Until(() => ViewHelper.localPlayerView.IsAlive());
        return (int)ViewHelper.GetLocalLockstepCharacter()->CharacterStatus.Health;
    }

    private CatalogItem Item(string catalogue, string id) => Server.Content.Catalogue(catalogue).Single(item => item.ItemId == id);
}
