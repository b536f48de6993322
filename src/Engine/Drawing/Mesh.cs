using System.Numerics;
using System.Runtime.InteropServices;

namespace Thornmaw.Engine;

/// <summary>A vertex of a mesh, laid out as the graphics card reads it.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct MeshVertex
{
    public Vector3 Position;
    public short NormalX, NormalY, NormalZ;

    /// <summary>How far the wind moves it, 0 to 32767; below 0, how much thinner its ink line is.</summary>
    public short Sway;

    /// <summary>Two colours of the material's palette, the share of the second, and how open to the sky the vertex is.</summary>
    public byte Swatch, OtherSwatch, Mix, Openness;

    public byte Bone0, Bone1, Bone2, Bone3;

    /// <summary>The four bone weights add up to 255.</summary>
    public byte Weight0, Weight1, Weight2, Weight3;

    public Vector3 Normal
    {
        readonly get => new Vector3(NormalX, NormalY, NormalZ) / short.MaxValue;
        set => (NormalX, NormalY, NormalZ) = (Short(value.X), Short(value.Y), Short(value.Z));
    }

    private static short Short(float part) => (short)(Math.Clamp(part, -1, 1) * short.MaxValue);
}

/// <summary>A surface of triangles. Vertices are listed counter-clockwise as seen from outside.</summary>
public sealed class Mesh : DataAsset
{
    private Func<(MeshVertex[], ushort[])>? _read;
    private Lazy<(MeshVertex[] Vertices, ushort[] Indices)> _surface;

    /// <param name="read">Reads the same surface again after <see cref="Release"/>; null if no file holds it.</param>
    public Mesh(MeshVertex[] vertices, ushort[] indices, Func<(MeshVertex[], ushort[])>? read = null)
    {
        (_surface, _read) = (new((vertices, indices)), read);
        Measure();
    }

    /// <summary>A finer mesh of a shape, which is read only when somebody comes near enough to see it.</summary>
    internal Mesh(Mesh coarse, Func<(MeshVertex[], ushort[])> read) =>
        (Coarse, Lowest, Highest, _surface, _read) = (coarse, coarse.Lowest, coarse.Highest, new(read), read);

    public MeshVertex[] Vertices => _surface.Value.Vertices;
    public ushort[] Indices => _surface.Value.Indices;
    public Vector3 Lowest { get; private set; }
    public Vector3 Highest { get; private set; }

    /// <summary>The same shape with fewer vertices, which may have a coarser one in turn.</summary>
    public Mesh? Coarse { get; set; }

    /// <summary>How many metres it deviates from the finest mesh of its shape.</summary>
    public float Error { get; init; }

    /// <summary>Grows whenever the content is replaced, so that copies on the graphics card can follow.</summary>
    public int Version { get; private set; }

    /// <summary>The coarsest mesh of this shape that deviates by no more than <paramref name="tolerance"/> metres.</summary>
    public Mesh Within(float tolerance) => Coarse is { } coarse && coarse.Error <= tolerance ? coarse.Within(tolerance) : this;

    public void Replace(MeshVertex[] vertices, ushort[] indices)
    {
        (_surface, _read) = (new((vertices, indices)), null);
        Version++;
        Measure();
    }

    /// <summary>Frees the vertices, if they can be read again when somebody needs them.</summary>
    public void Release()
    {
        if (_read is not null && _surface.IsValueCreated)
            _surface = new(_read);
    }

    private void Measure()
    {
        Lowest = new Vector3(float.MaxValue);
        Highest = new Vector3(float.MinValue);
        foreach (ref readonly var vertex in Vertices.AsSpan())
        {
            Lowest = Vector3.Min(Lowest, vertex.Position);
            Highest = Vector3.Max(Highest, vertex.Position);
        }
    }
}
