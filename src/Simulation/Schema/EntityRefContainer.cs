using System.Runtime.InteropServices;

namespace Thornmaw.Simulation;

/// <summary>A handle that may be marked as empty, which is how records refer to each other.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public unsafe struct EntityRefContainer : IEquatable<EntityRefContainer>
{
    public bool IsNull;
    public EntityRef Ref;

    public static EntityRefContainer Null => new() { IsNull = true };

    /// <summary>A handle to the character; an empty one for null.</summary>
    public static EntityRefContainer Of(Character* character) => character == null ? Null : character->EntityRef;

    public static implicit operator EntityRefContainer(EntityRef reference) => new() { Ref = reference };

    public readonly bool IsType(EntityTypes type) => !IsNull && Ref != EntityRef.None && Ref._type == type;

    public readonly bool Equals(EntityRefContainer other) => IsNull == other.IsNull && Ref == other.Ref;
    public override readonly bool Equals(object? other) => other is EntityRefContainer container && Equals(container);
    public override readonly int GetHashCode() => unchecked((137 * 31 + (IsNull ? 1 : 0)) * 31 + Ref.GetHashCode());
    public override readonly string ToString() => IsNull ? "null" : Ref.ToString();
}
