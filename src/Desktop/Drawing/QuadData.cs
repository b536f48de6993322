using System.Numerics;
using System.Runtime.InteropServices;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>The vertices of everything that is see-through, in the order in which it is drawn.</summary>
internal sealed class QuadData
{
    /// <summary>As many as 16-bit indices can name.</summary>
    public const int MaxQuads = 16383;

    private readonly List<Run> _runs = [];
    private Texture? _texture;
    private Vector2 _offset;

    public Vertex[] Vertices { get; } = new Vertex[MaxQuads * 4];

    public int Count { get; private set; }

    /// <summary>Consecutive quads that share a texture and a kind: one draw call each.</summary>
    public ReadOnlySpan<Run> Runs => CollectionsMarshal.AsSpan(_runs);

    public void Clear()
    {
        Count = 0;
        _runs.Clear();
    }

    /// <summary>Sets the texture for the quads that follow.</summary>
    public void Begin(Texture? texture, Vector2 offset) => (_texture, _offset) = (texture, offset);

    /// <summary>Adds a flat quad. The two sides reach from its middle to its edges.</summary>
    public void Add(Vector3 middle, Vector3 right, Vector3 up, in Vector4 look, in Color color, bool glows, float span = 1)
    {
        if (Count >= MaxQuads)
            return;
        var packed = Pack(color, glows);
        var vertices = Next((int)look.X);
        vertices[0] = new() { Position = middle - right - up, Uv = new(-span, -span), Look = look, Color = packed };
        vertices[1] = new() { Position = middle + right - up, Uv = new(span, -span), Look = look, Color = packed };
        vertices[2] = new() { Position = middle + right + up, Uv = new(span, span), Look = look, Color = packed };
        vertices[3] = new() { Position = middle - right + up, Uv = new(-span, span), Look = look, Color = packed };
    }

    /// <summary>Adds a piece of a ribbon, from one cross-line to the next.</summary>
    public void AddStrip(Vector3 from, Vector3 fromSide, Vector3 to, Vector3 toSide, float start,
        float end, in Vector4 look, in Color first, in Color second, bool glows)
    {
        if (Count >= MaxQuads)
            return;
        var (a, b) = (Pack(first, glows), Pack(second, glows));
        var vertices = Next((int)look.X);
        vertices[0] = new() { Position = from - fromSide, Uv = new(start, -1), Look = look, Color = a };
        vertices[1] = new() { Position = from + fromSide, Uv = new(start, 1), Look = look, Color = a };
        vertices[2] = new() { Position = to + toSide, Uv = new(end, 1), Look = look, Color = b };
        vertices[3] = new() { Position = to - toSide, Uv = new(end, -1), Look = look, Color = b };
    }

    private Span<Vertex> Next(int kind)
    {
        if (_runs.Count == 0 || _runs[^1] is var last && (last.Kind != kind || last.Texture != _texture || last.Offset != _offset))
            _runs.Add(new(Count, kind, _texture, _offset));
        return Vertices.AsSpan(Count++ * 4, 4);
    }

    // Premultiplied: a glowing colour adds its light and covers nothing, so both kinds share one blend mode.
    private static uint Pack(in Color color, bool glows)
    {
        var alpha = Math.Clamp(color.A, 0, 1);
        return Part(color.R * alpha) | Part(color.G * alpha) << 8 | Part(color.B * alpha) << 16 | (glows ? 0 : Part(alpha)) << 24;

        static uint Part(float value) => (uint)(Math.Clamp(value, 0, 1) * 255);
    }

    public readonly record struct Run(int First, int Kind, Texture? Texture, Vector2 Offset);

    [StructLayout(LayoutKind.Sequential)]
    public struct Vertex
    {
        public Vector3 Position;
        public Vector2 Uv;
        public Vector4 Look;
        public uint Color;
    }
}
