using Thornmaw.Driver;
using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

public sealed class StoreTests : ChestGame
{
    private static StoreHeroPurchasePreview Preview => Objects.Find<StoreHeroPurchasePreview>()!;

    [Fact]
    public void ABoughtSkinIsPaidForReadsOwnedAndCanBeEquippedAfterARestart()
    {
        Server.Content.Start.Currencies["GE"] = 620;
        OpenStore();
        StoreHeroPurchasePreviewMediator.onTutorialPurchase.AddListener(Trace.Add);
        Click(CardOf("duskraptor-storm"));
        Assert.Equal("Storm Vesper", Preview.heroName.Value);
        Click(Preview.purchaseButton);
        Assert.True(Shows("Do you want to buy “Storm Vesper”?"));
        Answer("Buttons/Buy");
        Until(static () => Shows("Purchase of Storm Vesper was successful."));
        Answer("Success/Close");
        StoreHeroPurchasePreviewMediator.onTutorialPurchase.RemoveListener(Trace.Add);

        Assert.False(MessageManager.IsAnyOpen);
        Assert.Equal(["duskraptor-storm"], Trace);
        Assert.Equal((120, "OWNED", "OWNED"), (Account.BalanceOf("GE"), PriceOf("duskraptor-storm"), Preview.priceCounter.text!.Value));
        Assert.False(Preview.purchaseButton.SceneObject.ActiveSelf);

        Restart();
        Click("Navigation/Loadout");
        Seconds(0.5f);
        Click(Objects.FindAll<LoadoutInventoryItem>().Single(static tile => tile.ItemId == "duskraptor-storm"));
        Click("Navigation/Home");
        Assert.Equal("duskraptor-storm", Account.LoadoutConfig.First(LoadoutConfig.Skin)?.ItemId);
    }

    [Fact]
    public void TooFewGemsNameTheConfirmedShortfallAndChargeNothing()
    {
        OpenStore();
        Account.SetPendingUserCurrency("GE", 30);
        Click(CardOf("starter_bundle"));
        Until(static () => (Popup as PurchaseMessagePrefab)?.CurrencyValue?.Color == Theme.Current.Color("Ember"));
        // The card's price stands on gold.
        Assert.Equal(Theme.Current.Color("Rust"), CardOf("starter_bundle").priceCounter!.text!.Color);
        Answer("Buttons/Buy");
        Until(static () => Shows("You require 80 more Gems to purchase Trailblazer Bundle."));
        Tap(Key.Escape);

        Assert.False(MessageManager.IsAnyOpen);
        Assert.True(Windows.IsActive("Store"));
        Await(Account.RefreshUserInventoryAndCurrency());
        Assert.Equal((100, "180"), (Account.BalanceOf("GE"), PriceOf("starter_bundle")));
        Assert.Contains("Insufficient funds", Assert.Single(Errors));
        Errors.Clear();
    }

    [Fact]
    public void WhatWasSpentOnAnotherMachineCountsAsMissing()
    {
        SignIn();
        Click("Header/Gold");
        Seconds(0.5f);
        var card = CardOf("gold_pouch");
        for (var bought = 0; bought < 2; bought++)
            Await(PromiseCloudScript.PurchaseItem(card.Offer!));
        Assert.Equal(100, Account.BalanceOf("GE"));
        Server.Delay = TimeSpan.FromSeconds(0.2);
        Click(card);
        Answer("Buttons/Buy");
        Until(static () => Popup is NeedFundsMessagePrefab);
        Assert.False(Shows("You require"));
        Until(static () => Shows("You require 20 more Gems"));
        Assert.Equal(20, Account.BalanceOf("GE"));
        Errors.Clear();
    }

