using System.Text.Json;
using System.Xml.Linq;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Client;

/// <summary>Sees that whatever the server's files and the missions offer has its place on a screen.</summary>
public sealed class ScreenCheck
{
    private const string Season = "server/season.json";
    private const string News = "server/news.json";

    private readonly List<ContentFault> _faults = [];
    private readonly ServerContent _server = ServerContent.Read(ServerFolder);
    private readonly Dictionary<string, CatalogItem> _goods;

    private ScreenCheck() => _goods = _server.Catalogue(Shop.MainCatalog).ToDictionary(static item => item.ItemId);

    private static string ServerFolder => Content.PathOf("server");

    /// <summary>Expects that <see cref="ReferenceCheck"/> has found nothing.</summary>
    /// <returns>Each fault with its file and field.</returns>
    public static IReadOnlyList<string> Run()
    {
        var check = new ScreenCheck();
        check.CheckRarities();
        check.CheckStores();
        check.CheckSeason();
        check.CheckNews();
        check.CheckDefaults();
        check.CheckLessons();
        check.CheckTips();
        check.CheckLands();
        return [.. check._faults.Select(static fault => fault.ToString())];
    }

    private void CheckRarities()
    {
        foreach (var item in _goods.Values.Where(static item => item.ItemClass == LoadoutConfig.Skin))
            if (!Enum.IsDefined((SkinRarity)AssetSerializers.Skins.MergeLoad(new Skin(), item.CustomData).Rarity))
                Fault("server/goods.json", $"{item.ItemId}.CustomData.Rarity", $"Rarities go from 0 to {Enum.GetValues<SkinRarity>().Length - 1}.");
    }

    private void CheckStores()
    {
        var vendors = Resources.Load<SceneObject>("Windows/Store")!.GetComponentsInChildren<BaseStoreVendor>(includeInactive: true);
        foreach (var (store, entries) in ServerContent.ReadFile<Dictionary<string, List<StoreItem>>>(ServerFolder, "stores.json"))
        {
            if (store == StoreMediator.EpisodeStore)
                continue;
            var offers = entries.ConvertAll(entry => new Offer
            {
                StoreId = store,
                ItemId = entry.ItemId,
                Currency = entry.VirtualCurrencyPrices.Keys.Single(),
                Price = (int)entry.VirtualCurrencyPrices.Values.Single(),
                Type = OfferType.VC,
                Item = _goods[entry.ItemId],
            });
            var shown = vendors.Where(vendor => vendor.storeID == store).SelectMany(vendor => vendor.Pick(offers)).ToHashSet();
            foreach (var (index, offer) in offers.Index().Where(offer => !shown.Contains(offer.Item)))
                Fault("server/stores.json", $"{store}[{index}]", $"The store has no place for '{offer.ItemId}', of the class '{offer.Item!.ItemClass}', here.");
        }
    }

    private void CheckSeason()
    {
        var page = PartOf<ChallengesView>("Windows/Challenges");
        foreach (var (index, challenge) in _server.Challenges.Index().Where(challenge => challenge.Item.Week > page.WeeklyTiers.Count))
            Fault(Season, $"Challenges[{index}].Week", $"The season's page has tabs for {page.WeeklyTiers.Count} weeks, and none for week {challenge.Week}.");
        foreach (var tasks in _server.Challenges.GroupBy(static challenge => (challenge.Season, challenge.Week, challenge.Type)))
        {
            var rows = tasks.Key.Type == SeasonTracks.Free ? page.TopTierChallengeItems.Count : page.BottomTierChallengeItems.Count;
            if (tasks.Count() > rows)
                Fault(Season, "Challenges",
                    $"Week {tasks.Key.Week} has {tasks.Count()} tasks of the type '{tasks.Key.Type}', and its page has room for {rows}.");
        }
    }

    private void CheckNews()
    {
        foreach (var (index, news) in _server.News.Index())
        {
            var field = $"[{index}].Body";
            try
            {
                if (Json.ReadContent(news.Body, typeof(PromotionTitleMessageData)) is PromotionTitleMessageData promotion)
                    CheckPromotion(field, promotion);
            }
            catch (JsonException fault)
            {
                _faults.Add(ContentFault.Of(News, fault, field));
            }
        }
    }

