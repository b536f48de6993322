using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.Content;

/// <summary>Every link leads to an asset of the right kind, and those are set that a match cannot do without.</summary>
internal static class LinkCheck
{
    private static readonly string[] Optional =
        [nameof(AbilityData.Fatality), nameof(CharacterData.BasicAbility), nameof(ObjectivePoint.ObjectiveData), nameof(CampPoint.AIData),
            nameof(CampBoostData.boostReference), nameof(KillstreakData.m_projectileLink)];

    public static void Run(AssetDatabase database, ContentCheck.Report report)
    {
        var assets = database.All.ToDictionary(asset => asset.Guid);
        foreach (var asset in database.All)
        {
            foreach (var field in AssetFields.Walk(asset))
            {
                if (field.Value is not IAssetLink link)
                    continue;
                if (string.IsNullOrEmpty(link.Guid))
                    report.Require(Array.IndexOf(Optional, field.Name) >= 0, asset, field.Path, $"it has to name a {link.AssetType.Name}");
                else if (!assets.TryGetValue(link.Guid, out var target))
                    report.Add(asset, field.Path, $"there is no '{link.Guid}'");
                else
                    report.Require(link.AssetType.IsInstanceOfType(target), asset, field.Path,
                        $"'{link.Guid}' is a {target.GetType().Name}, not a {link.AssetType.Name}");
            }
        }
    }
}
