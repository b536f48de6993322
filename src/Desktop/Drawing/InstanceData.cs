using System.Numerics;
using Thornmaw.Engine;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>
/// Everything that differs between the things of a frame (transforms, colours, bones), in one texture that vertex shaders
/// read. So things of one shape are drawn together, whatever their pose.
/// </summary>
internal sealed unsafe class InstanceData : IDisposable
{
    private const int Width = 1024;

    private static readonly Swatch[] White = [new("white", Color.White, 0)];

    private readonly Dictionary<object, int> _shared = [];
    private Vector4[] _data = new Vector4[Width * 8];
    private uint _texture;
    private int _rows;

    public int Count { get; private set; }

    public void Clear()
    {
        Count = 0;
        _shared.Clear();
    }

    public int Add(ReadOnlySpan<Vector4> values)
    {
        if (Count + values.Length > _data.Length)
            Array.Resize(ref _data, _data.Length * 2);
        values.CopyTo(_data.AsSpan(Count));
        Count += values.Length;
        return Count - values.Length;
    }

    /// <summary>Offset of the bone matrices of a pose; written once a frame, however often it is drawn.</summary>
    public int BonesOf(Skeleton skeleton)
    {
        if (!_shared.TryGetValue(skeleton, out var offset))
            _shared[skeleton] = offset = Add(skeleton.SkinRows);
        return offset;
    }

    /// <summary>Offset of a palette; without one, all is white.</summary>
    public int PaletteOf(IReadOnlyList<Swatch>? palette)
    {
        palette ??= White;
        if (_shared.TryGetValue(palette, out var offset))
            return offset;
        Span<Vector4> colours = stackalloc Vector4[palette.Count];
        for (var i = 0; i < colours.Length; i++)
            colours[i] = new(palette[i].Color.R, palette[i].Color.G, palette[i].Color.B, palette[i].Finish);
        return _shared[palette] = Add(colours);
    }

    /// <summary>Uploads what was added and returns the texture id.</summary>
    public uint Upload()
    {
        fixed (Vector4* data = _data)
        {
            if (_rows != _data.Length / Width)
            {
                Gl.DeleteTexture(_texture);
                _rows = _data.Length / Width;
                _texture = TexelFormat.FourFloats.CreateTexture(Width, _rows, data, blurs: false);
            }
            else
            {
                var rows = (Count + Width - 1) / Width;
                if (rows > 0)
                    TexelFormat.FourFloats.Update(_texture, Width, rows, data);
            }
        }
        return _texture;
    }

    public void Dispose() => Gl.DeleteTexture(_texture);
}
