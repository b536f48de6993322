using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Lobby;

public sealed class LoadoutTests : OnlineGame
{
    private static LoadoutScreen Page => Objects.Find<LoadoutScreen>()!;

    private static string[] Equipped => [.. Account.LoadoutConfig.ConfigItems.Select(item => item.ItemId!)];

    private static string[] Cards => [.. Objects.Find<SkinCards>()!.HeroRoot.SceneObject.GetComponentsInChildren<HeroItemView>().Select(card => card.HeroID)];

    [Fact]
    public void ChoicesSurviveARestartAndGoIntoTheNextMatch()
    {
        Server.Content.Start.Items.Add("emote_wow");
        Open();
        Click(Tile("pyro"));
        Assert.Equal("Ember", TextOf("SkinPage/Preview/Name"));
        Assert.Equal(["pyro"], Objects.FindAll<LoadoutInventoryItem>().Where(tile => tile.EquippedMark!.ActiveSelf).Select(tile => tile.ItemId));
        Click("EmoteTab");
        Click(Page.allEquipSlots[1]);
        Click(Tile("emote_wow"));
        // An emote that sits in the other slot stays there.
        Click(Tile("emote_hello"));
        Click("KillstreakTab");
        Click(Tile("care-package"));
        Close();

        Restart();
        Assert.Equal(["pyro", "emote_hello", "emote_wow", "care-package", "loading_jungle"], Equipped);

        Get<GamePlayConfig>().LoadsLand = false;
        Click("Next/Battle");
        Until(() => ViewHelper.localPlayerView.IsAlive(), 120);
        var player = ViewHelper.GetLocalRuntimePlayer()!;
        Assert.Equal(("pyro", "care-package"), (player.CharacterData.Guid, player.KillstreakData.Guid));
    }

    [Fact]
    public void AChoiceIsKeptWhenTheGameIsClosedAtOnce()
    {
        Open();
        Click(Tile("pyro"));
        Restart();
        Assert.Contains("pyro", Equipped);
    }

    [Fact]
    public void ALockedKillstreakNamesItsTierAndIsOnlyPreviewed()
    {
        Open("KillstreakTab");
        Assert.Equal("", Tile("care-package").GetComponent<KillstreakUILoader>()!.killstreakTier!.Value);
        var locks = Page.inventoryContainer.SceneObject.GetComponentsInChildren<KillstreakUILoader>().Select(static tile => tile.killstreakTier!.Value);
        Assert.Equal(["UNLOCK AT Forager Tier", "UNLOCK AT Forager Tier"], locks.Where(static words => words != "").Take(2));
        Click(Tile("mortar"));
        Assert.Equal("UNLOCK AT Stalker Tier", TextOf("KillstreakPage/Preview/Tier"));
        Assert.Equal(("mortar", "Preview"), (Page.allEquipSlots[0].ItemId, Page.allEquipSlots[0].Status!.Value));
        Assert.Contains("hunter-drone", Equipped);

        Click(Tile("care-package"));
        Assert.Equal(["care-package"], Page.EquippedItems.Select(item => item.ItemId));
    }

    [Fact]
    public void WithoutTheCatalogueNothingIsLostAndTheTilesComeWithIt()
    {
        SignIn();
        var before = Equipped;
        Get<Shop>().Items.Clear();
        PromiseCloudScript.OnGetCatalog.Invoke(Shop.MainCatalog, new CatalogResult());
        Show("EmoteTab");
        Assert.True(Page.States!.Waiting!.ActiveSelf);
        Close();
        Assert.Equal(before, Equipped);

        Show();
        Get<Shop>().GetItems(Shop.MainCatalog);
        Until(() => Page.allEquipSlots[1].ItemId == "emote_nice");
        Assert.False(Page.States.Waiting.ActiveSelf);
    }

    [Fact]
    public void AChoiceMadeAfterTheAccountWasReadAgainIsKept()
    {
        Open();
        Await(Account.RefreshUserData(null));
        Click(Tile("duskraptor"));
        Close();
        Assert.Equal("duskraptor", Equipped[0]);
    }

    [Fact]
    public void APurchaseAppearsOnTheOpenPage()
    {
        Open("EmoteTab");
        Get<ShopService>().MakePurchase("emotes", "emote_growl");
        Until(() => Objects.FindAll<LoadoutInventoryItem>().Count == 3);
        Click(Tile("emote_growl"));
        Assert.Equal(["emote_growl", "emote_nice"], Page.EquippedItems.Select(item => item.ItemId));
    }

    [Fact]
    public void AGamepadAloneChoosesAHeroAndLeaves()
    {
        SignIn();
        Find("Navigation/Loadout")!.GetComponent<Selectable>()!.Select();
        Tap(GamepadButton.South);
        Seconds(0.5f);
        foreach (var button in (GamepadButton[])[GamepadButton.Down, GamepadButton.Right, GamepadButton.South])
            Tap(button);
        var chosen = EventSystem.Current!.SelectedObject!.GetComponent<LoadoutInventoryItem>()!.ItemId;
        Assert.NotEqual("carnotaurus", chosen);
        Tap(GamepadButton.East);
        Until(() => Find("SkinPage") == null);
        Await(Account.RefreshUserData(null));
        Assert.Equal(chosen, Equipped[0]);
        Assert.Equal(Get<Shop>().FindItem(chosen)!.DisplayName, Objects.Find<MainLobbyView>()!.PromoHeroName!.Value);
    }