    [Fact]
    public void APackCanBeBoughtTwiceButADoublePressBuysOnceAndAKillLosesNothing()
    {
        SignIn();
        Click("Header/Gold");
        Server.Delay = TimeSpan.FromSeconds(1);
        Seconds(0.5f);
        Click(CardOf("gold_pouch"));
        Answer("Buttons/Buy");
        Answer("Buttons/Buy");
        Answer("Success/Close");
        Until(static () => Account.BalanceOf("GO") == 2000);

        Click(CardOf("gold_pouch"));
        Answer("Buttons/Buy");
        Server.Delay = TimeSpan.Zero;
        Restart();
        Assert.Equal((2500, 20, 2), (Account.BalanceOf("GO"), Account.BalanceOf("GE"), Server.CountRequests("PurchaseItem")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APurchaseWhoseAnswerIsLostIsToldWhenTheServerIsBackAndPaidOnce(bool isBoxClosed)
    {
        SignIn();
        Click("Header/Gold");
        Seconds(0.5f);
        Click(CardOf("gold_pouch"));
        Server.IsSilent = true;
        Answer("Buttons/Buy");
        Frames(5);
        Server.Stop();
        Until(static () => Shows("The connection is lost."));
        if (isBoxClosed)
        {
            Assert.Equal("Close", Popup!.CloseButton!.Label);
            Tap(Key.Escape);
            Assert.Null(Popup);
        }

        Server.IsSilent = false;
        Server.Start();
        Until(static () => Shows("was successful."));
        Until(static () => Account.BalanceOf("GO") == 2000);
        Restart();
        Assert.Equal((2000, 60), (Account.BalanceOf("GO"), Account.BalanceOf("GE")));
    }

    [Fact]
    public void AQuestionThatWasAnsweredCanBeClosedButNotTakenBackOrAnsweredAgain()
    {
        SignIn();
        Click("Header/Gold");
        Server.Delay = TimeSpan.FromSeconds(1.5);
        Seconds(0.5f);
        Click(CardOf("gold_pouch"));
        Assert.Equal("Cancel", Popup!.CloseButton!.Label);
        Answer("Buttons/Buy");
        Answer("Buttons/Close");
        Click(CardOf("gold_pouch"));
        Assert.True(Shows("is being bought."));
        Assert.False(((PurchaseMessagePrefab)Popup).PurchaseButton.Interactable);

        Answer("Success/Close");
        Assert.False(MessageManager.IsAnyOpen);
        Until(static () => Account.BalanceOf("GO") == 2000);
        Assert.Equal(1, Server.CountRequests("PurchaseItem"));
    }

    [Fact]
    public void APriceThatRisesBehindTheQuestionIsNotPaid()
    {
        SignIn();
        Click("Header/Gold");
        Seconds(0.5f);
        var card = CardOf("gold_pouch");
        Click(card);
        var asked = card.Offer!;
        Get<ShopService>().Shop.OnGetStore.Invoke(
            [new() { StoreId = asked.StoreId, ItemId = asked.ItemId, Currency = asked.Currency, Price = asked.Price + 1, Type = asked.Type }]);
        Answer("Buttons/Buy");
        Until(static () => Shows("This offer has just changed."));
        Assert.Equal(0, Server.CountRequests("PurchaseItem"));
    }

    [Fact]
    public void ABundleShowsItsContentsRefundsWhatIsOwnedAndIsSoldOnlyOnce()
    {
        Server.Content.Start.Items.Add("emote_wow");
        Server.Content.Start.Currencies["GE"] = 400;
        OpenStore();
        Assert.Equal(["duskraptor-jade", "emote_laugh", "emote_wow", "GO"],
            CardOf("starter_bundle").SceneObject.GetComponentsInChildren<BaseOfferUI>().Skip(1).Select(static card => card.Offer!.ItemId));
        Click(CardOf("starter_bundle"));
        Answer("Buttons/Buy");
        Answer("Success/Close");
        Assert.Equal((220, 1500 + 500 + 250, "OWNED"), (Account.BalanceOf("GE"), Account.BalanceOf("GO"), PriceOf("starter_bundle")));
        Assert.False(CardOf("starter_bundle").button!.Interactable);
    }

    [Theory]
    [InlineData("Featured", "FeaturedPage/States", "starter_bundle")]
    [InlineData("Heroes", "HeroesPage", "scientist")]
    [InlineData("SeasonPass", "SeasonPassPage/States", "battle_pass")]
    public void APageWhoseOffersWereRefusedSaysSoAndFetchesThemWhenAsked(string tab, string notice, string offer)
    {
        Server.Refused.Add("GetStoreItems");
        OpenStore();
        Click($"Tabs/{tab}");
        Until(() => Find($"{notice}/Failed/Retry") is not null);
        Server.Refused.Clear();
        Click($"{notice}/Failed/Retry");
        Until(() => Objects.FindAll<BaseOfferUI>().Exists(card => card.Offer?.ItemId == offer));
        Assert.False(Shows("The server did not answer"));
        Errors.Clear();
    }

    [Fact]
    public void AHeroIsBoughtWithTheGamepadAlone()
    {
        Server.Content.Start.Currencies["GO"] = 1800;
        OpenStore();
        Get<SetElementVisibleSignal>().Dispatch("Store/Heroes", true);
        Seconds(0.5f);
        CardOf("scientist").button!.Select();
        Tap(GamepadButton.South);
        Tap(GamepadButton.South);
        Assert.Equal(Preview.purchaseButton.SceneObject, EventSystem.Current!.SelectedObject);
        foreach (var button in (GamepadButton[])[GamepadButton.South, GamepadButton.Right, GamepadButton.South, GamepadButton.South])
        {
            Tap(button);
            Seconds(0.3f);
        }
        Assert.True(Account.Inventory.Has("scientist"));
        Assert.False(MessageManager.IsAnyOpen);
        Tap(GamepadButton.East);
        Assert.False(Windows.IsActive("Store"));
    }

    [Fact]
    public void ThePreviewOfEveryHeroCanBeReadWhole()
    {
        OpenStore();
        Click("Tabs/Heroes");
        Seconds(0.5f);
        foreach (var card in Objects.FindAll<StoreHeroCardView>())
        {
            card.OnClick();
            Frames(2);
            Assert.Empty(TextFaults.Find());
        }
    }

    [Fact]
    public void ThePreviewBuysNothingButTheSkinThatItNames()
    {
        OpenStore();
        Click(CardOf("pyro-frost"));
        CardOf("pyro-frost").OfferClickedSignal.Dispatch(Get<ShopService>().FindOffer("skins", "tracker"));
        Click(Preview.purchaseButton);
        Assert.False(MessageManager.IsAnyOpen);

        Tap(Key.Escape);
        Assert.NotNull(Find("Store/Extras"));
        Assert.Null(Find("Store/Preview"));
    }

    [Theory]
    [InlineData(2, false)]
    [InlineData(3, true)]
    public void ThePromotionComesOnceAfterTheThirdMatchAndLeadsToTheStore(int played, bool isShown)
    {
        Server.AddTheNews();
        Server.Content.Start.Data["Stats"] = $$$"""{"pyro":{"Played":{{{played}}}}}""";
        SignIn();
        Assert.Equal(isShown, Popup is PromotionMessagePrefab);
        if (!isShown)
            return;
        Answer("Promotion/Action");
        Assert.Null(Popup);
        Assert.NotNull(CardOf("starter_bundle"));
        Assert.Equal(1, Server.CountRequests("PromoAdClicked"));
        Restart();
        Assert.Null(Popup);
    }

    [Theory]
    [InlineData("Row/Level", "store")]
    [InlineData("Row/Profile", "missions")]
    [InlineData("Header/Settings", "store")]
    public void APromotionThatComesOverAPageTakesItsPlaceAndTheWayLeadsHome(string page, string destination)
    {
        SignIn();
        Click(page);
        Get<MessageManager>().ShowMessage(MessageType.Promotion, new PromotionMessageData
        {
            DestinationScreen = destination,
            DestinationSubScreen = "featured",
        });
        Answer("Promotion/Action");
        Seconds(0.3f);
        Assert.Null(Find("Next/Battle"));
        Tap(Key.Escape);
        Seconds(0.3f);
        Assert.True(IsHome);
        Assert.False(Windows.IsActive("Store"));
    }

    [Theory]
    [InlineData("GE", 50, "human", true)]
    [InlineData("GE", 101, "dinosaur", true)]
    [InlineData("GE", 100, "human", false)]
    [InlineData("GO", 50, "human", false)]
    [InlineData("GE", 50, "plant", false)]
    [InlineData("GE", 50, null, false)]
    public void AFilterNeedsAllItsListsAndOneEntryOfEach(string currency, int price, string? tag, bool matches)
    {
        var filter = new OfferFilter
        {
            currencies = ["GE"],
            priceFilters = [new(IntFilter.Operator.GreaterThan, 100), new(IntFilter.Operator.Equals, 50)],
            itemFilters = [new() { tags = ["human", "dinosaur"], isStackable = OfferFilter.CatalogItemFilter.BoolFilters.False }],
        };
        Assert.Equal(matches, filter.Match(new Offer { Currency = currency, Price = price, Item = tag is null ? null : new CatalogItem { Tags = [tag] } }));
    }

    [Fact]
    public void EveryGoodAndRankHasAPictureOfItsOwnAndNothingGivesKeys()
    {
        var pictures = Server.Content.Catalogue("VirtualGoods").Select(static item => item.ItemImageUrl)
            .Concat(Server.Content.Tiers.Select(static tier => tier.RankBadge)).ToList();
        Assert.Distinct(pictures);
        Assert.All(pictures, static path => Assert.NotNull(Resources.Load<Sprite>(path)));
        Assert.All(Directory.GetFiles(Content.PathOf("server")), static file => Assert.DoesNotContain("\"KE\"", File.ReadAllText(file)));
    }

    [Theory]
    [InlineData(new[] { 1, 1, 2 }, new[] { 0.25f, 0.25f, 0.5f })]
    [InlineData(new[] { 0, 0 }, new float[0])]
    public void TheWheelGivesEachPrizeASliceAsWideAsItsChance(int[] weights, float[] slices)
    {
        Server.Content.TitleData["WheelPrizes"] = Json.Write(weights.Select(static weight => new PrizeData { weight = weight }));
        SignIn();
        var wheel = Resources.Load<SceneObject>("dev/PrizeWheel")!.Instantiate(Windows.GetCanvasTransform());
        Frames(2);
        wheel.GetComponent<PrizeWheel>()!.PopulateWheelPrizes(true);
        Frames(1);
        Assert.Equal(slices, wheel.GetComponentsInChildren<WheelPrizeView>().Select(static slice => slice.Slice.FillAmount));
    }

    private static string PriceOf(string itemId) => CardOf(itemId).priceCounter!.text!.Value;

    private static void OpenStore()
    {
        SignIn();
        Click("Navigation/Store");
        Seconds(0.5f);
    }
}
