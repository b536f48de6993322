using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The name under which the client finds the view of an entity; the match itself draws nothing.</summary>
[AssetRef]
public sealed class EntityPrefab : AssetObject
{
    private static readonly Dictionary<string, EntityPrefab> ByName = [];

    /// <summary>The view of that name, or null when content has none.</summary>
    public static EntityPrefab? Find(string? name) => name != null && ByName.TryGetValue(name, out var prefab) ? prefab : null;

    public override void Loaded() => ByName[Name] = this;
}