    private void CheckPromotion(string field, PromotionTitleMessageData promotion)
    {
        if (Promotions.ExpiryOf(promotion) is null)
            Fault(News, $"{field}.ExpireDateIsolated", "Without the first day on which it is over, as month/day/year, nobody sees it.");
        if (promotion.ShowCondition != "" && !_goods.ContainsKey(promotion.ShowCondition))
            Fault(News, $"{field}.ShowCondition", $"'{promotion.ShowCondition}' is no item of server/goods.json.");
        if (!PromotionMessagePrefab.LeadsSomewhere(promotion.DestinationScreen, promotion.DestinationSubScreen))
            Fault(News, $"{field}.DestinationScreen",
                $"Its button leads nowhere: there is no '{promotion.DestinationScreen} {promotion.DestinationSubScreen}'.");
        string[] pictures =
        [
            promotion.PromoImageKey, promotion.BackgroundImageKey, promotion.BurstPromoKey, promotion.Ability1, promotion.Ability2, promotion.Ability3,
        ];
        foreach (var picture in pictures.Where(static picture => picture != ""))
            if (Resources.Load<Sprite>(picture) is null)
                Fault(News, field, $"There is no picture '{picture}'.");
    }

    /// <summary>What fills empty slots of the loadout has to be owned.</summary>
    private void CheckDefaults()
    {
        var account = PartOf<GameDataContextPlugin>("boot/Core").accountData;
        foreach (var item in account.DefaultLoadoutItems.Where(item => !_server.Start.Items.Contains(item.ItemId!)))
            Fault("boot/Core.xml", nameof(PlayerAccountData.DefaultLoadoutItems),
                $"'{item.ItemId}' is none of the items that new players get from server/start.json.");
    }

    private void CheckLessons()
    {
        var animations = PartOf<CampaignUIManager>("hud/tutorial/Mission").AnimationTutorial.ConvertAll(static animation => animation.Name);
        foreach (var mission in AssetDatabase.Current.All.OfType<CampaignData>())
        {
            var graph = $"graphs/missions/{mission.Name}.json";
            foreach (var (step, name) in mission.AnimationNames.Index().Where(animation => animation.Item != "" && !animations.Contains(animation.Item)))
                Fault(graph, $"steps[{step}]",
                    $"It would wait for ever: hud/tutorial/Mission.xml has no animation '{name}'; there are {string.Join(", ", animations)}.");
            foreach (var (step, text) in mission.UIDescriptions.Index())
                foreach (var fault in DeviceText.FaultsOf(text))
                    Fault(graph, $"steps[{step}]", fault);
        }
    }

    private void CheckTips()
    {
        var tips = _server.TitleData.TryGetValue(nameof(TitleData.LoadingTips), out var text)
            ? (Dictionary<string, List<string>>?)Json.ReadContent(text, typeof(Dictionary<string, List<string>>))
            : null;
        if (tips is not null && tips.GetValueOrDefault(LoadingTipsBehaviour.DefaultLanguage) is not { Count: > 0 })
            Fault("server/title.json", nameof(TitleData.LoadingTips),
                $"Players read those below '{LoadingTipsBehaviour.DefaultLanguage}', and there are none.");
    }

    private static T PartOf<T>(string template) where T : class =>
        Resources.Load<SceneObject>(template)!.GetComponentsInChildren<T>(includeInactive: true)[0];

    /// <summary>An arena that finds no map stays empty, and its match is played in the void.</summary>
    private void CheckLands()
    {
        foreach (var file in Directory.EnumerateFiles(Content.PathOf("scenes"), "*.xml").Order())
            foreach (var attribute in XElement.Load(file).Descendants(nameof(Arena)).Attributes())
                if (attribute.Name.LocalName is nameof(Arena.Map) or nameof(Arena.Layout) && AssetDatabase.Current.FindOrNull(attribute.Value) is null)
                    Fault($"scenes/{Path.GetFileName(file)}", $"Arena.{attribute.Name}", $"There is no '{attribute.Value}'.");
    }

    private void Fault(string file, string field, string problem) => _faults.Add(new(file, field, problem));
}
