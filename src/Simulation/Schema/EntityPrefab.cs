using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The name under which the client finds the view of an entity; the match itself draws nothing.</summary>
[AssetRef]
public sealed class EntityPrefab : AssetObject
{
    /// <summary>The view of that name, or null when content has none.</summary>
    public static EntityPrefab? Find(string? name) => name == null ? null : AssetDatabase.Current.FindByName<EntityPrefab>(name);

    /// <summary>The views that an asset asks for, each with the field that names it.</summary>
    public static IEnumerable<(string Field, string Name)> NamedBy(AssetObject asset) => Content.AssetFields.Walk(asset)
        .Where(field => field.Name.EndsWith("Prefab", StringComparison.Ordinal) || field.Name.EndsWith("PrefabName", StringComparison.Ordinal))
        .Select(field => (field.Path, Name: field.Value as string ?? ""))
        .Where(view => view.Name != "");
}
