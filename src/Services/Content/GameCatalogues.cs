using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>Makes catalogues of the very values that matches are played with, so that those stand in one place only.</summary>
public static class GameCatalogues
{
    /// <summary>
    /// The assets as a client has them after merging these catalogues. A broken item keeps the values of its content file,
    /// as it does on the client. The given database is not changed.
    /// </summary>
    public static AssetDatabase Merge(ServerContent content, AssetDatabase assets)
    {
        MergeAll<AbilityData>("Abilities", (ability, json) => AssetSerializers.Abilities.MergeLoad(ability, json));
        MergeAll<CampData>("Camps", (camp, json) => AssetSerializers.Camps.MergeLoad(camp, json));
        MergeAll<CharacterData>("Characters", (character, json) => character is SkinData ? character : AssetSerializers.Characters.MergeLoad(character, json));
        MergeAll<HeroData>("Characters", (skin, json) =>
        {
            var record = AssetSerializers.Skins.MergeLoad(new Skin(), json);
            return AssetSerializers.Bake(skin, assets.FindOrNull(record.heroId) as HeroData, record);
        });
        MergeAll<KillstreakData>("Killstreaks", (killstreak, json) => AssetSerializers.Killstreaks.MergeLoad(killstreak, json));
        return assets;

        void MergeAll<T>(string catalogue, Func<T, string?, T> merge) where T : AssetObject
        {
            foreach (var item in content.Catalogue(catalogue))
            {
                try
                {
                    if (assets.FindOrNull(item.ItemId) is T asset && merge(asset, item.CustomData) is var merged && merged != asset)
                        assets = assets.With([merged]);
                }
                catch (Exception fault) when (AssetSerializers.IsBadText(fault))
                {
                    SimulationLog.Error($"'{item.ItemId}' of the catalogue {catalogue} keeps its shipped values: {fault.Message}");
                }
            }
        }
    }

    /// <param name="folder">Where the server's own content stands.</param>
    internal static void AddTo(ServerContent content, string folder, AssetDatabase assets)
    {
        var texts = new CatalogueTexts(folder);
        Add<AbilityData>("Abilities", (ability, _) => AssetSerializers.Abilities.ToJSON(ability));
        Add<CampData>("Camps", (camp, _) => AssetSerializers.Camps.ToJSON(camp));
        // A skin has only its record. A hero is also its own plain skin, so it has both stats and a record.
        Add<CharacterData>("Characters", (character, record) =>
            character is SkinData ? record : AssetSerializers.Characters.ToJSON(character, AssetSerializers.Parse(record)));
        Add<KillstreakData>("Killstreaks", (killstreak, _) => AssetSerializers.Killstreaks.ToJSON(killstreak));
        // Maps are listed without their walls, which every client has in its own content.
        Add<Map>("Maps", (_, _) => null);

        void Add<T>(string name, Func<T, string?, string?> customData) where T : AssetObject =>
            content.AddCatalogue(name, [.. assets.All.OfType<T>().Select(asset =>
            {
                var item = texts.Describe(asset.Guid, (asset as HeroData)?.GetStatsForLevel(0).Title);
                item.CustomData = customData(asset, item.CustomData);
                if (item.ItemClass == "")
                    item.ItemClass = asset.GetType().Name;
                return item;
            })]);
    }
}
