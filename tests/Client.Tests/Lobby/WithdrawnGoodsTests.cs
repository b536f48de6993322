using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

/// <summary>A host takes goods away that somebody owns, wears and would buy.</summary>
public sealed class WithdrawnGoodsTests : OnlineGame
{
    private static string[] Equipped => [.. Account.LoadoutConfig.ConfigItems.Select(static item => item.ItemId!)];

    [Fact]
    public void WhoeverWearsAWithdrawnSkinPlaysInAnotherAndGetsItBackWithTheItem()
    {
        Server.Content.Start.Items.AddRange(["dilophosaurus-orchid", "emote_wow"]);
        SignIn();
        string[] chosen = ["dilophosaurus-orchid", "emote_wow", "emote_nice", "hunter-drone", "loading_jungle"];
        Account.LoadoutConfig.ConfigItems = [.. chosen.Select(static id => new LoadoutConfigItem { ItemId = id, Type = Get<Shop>().FindItem(id)!.ItemClass })];
        Await(Account.SaveLoadout());
        Seconds(0.5f);
        var all = Server.Content.Catalogue(Shop.MainCatalog);

        // The default skin is gone too.
        Withdraw("dilophosaurus-orchid", "carnotaurus", "emote_wow", "hunter-drone", "loading_jungle");
        Restart();
        Assert.Equal(["emote_nice", "pyro", "emote_hello", "care-package"], Equipped);
        Assert.NotEqual("", Objects.Find<MainLobbyView>()!.PromoHeroName!.Value);
        Assert.DoesNotContain(Get<GameDataManager>().Skins, static skin => skin.Guid == "dilophosaurus-orchid");

        Get<GamePlayConfig>().LoadsLand = false;
        Click("Next/Battle");
        Until(static () => ViewHelper.localPlayerView.IsAlive(), 120);
        var player = ViewHelper.GetLocalRuntimePlayer()!;
        Assert.Equal(("pyro", "care-package"), (player.CharacterData.Guid, player.KillstreakData.Guid));

        Server.Content.AddCatalogue(Shop.MainCatalog, all);
        Restart();
        Assert.True(Account.Inventory.Has("dilophosaurus-orchid"));
        Errors.RemoveAll(static error => error.Contains("listed in defaults is not listed in player's inventory!"));
    }

    [Fact]
    public void WhoeverHasNoSkinLeftGetsThoseOfANewPlayer()
    {
        SignIn();
        Withdraw("carnotaurus", "pyro", "duskraptor");
        Server.Content.Start.Items.RemoveAll(static item => item is "carnotaurus" or "pyro" or "duskraptor");
        Server.Content.Start.Items.Add("tracker");
        Restart();
        Assert.Contains("tracker", Equipped);
        Errors.RemoveAll(static error => error.Contains("listed in defaults is not listed in player's inventory!"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AShelfThatIsEmptyOrClosedSaysSoAndSellsNothing(bool isClosed)
    {
        if (isClosed)
            Server.Content.TitleData["AvailableStores"] = """["skins"]""";
        else
            foreach (var store in (string[])["season", "episodes", "currency", "emotes", "killstreaks", "specials"])
                Server.Content.Store(store).Clear();
        SignIn();
        Click("Navigation/Store");
        foreach (var (tab, page) in (ReadOnlySpan<(string, string)>)[("SeasonPass", "SeasonPassPage/States"), ("GoldGems", "GoldGemsPage/Packs")])
        {
            Click($"Tabs/{tab}");
            Seconds(0.5f);
            var states = Find(page)!.GetComponent<ListStates>()!;
            Assert.Equal((true, false), (states.Empty!.ActiveSelf, states.Waiting!.ActiveSelf));
        }
        Assert.Equal(0, Server.CountRequests("PurchaseItem"));
        Assert.Null(Get<ShopService>().FindOffer("season", "battle_pass"));
    }

    private void Withdraw(params string[] items)
    {
        var content = Server.Content;
        content.AddCatalogue(Shop.MainCatalog, content.Catalogue(Shop.MainCatalog).FindAll(item => !items.Contains(item.ItemId)));
        content.AddCatalogue("Characters", content.Catalogue("Characters").ConvertAll(item =>
            items.Contains(item.ItemId) ? new CatalogItem { ItemId = item.ItemId, DisplayName = item.ItemId, CustomData = item.CustomData } : item));
    }
}
