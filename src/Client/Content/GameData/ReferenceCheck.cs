using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Client;

/// <summary>Follows the references between the match's content, its looks and the server's files, which no single file's check can see.</summary>
public sealed class ReferenceCheck
{
    private const string Goods = "server/goods.json";
    private const string AbilityTexts = "server/abilities.json";
    private const string Missions = "server/missions.json";

    private readonly List<ContentFault> _faults = [];
    private readonly List<ContentFault> _remarks = [];
    private readonly Dictionary<string, string> _paths;
    private readonly ServerContent _server;
    private readonly Dictionary<string, CatalogItem> _goods;
    private readonly Dictionary<string, CatalogItem> _abilityTexts;
    private readonly Dictionary<int, string> _heroByIndex = [];

    private ReferenceCheck(IEnumerable<ContentFile> matchFiles)
    {
        _paths = matchFiles.ToDictionary(file => file.Name, file => file.Path.Replace('\\', '/'));
        _server = ServerContent.Read(ServerFolder, AssetDatabase.Current);
        _goods = _server.Catalogue("VirtualGoods").ToDictionary(item => item.ItemId);
        _abilityTexts = ServerContent.ReadItems(ServerFolder, "abilities.json").ToDictionary(item => item.ItemId);
    }

    private static string ServerFolder => Content.PathOf("server");

    /// <summary>Expects that every file is sound by itself, and that the match's content is in use.</summary>
    /// <returns>Each fault with its file and field, and remarks on what may be intended.</returns>
    public static (IReadOnlyList<string> Faults, IReadOnlyList<string> Remarks) Run(IEnumerable<ContentFile> matchFiles)
    {
        ReferenceCheck check;
        try
        {
            check = new(matchFiles);
        }
        catch (Exception fault) when (fault is FormatException or IOException)
        {
            return (fault.Message.Replace(Content.Folder + Path.DirectorySeparatorChar, "").Split('\n'), []);
        }
        foreach (var asset in AssetDatabase.Current.All.Where(static asset => asset is not EntityPrefab))
            check.CheckAsset(asset);
        check.CheckLooks();
        check.CheckGoods();
        check.CheckTitle();
        check.CheckMissions();
        return ([.. check._faults.Distinct().Select(static fault => fault.ToString())], [.. check._remarks.Select(static remark => remark.ToString())]);
    }

    private void CheckAsset(AssetObject asset)
    {
        if (asset is HeroData hero)
            CheckSkin(hero);
        else if (asset is AbilityData and not KillstreakAbilityData)
            NeedLook<AbilityDataAsset>(asset);
        else if (asset is FatalityData)
            NeedLook<FatalityDataAsset>(asset);
        else if (asset is KillstreakData)
            CheckKillstreak(asset);
        else if (asset is Map)
            NeedScene(_paths[asset.Name], "kind", asset.Name);
        else if (Looks.Of<MapObjectivePointsDataAsset>(asset) is { pathHelperScene: not "" } look)
            NeedScene(LookFile(asset), nameof(look.pathHelperScene), look.pathHelperScene);

        // A skin only repeats its hero's views. Mortar and cannon stand outside the arena: only their shots are seen.
        if (asset is SkinData or MortarKillStreak or SatCannonKillStreak)
            return;
        foreach (var (field, name) in EntityPrefab.NamedBy(asset).DistinctBy(static view => view.Name))
            if (Looks.ViewOf(EntityPrefab.Find(name)!) is null)
                Fault(asset, field, $"It would be invisible: there is no {(asset is HeroData ? "looks" : "views")}/{name}.xml.");
    }

    /// <summary>The class of its look decides whether a press asks for a place, for a hero or for nothing.</summary>
    private void CheckKillstreak(AssetObject killstreak)
    {
        var wanted = $"{killstreak.GetType().Name}Asset";
        if (Looks.Of<KillstreakDataAsset>(killstreak) is not { } look || look.GetType().Name != wanted)
            Fault(killstreak, "kind", $"It needs a look: {LookFile(killstreak)}, with a <{wanted}>.");
        else if (look.buttonSprite is null)
            Fault(LookFile(killstreak), nameof(look.buttonSprite), "The killstreak's button needs a picture.");
    }

