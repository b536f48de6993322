using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>The name under which the client finds the view of an entity; the match itself draws nothing.</summary>
[AssetRef]
public sealed class EntityPrefab : AssetObject
{
    /// <summary>The view of that name, or null when content has none.</summary>
    public static EntityPrefab? Find(string? name) => name == null ? null : AssetDatabase.Current.FindByName<EntityPrefab>(name);
}