    [Fact]
    public void TheCollectionIsOrderedFilteredAndPriced()
    {
        Open("CollectionTab");
        Assert.Equal(["carnotaurus", "carnotaurus-tundra", "carnotaurus-magma", "dilophosaurus"], Cards[..4]);
        var cards = Objects.FindAll<HeroItemView>();
        Assert.False(cards.Single(card => card.HeroID == "carnotaurus").Locked!.ActiveSelf);
        Assert.Equal("300 Gems", cards.Single(card => card.HeroID == "carnotaurus-magma").YellowFrameText!.Value);

        Click("Sorting/Order");
        Click("Sorting/Owned");
        Assert.Equal(["carnotaurus", "pyro", "duskraptor"], Cards);
        Click("Sorting/Class");
        var classes = Find("Classes/Body")!.SceneObject.GetComponentsInChildren<Button>();
        Assert.Equal(["ALL", "BRAKK", "SIZZLE", "VESPER", "EMBER", "VOLT", "JUNO"], classes.Select(button => button.Label));
        Click(classes[5]);
        Assert.Empty(Cards);
        Click("Sorting/Owned");
        Assert.Equal(["scientist-deepsea", "scientist-harvest", "scientist"], Cards);
    }

    [Fact]
    public void AnAbilityShowsItsFigureWithTheAttackUpgrade()
    {
        (string Skin, string Row, string Ability, string Level, string Figure, string Label)[] cases =
        [
            ("pyro", "Basic", "pyro-flame", """{"Damage":40}""", "44.0", "Damage"),
            ("scientist", "First", "scientist-dome", """{"OnHitEffects":[{"Value":2}]}""", "2.0", "Heal"),
            ("duskraptor", "Second", "duskraptor-frenzy", """{"Damage":10,"AdditionalAttacks":[{"AbilityData":"pyro-flame"}]}""", "55.0", "Damage"),
            ("tracker", "Second", "tracker-roll", """{"Damage":0}""", "–", "Damage"),
        ];
        Server.Content.Start.Data["Mods"] = """{"Attack":10}""";
        Open();
        foreach (var (skin, row, id, level, figure, label) in cases)
        {
            var ability = (AbilityDataAsset)Looks.Wrapper(id)!;
            ability.JsonOverwrite($$"""{"levelBasedStatsData":[{{level}}]}""");
            Find("SkinPage/Preview")!.GetComponent<SkinUILoader>()!.LoadToUI(skin);
            Click("Abilities/" + row);
            Assert.Equal((figure, label), (TextOf(row + "/Damage/Value"), TextOf(row + "/Info/Kind")));
            Assert.Equal(ability.CatalogItem.Description, TextOf(row + "/Info/Words"));
        }
    }

    [Fact]
    public void ALongBodyThatIsTurnedToItsSideStaysInThePicture()
    {
        Open();
        var picture = Objects.FindAll<LiveFigure>().Single(static figure => figure.IsActiveAndEnabled);
        var (body, size) = (picture.Figure!.Surface.Mesh!, picture.RectTransform.Rect.Size);
        Assert.True(Room() < body.Highest.Z - body.Lowest.Z);

        Devices.MoveMouse(picture.RectTransform.ScreenRect.Center);
        Devices.PressMouse();
        Frames(2);
        Devices.MoveMouse(picture.RectTransform.ScreenRect.Center + new Vector2(174, 0));
        Frames(2);

        Assert.InRange(Room(), body.Highest.Z - body.Lowest.Z, 100);

        // The width that the camera sees where the figure stands.
        float Room()
        {
            var camera = picture.Picture!.Camera!;
            var distance = -camera.Transform.LocalPosition.Z / camera.Transform.Forward.Z;
            return 2 * distance * MathF.Tan(float.DegreesToRadians(camera.FieldOfView / 2)) * size.X / size.Y;
        }
    }

    public override void Dispose()
    {
        base.Dispose();
        MatchContent.Load();
    }

    private static LoadoutInventoryItem Tile(string itemId) => Objects.FindAll<LoadoutInventoryItem>().Single(tile => tile.ItemId == itemId);

    private static string TextOf(string path) => Find(path)!.GetComponent<Text>()!.Value;

    private static void Open(string? tab = null)
    {
        SignIn();
        Show(tab);
    }

    private static void Show(string? tab = null)
    {
        Click("Navigation/Loadout");
        Seconds(0.5f);
        if (tab != null)
            Click(tab);
        Seconds(0.5f);
    }

    private static void Close()
    {
        Tap(Key.Escape);
        Seconds(0.3f);
    }
}