    private void CheckSkin(HeroData skin)
    {
        var look = NeedLook<SkinDataAsset>(skin);
        if (look is not null && Resources.Load<SceneObject>(look.Rig) is null)
            Fault(LookFile(skin), nameof(look.Rig), "A hero needs a rig, such as rigs/pyro.");
        if (look is { Body: not "" } && !File.Exists(Content.PathOf($"bodies/{look.Body}.body")))
            Fault(LookFile(skin), nameof(look.Body), $"There is no bodies/{look.Body}.body.");
        if (look is { voiceFolder: not "" } && !Directory.Exists(Content.PathOf(look.voiceFolder)))
            Fault(LookFile(skin), nameof(look.voiceFolder), $"There is no folder {look.voiceFolder}.");
        if (Resources.Load<Sprite>($"portraits/full/{skin.Name}") is null)
            Fault(skin, "kind", $"There is no portraits/full/{skin.Name}.png: run 'arena portraits {skin.Name}'.");
        if (_goods.GetValueOrDefault(skin.Name) is { ItemClass: "Skin" } item)
            CheckSkinRecord(skin, item);
        else
            _remarks.Add(new(_paths[skin.Name], "kind", $"Nobody can wear it, since {Goods} has no item '{skin.Name}' of the ItemClass Skin."));
        if (skin is SkinData)
            return;
        if (!_server.Start.Items.Contains(skin.Name) && !_server.Store("skins").Exists(offer => offer.ItemId == skin.Name))
            _remarks.Add(new(_paths[skin.Name], "kind", "New accounts don't have this hero, and the store 'skins' doesn't sell it."));
        if (look is not null && !_heroByIndex.TryAdd(look.Index, skin.Name))
            Fault(LookFile(skin), nameof(look.Index), $"'{_heroByIndex[look.Index]}' has the place {look.Index} in the list of heroes too.");
        CheckHeroAbility(skin, nameof(skin.BasicAbility), skin.BasicAbility.Guid);
        foreach (var (slot, ability) in skin.SpecialAbilities.Index())
            CheckHeroAbility(skin, $"{nameof(skin.SpecialAbilities)}[{slot}]", ability.Guid);
    }

    private void CheckSkinRecord(HeroData skin, CatalogItem item)
    {
        var field = $"{item.ItemId}.CustomData";
        try
        {
            var record = AssetSerializers.Skins.MergeLoad(new Skin(), item.CustomData);
            var known = AssetSerializers.Parse(AssetSerializers.Skins.ToJSON(record));
            foreach (var (key, _) in AssetSerializers.Parse(item.CustomData).Where(pair => !known.ContainsKey(pair.Key)))
                Fault(Goods, $"{field}.{key}", $"A skin has no such field; it has {string.Join(", ", known.Select(static pair => pair.Key))}.");
            var hero = AssetDatabase.Current.FindOrNull(record.heroId) as HeroData;
            if (hero is null or SkinData || (skin is not SkinData && hero != skin))
                Fault(Goods, $"{field}.heroId", $"'{record.heroId}' is not the hero of '{skin.Name}'.");
            else if (!item.Tags.Contains(hero.Name))
                Fault(Goods, $"{item.ItemId}.Tags", $"Lists find a hero's skins by the tag '{hero.Name}'.");
            if (record.AITauntOnKill != "" && _goods.GetValueOrDefault(record.AITauntOnKill) is not { ItemClass: "Emote" })
                Fault(Goods, $"{field}.AITauntOnKill", $"'{record.AITauntOnKill}' is no emote.");
            AssetSerializers.Bake(skin, hero, record);
        }
        catch (Exception fault) when (AssetSerializers.IsBadText(fault))
        {
            Fault(Goods, field, fault.Message);
        }
    }

    private void CheckHeroAbility(HeroData hero, string field, string? name)
    {
        if (AssetDatabase.Current.FindOrNull(name) is not { } ability)
            return;
        if (!_abilityTexts.ContainsKey(ability.Name))
            Fault(hero, field, $"'{name}' has no name and description in {AbilityTexts}.");
        if (Looks.Of<AbilityDataAsset>(ability) is { UIIcon: null })
            Fault(LookFile(ability), nameof(AbilityDataAsset.UIIcon), "A hero's ability needs a picture for its button.");
    }

