using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>
/// The noise from which shaders paint, as a texture without seams. The ground asks for it a dozen times in every pixel, and
/// looking it up costs a fraction of working it out.
/// </summary>
internal sealed unsafe class CloudMap : IDisposable
{
    private const int Size = 1024;

    /// <summary>Lattice cells of the lowest octave along one edge. The shaders know this number too.</summary>
    private const int Cells = 32;

    public CloudMap()
    {
        var random = new Random(1);
        var texels = new float[Size * Size];
        foreach (var (cells, share) in (ReadOnlySpan<(int, float)>)[(Cells, 0.55f), (67, 0.3f), (138, 0.15f)])
            Add(texels, cells, share, random);
        fixed (float* first = texels)
            Texture = TexelFormat.Float.CreateTexture(Size, Size, first, repeats: true);
    }

    public uint Texture { get; }

    public void Dispose() => Gl.DeleteTexture(Texture);

    private static void Add(float[] texels, int cells, float share, Random random)
    {
        var lattice = Enumerable.Range(0, cells * cells).Select(_ => random.NextSingle() * share).ToArray();
        var steps = Enumerable.Range(0, Size).Select(texel =>
        {
            var (cell, part) = (texel * cells / Size, texel * cells % Size / (float)Size);
            return (From: cell, To: (cell + 1) % cells, Part: part * part * (3 - 2 * part));
        }).ToArray();
        Parallel.For(0, Size, y =>
        {
            var (low, high, up) = (steps[y].From * cells, steps[y].To * cells, steps[y].Part);
            for (var x = 0; x < Size; x++)
            {
                var (from, to, part) = steps[x];
                texels[y * Size + x] += float.Lerp(float.Lerp(lattice[low + from], lattice[low + to], part),
                    float.Lerp(lattice[high + from], lattice[high + to], part), up);
            }
        });
    }
}
