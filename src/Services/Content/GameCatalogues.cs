using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Services;

/// <summary>Makes catalogues of the very values that matches are played with, so that those stand in one place only.</summary>
internal static class GameCatalogues
{
    public static void AddTo(ServerContent content, AssetDatabase assets)
    {
        Add<AbilityData>("Abilities");
        Add<CampData>("Camps");
        Add<CharacterData>("Characters");
        Add<KillstreakData>("Killstreaks");
        Add<Map>("Maps");

        void Add<T>(string name) where T : AssetObject => content.AddCatalogue(name, [.. assets.All.OfType<T>().Select(asset => new CatalogItem
        {
            ItemId = asset.Guid,
            ItemClass = asset.GetType().Name,
            DisplayName = content.FindGood(asset.Guid)?.DisplayName ?? asset.Name,
            CustomData = ContentWriter.Write(asset),
        })]);
    }

    /// <summary>Reads the match content that stands beside the server's own.</summary>
    public static AssetDatabase ReadAssets(string folder) => ContentLoader.Load(
        Directory.EnumerateFiles(folder, "*.json", SearchOption.AllDirectories).Select(path => new ContentFile(path, File.ReadAllText(path))));
}