    private void CheckLooks()
    {
        foreach (var name in Directory.EnumerateFiles(Content.PathOf("looks"), "*.xml").Select(Path.GetFileNameWithoutExtension).Order())
            if (!_paths.ContainsKey(name!) && Resources.Load<CampaignDataAsset>("looks/" + name) is not { IsSlideshowMission: true })
                Fault($"looks/{name}.xml", "", $"It describes nothing: no file below match is called {name}.json.");
        foreach (var name in _abilityTexts.Keys.Where(static name => AssetDatabase.Current.FindOrNull(name) is not AbilityData))
            Fault(AbilityTexts, $"{name}.ItemId", "There is no such ability.");
    }

    private void CheckGoods()
    {
        foreach (var item in _goods.Values)
            NeedPicture(Goods, $"{item.ItemId}.ItemImageUrl", item.ItemImageUrl);
    }

    private void CheckTitle()
    {
        _faults.AddRange(TitleData.FaultsOf("server/title.json", _server.TitleData));
        _faults.AddRange(PlayerAccountData.FaultsOf("server/start.json", "Data.", _server.Start.Data));
        foreach (var (index, tier) in _server.Tiers.Index())
            NeedPicture("server/title.json", $"TierTable[{index}].RankBadge", tier.RankBadge);
    }

    private void CheckMissions()
    {
        var missions = ServerContent.ReadFile<List<ServerMission>>(ServerFolder, "missions.json");
        missions.ForEach(CheckStepRewards);
        var paid = missions.ConvertAll(static mission => mission.Guid);
        var gameData = Resources.Load<GameDataManager>("boot/GameData")!;
        var offered = gameData.AchievementMissions.Select(static rank => rank.guid).Concat(gameData.Missions.Select(static mission => mission.Guid)).ToList();
        foreach (var guid in offered.Except(paid))
            Fault("boot/GameData.xml", guid, $"{Missions} doesn't say what this mission pays.");
        foreach (var guid in paid.Except(offered))
            Fault(Missions, $"{guid}.Guid", "boot/GameData.xml offers no such mission.");
    }

    private void CheckStepRewards(ServerMission mission)
    {
        var promised = ((AssetDatabase.Current.FindOrNull(mission.Guid) as CampaignData)?.RewardItems ?? []).OfType<RewardItem>()
            .Select(static item => (item.Guid, Reward: $"{item.Amount} {item.ItemId}")).ToList();
        var paid = mission.StepRewards.Select(static step => (step.Key, Reward: $"{step.Value.Value} {step.Value.Id}")).ToList();
        foreach (var (step, reward) in promised.Except(paid))
            Fault(Missions, $"{mission.Guid}.StepRewards.{step}", $"The mission promises {reward} here.");
        foreach (var (step, _) in paid.ExceptBy(promised.Select(static item => item.Guid), static item => item.Key))
            Fault(Missions, $"{mission.Guid}.StepRewards.{step}", "The mission has no such reward.");
    }

    private T? NeedLook<T>(AssetObject asset) where T : DataAsset
    {
        var look = Looks.Of<T>(asset);
        if (look is null)
            Fault(asset, "kind", $"It needs a look: {LookFile(asset)}, with a <{typeof(T).Name}>.");
        return look;
    }

    private void NeedPicture(string file, string field, string name)
    {
        if (name == "" || Resources.Load<Sprite>(name) is null)
            Fault(file, field, $"There is no picture '{name}'.");
    }

    private void NeedScene(string file, string field, string name)
    {
        if (!Scenes.Names.Contains(name))
            Fault(file, field, $"There is no scenes/{name}.xml.");
    }

    private static string LookFile(AssetObject asset) => $"looks/{asset.Name}.xml";

    private void Fault(AssetObject asset, string field, string problem) => Fault(_paths[asset.Name], field, problem);

    private void Fault(string file, string field, string problem) => _faults.Add(new(file, field, problem));
}
