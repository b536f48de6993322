using System.Globalization;
using System.Text.Json;
using Thornmaw.Lockstep;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Services;

/// <summary>Everything that the server sells, gives and asks for, read from text files.</summary>
public sealed partial class ServerContent
{
    private readonly Dictionary<string, List<CatalogItem>> _catalogues = [];
    private readonly Dictionary<string, List<StoreItem>> _stores = [];
    private readonly Dictionary<string, RewardTable> _tables = [];
    private readonly Dictionary<string, ServerMission> _missions = [];
    private Dictionary<string, CatalogItem> _goods = [];

    /// <summary>Each key with its value: text as it is, anything else as JSON.</summary>
    public Dictionary<string, string> TitleData { get; private set; } = [];

    public List<TierTable> Tiers { get; private set; } = [new() { Tier = 1, Title = "Hatchling", Promote = int.MaxValue }];
    public List<TitleNewsItem> News { get; private set; } = [];
    public List<Challenge> Challenges { get; private set; } = [];
    public List<PassReward> PassRewards { get; private set; } = [];
    public StartContent Start { get; private set; } = new();
    public MatchRewardRules MatchRewards { get; private set; } = new();

    /// <summary>What matches are played with, before the catalogues are merged over it.</summary>
    internal AssetDatabase MatchAssets { get; private set; } = new([]);

    /// <summary>Reads the game's own content, which stands beside the program or in a folder above it.</summary>
    /// <param name="assets">What matches are played with, where that has been read already.</param>
    public static ServerContent Read(AssetDatabase? assets = null)
    {
        var matchAssets = assets ?? ContentLoader.Load(ReadMatchFiles());
        // A caller's assets may be incomplete, and the check would then report names as missing that are fine.
        var content = Read(AssetFolder("server"), assets is null ? matchAssets : null);
        content.MatchAssets = matchAssets;
        GameCatalogues.AddTo(content, AssetFolder("server"), matchAssets);
        return content;
    }

    /// <summary>The texts of the match content that stands beside the server's own.</summary>
    public static List<ContentFile> ReadMatchFiles() =>
    [
        .. Directory.EnumerateFiles(AssetFolder("match"), "*.json", SearchOption.AllDirectories).Select(path => new ContentFile(path, File.ReadAllText(path))),
    ];

    /// <summary>Reads a folder of JSON files. A fault names file and place.</summary>
    /// <param name="assets">What matches are played with, to check the files against; null skips that check.</param>
    public static ServerContent Read(string folder, AssetDatabase? assets = null)
    {
        var content = new ServerContent();
        content.ReadTitle(folder);
        content.Start = ReadFile<StartContent>(folder, "start.json");
        content.MatchRewards = ReadFile<MatchRewardRules>(folder, "match-rewards.json");
        content.News = ReadFile<List<TitleNewsItem>>(folder, "news.json");
        var season = ReadFile<SeasonFile>(folder, "season.json");
        (content.Challenges, content.PassRewards) = (season.Challenges, season.PassRewards);
        foreach (var (name, table) in ReadFile<Dictionary<string, RewardTable>>(folder, "chests.json"))
            content._tables[name] = table;
        foreach (var (name, store) in ReadFile<Dictionary<string, List<StoreItem>>>(folder, "stores.json"))
            content._stores[name] = store;
        foreach (var mission in ReadFile<List<ServerMission>>(folder, "missions.json"))
            content._missions[mission.Guid] = mission;
        content.AddCatalogue("VirtualGoods", ReadItems(folder, "goods.json"));
        content.Check(folder, assets);
        return content;
    }

    /// <summary>Adds a catalogue that is made from other files: heroes, abilities, camps and killstreaks keep their values in one place.</summary>
    public void AddCatalogue(string name, List<CatalogItem> items)
    {
        foreach (var item in items)
            item.CatalogVersion = name;
        _catalogues[name] = items;
        if (name == "VirtualGoods")
            _goods = items.ToDictionary(item => item.ItemId);
    }

