namespace Thornmaw.Simulation;

/// <summary>A handle to an entity of any kind; it resolves to nothing once that entity is gone.</summary>
public struct EntityRef : IEquatable<EntityRef>
{
    public int _index;
    public int _version;
    public EntityTypes _type;

    public static EntityRef None => default;

    public static bool operator ==(EntityRef a, EntityRef b) => a.Equals(b);
    public static bool operator !=(EntityRef a, EntityRef b) => !a.Equals(b);
    public readonly bool Equals(EntityRef other) => _index == other._index && _version == other._version && _type == other._type;
    public override readonly bool Equals(object? other) => other is EntityRef reference && Equals(reference);
    public override readonly int GetHashCode() => unchecked(((17 * 31 + _index) * 31 + _version) * 31 + (int)_type);
    public override readonly string ToString() => _type == 0 ? "None" : $"{_type} {_index} v{_version}";
}
