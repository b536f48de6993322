using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Everything that has an icon on the map. One asset connects those who register with the map that draws them.</summary>
public sealed class MapElementRegistry : DataAsset
{
    private readonly List<IMappableEntity> registeredEntities = [];

    public int Count => registeredEntities.Count;

    public void Register(IMappableEntity entity)
    {
        if (!registeredEntities.Contains(entity))
            registeredEntities.Add(entity);
    }

    public void Unregister(IMappableEntity entity) => registeredEntities.Remove(entity);

    public List<IMappableEntity>.Enumerator GetEnumerator() => registeredEntities.GetEnumerator();
}