    public List<CatalogItem> Catalogue(string name) => _catalogues.GetValueOrDefault(name) ?? [];

    public List<StoreItem> Store(string id) => _stores.GetValueOrDefault(id) ?? [];

    internal StoreItem? FindOffer(string itemId) => _stores.Values.SelectMany(offers => offers).FirstOrDefault(offer => offer.ItemId == itemId);

    public RewardTable RewardTable(string name) => _tables.GetValueOrDefault(name) ?? new();

    internal CatalogItem? FindGood(string id) => _goods.GetValueOrDefault(id);

    internal ServerMission? FindMission(string guid) => _missions.GetValueOrDefault(guid);

    internal ChestReward? FindTutorialReward(string step) =>
        _missions.Values.Select(mission => mission.StepRewards.GetValueOrDefault(step)).FirstOrDefault(reward => reward is not null);

    /// <summary>The hero that a skin belongs to; null for other goods.</summary>
    internal string? HeroOf(string itemId) =>
        FindGood(itemId) is { ItemClass: "Skin", CustomData: { } data } && JsonElement.Parse(data).TryGetProperty("heroId", out var hero)
            ? hero.GetString()
            : null;

    /// <summary>Whether a list of bots is short enough and gives each a skin; otherwise, clients give up the match.</summary>
    internal bool CanPlay(DataNode? bots, int most) => bots is null
        || bots is { Value: null, Size: <= Limits.BotListBytes } && bots.Children.Count <= most
        && bots.Children.Values.All(bot => bot.Find(["Skin"])?.Value is string skin && HeroOf(skin) is not null);

    internal int Number(string key, int fallback) =>
        TitleData.TryGetValue(key, out var text) && int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : fallback;

    private static string AssetFolder(string name)
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
            if (Directory.Exists(Path.Combine(folder.FullName, "assets", "server")))
                return Path.Combine(folder.FullName, "assets", name);
        throw new DirectoryNotFoundException($"No folder 'assets/server' in or above {AppContext.BaseDirectory}.");
    }

    private void ReadTitle(string folder)
    {
        foreach (var (key, value) in ReadFile<Dictionary<string, JsonElement>>(folder, "title.json"))
            TitleData[key] = value.ValueKind == JsonValueKind.String ? value.GetString()! : JsonSerializer.Serialize(value);
        if (TitleData.TryGetValue("TierTable", out var tiers))
            Tiers = ReadTitleValue<List<TierTable>>(folder, "TierTable", tiers);
    }

    private static T ReadTitleValue<T>(string folder, string key, string text) => (T)Read(Path.Combine(folder, "title.json"), text, typeof(T), key);

    /// <summary>Reads a list of catalogue items, in which no id may stand twice.</summary>
    public static List<CatalogItem> ReadItems(string folder, string file)
    {
        var items = ReadFile<List<CatalogItem>>(folder, file);
        foreach (var item in items.Where(static item => item.CustomData is not null))
            Read(Path.Combine(folder, file), item.CustomData!, typeof(Dictionary<string, JsonElement>), $"{item.ItemId}.CustomData");
        return items.CountBy(item => item.ItemId).FirstOrDefault(id => id.Value > 1) is { Key: { } twice }
            ? throw new FormatException($"{Path.Combine(folder, file)}: the ItemId '{twice}' stands there twice.")
            : items;
    }

    public static T ReadFile<T>(string folder, string file)
    {
        var path = Path.Combine(folder, file);
        return (T)Read(path, File.ReadAllText(path), typeof(T));
    }

    /// <param name="place">Where in the file the text stands; empty for the whole file.</param>
    private static object Read(string path, string text, Type type, string place = "")
    {
        try
        {
            return Json.ReadContent(text, type) ?? throw new JsonException("There is nothing.");
        }
        catch (JsonException mistake)
        {
            throw new FormatException($"{ContentFault.Of(path, mistake, place)}", mistake);
        }
    }

    private sealed class SeasonFile
    {
        public List<Challenge> Challenges { get; set; } = [];
        public List<PassReward> PassRewards { get; set; } = [];
    }
}
