using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Backend;

public sealed class ShopTests : OnlineGame
{
    private static ShopService Service => Get<ShopService>();

    [Fact]
    public void APurchaseChargesGrantsAndCallsBack()
    {
        SignIn();
        Assert.All(Get<TitleData>().AvailableStores!, store => Assert.NotEmpty(Service.GetStoreItems(store)!));
        var (gold, offer) = (Account.BalanceOf("GO"), Service.FindOffer("emotes", "emote_wow")!);
        Offer? bought = null;
        Service.MakePurchase("emotes", "emote_wow", done => bought = done);
        Until(() => Account.Inventory.Has("emote_wow"));
        Assert.Equal((offer, gold - offer.Price, "Wow!"), (bought, Account.BalanceOf("GO"), offer.Item!.DisplayName));
    }

    [Theory]
    [InlineData("skins", "tracker-neon", "OnShopPurchaseError: ", 1)]
    [InlineData("skins", "nobody", "nobody item not found in store skins.", 0)]
    [InlineData("nowhere", "pyro", "nowhere store not found, be sure you've pulled the store.", 0)]
    public void ARefusedPurchaseChargesNothing(string store, string item, string error, int requests)
    {
        SignIn();
        var gems = Account.BalanceOf("GE");
        var codes = new List<int>();
        Service.Shop.OnPurchaseFailure.AddListener((failure, _) => codes.Add(failure.Code));
        Service.MakePurchase(store, item, _ => Assert.Fail("Nothing was bought."));
        Await(Account.RefreshUserInventoryAndCurrency());
        Assert.Equal((gems, requests), (Account.BalanceOf("GE"), Server.CountRequests("PurchaseItem")));
        Assert.Equal(Enumerable.Repeat(ServiceError.InsufficientFunds, requests), codes);
        Assert.Contains(error, Assert.Single(Errors));
        Errors.Clear();
    }

    [Fact]
    public void WithdrawnOffersLeaveTheShelfAndAnEmptyAnswerEmptiesNone()
    {
        SignIn();
        var kept = Service.FindOffer("emotes", "emote_wow")!;
        Service.Shop.OnGetStore.Invoke([kept]);
        Service.Shop.OnGetStore.Invoke([]);
        Assert.Equal([kept], Service.GetStoreItems("emotes")!.Values);
        Assert.NotEmpty(Service.GetStoreItems("skins")!);
    }

    [Fact]
    public void SpendingReportsTheAmountOrTheScriptsError()
    {
        SignIn();
        var outcomes = new List<int>();
        Service.Shop.OnSpendGold.AddListener(outcomes.Add);
        Service.Shop.OnSpendGemsError.AddListener(error => outcomes.Add(error.Code));
        Service.Shop.SpendGold(40);
        Service.Shop.SpendGems(1_000_000);
        Until(() => outcomes.Count == 2);
        Assert.Equal([40, ServiceError.ScriptFailed], outcomes);
    }
}
