using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace ZindleTools.API;

/// <summary>A gradient as plain lists of keys.</summary>
[Storable]
public sealed class SerializedGradient
{
    public GradientMode m_mode;
    public List<SerializedAlphaKeys> m_alphaKeys = [];
    public List<SerializedColorKeys> m_colorKeys = [];

    public static implicit operator Gradient(SerializedGradient stored) => new(
        stored.m_colorKeys.Select(key => (GradientColorKey)key), stored.m_alphaKeys.Select(key => (GradientAlphaKey)key), stored.m_mode);

    public static implicit operator SerializedGradient(Gradient gradient) => new()
    {
        m_mode = gradient.Mode,
        m_alphaKeys = [.. gradient.AlphaKeys.Select(key => (SerializedAlphaKeys)key)],
        m_colorKeys = [.. gradient.ColorKeys.Select(key => (SerializedColorKeys)key)],
    };
}

[Storable]
public sealed class SerializedAlphaKeys
{
    public float m_alpha;
    public float m_time;

    public static implicit operator GradientAlphaKey(SerializedAlphaKeys key) => new(key.m_alpha, key.m_time);

    public static implicit operator SerializedAlphaKeys(GradientAlphaKey key) => new() { m_alpha = key.Alpha, m_time = key.Time };
}

[Storable]
public sealed class SerializedColorKeys
{
    public Vector4 m_color;
    public float m_time;

    public static implicit operator GradientColorKey(SerializedColorKeys key) => new(key.m_color.ToColor(), key.m_time);

    public static implicit operator SerializedColorKeys(GradientColorKey key) => new() { m_color = key.Color.ToVector4(), m_time = key.Time };
}
