namespace ZindleTools.API;

/// <summary>What kind of value a listener's argument holds.</summary>
public enum ZindleArgumentType
{
    Object = 0,
    String = 1,
    Integer = 2,
    Bool = 3,
    Float = 4,
    Double = 5,
    Vector2 = 6,
    Vector3 = 7,
    Vector4 = 8,
    Gradient = 9,
    Color = 10,
    Quaternion = 11,

    /// <summary>No value of its own.</summary>
    Dynamic = 12,
}
