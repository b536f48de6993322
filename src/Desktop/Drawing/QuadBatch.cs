using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Thornmaw.Engine;
using Color = Thornmaw.Engine.Color;

namespace Thornmaw.Desktop;

/// <summary>
/// Everything that is see-through: pictures, particles, ribbons and marks on the ground. All of it is four-cornered and
/// goes to the card in a few calls, far things first.
/// </summary>
internal sealed unsafe class QuadBatch : IDisposable
{
    private const int Float = 0x1406;
    private const int Byte = 0x1401;
    private const int Most = 16383;

    private readonly Corner[] _corners = new Corner[Most * 4];
    private readonly List<Run> _runs = [];
    private readonly uint _array;
    private readonly uint _buffer;
    private readonly uint _indices;
    private int _count;

    public QuadBatch()
    {
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        _buffer = Rlgl.LoadVertexBuffer(null, _corners.Length * sizeof(Corner), true);
        Attribute(0, 3, Float, false, 0);
        Attribute(1, 2, Float, false, 12);
        Attribute(2, 4, Float, false, 20);
        Attribute(3, 4, Byte, true, 36);
        var indices = new ushort[Most * 6];
        for (var i = 0; i < Most; i++)
            for (var k = 0; k < 6; k++) indices[i * 6 + k] = (ushort)(i * 4 + (k is 0 or 3 ? 0 : k == 1 ? 1 : k is 2 or 4 ? 2 : 3));
        fixed (ushort* first = indices) _indices = Rlgl.LoadVertexBufferElement(first, indices.Length * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
    }

    public void Clear()
    {
        _count = 0;
        _runs.Clear();
    }

    /// <summary>Starts a thing with its own texture. Call before its quads.</summary>
    public void Begin(Texture? texture, Vector2 offset)
    {
        if (_runs.Count > 0 && _runs[^1] is var last && last.Texture == texture && last.Offset == offset) return;
        _runs.Add(new(_count, texture, offset));
    }

    /// <summary>A flat piece around its middle; the two sides reach from there to its edges.</summary>
    public void Add(Vector3 middle, Vector3 right, Vector3 up, in Vector4 look, in Color color, bool glows, float span = 1)
    {
        if (_count >= Most) return;
        var packed = Pack(color, glows);
        var corners = _corners.AsSpan(_count++ * 4, 4);
        corners[0] = new() { Place = middle - right - up, Spot = new(-span, -span), Look = look, Color = packed };
        corners[1] = new() { Place = middle + right - up, Spot = new(span, -span), Look = look, Color = packed };
        corners[2] = new() { Place = middle + right + up, Spot = new(span, span), Look = look, Color = packed };
        corners[3] = new() { Place = middle - right + up, Spot = new(-span, span), Look = look, Color = packed };
    }

    /// <summary>A piece of a ribbon, from one cross-line to the next.</summary>
    public void AddStrip(Vector3 from, Vector3 fromSide, Vector3 to, Vector3 toSide, float start, float end, in Vector4 look, in Color first, in Color second, bool glows)
    {
        if (_count >= Most) return;
        var (a, b) = (Pack(first, glows), Pack(second, glows));
        var corners = _corners.AsSpan(_count++ * 4, 4);
        corners[0] = new() { Place = from - fromSide, Spot = new(start, -1), Look = look, Color = a };
        corners[1] = new() { Place = from + fromSide, Spot = new(start, 1), Look = look, Color = a };
        corners[2] = new() { Place = to + toSide, Spot = new(end, 1), Look = look, Color = b };
        corners[3] = new() { Place = to - toSide, Spot = new(end, -1), Look = look, Color = b };
    }

    public void Draw(GpuProgram program, Func<Texture?, uint> textureOf)
    {
        if (_count == 0) return;
        fixed (Corner* corners = _corners) Rlgl.UpdateVertexBuffer(_buffer, corners, _count * 4 * sizeof(Corner), 0);
        Rlgl.EnableVertexArray(_array);
        for (var i = 0; i < _runs.Count; i++)
        {
            var run = _runs[i];
            var end = i + 1 < _runs.Count ? _runs[i + 1].First : _count;
            if (end == run.First) continue;
            program.SetTexture("picture", 0, textureOf(run.Texture));
            program.Set("pictureOffset", run.Offset);
            Rlgl.DrawVertexArrayElements(run.First * 6, (end - run.First) * 6, null);
        }
    }

    public void Dispose()
    {
        Rlgl.UnloadVertexArray(_array);
        Rlgl.UnloadVertexBuffer(_buffer);
        Rlgl.UnloadVertexBuffer(_indices);
    }

    // Premultiplied: a glowing colour adds its light and covers nothing, so both kinds share one blend mode.
    private static uint Pack(in Color color, bool glows)
    {
        var alpha = Math.Clamp(color.A, 0, 1);
        return Part(color.R * alpha) | Part(color.G * alpha) << 8 | Part(color.B * alpha) << 16 | (glows ? 0 : Part(alpha)) << 24;

        static uint Part(float value) => (uint)(Math.Clamp(value, 0, 1) * 255);
    }

    private static void Attribute(uint index, int parts, int type, bool normalized, int offset)
    {
        Rlgl.SetVertexAttribute(index, parts, type, normalized, sizeof(Corner), offset);
        Rlgl.EnableVertexAttribute(index);
    }

    private readonly record struct Run(int First, Texture? Texture, Vector2 Offset);

    [StructLayout(LayoutKind.Sequential)]
    private struct Corner
    {
        public Vector3 Place;
        public Vector2 Spot;
        public Vector4 Look;
        public uint Color;
    }
}
