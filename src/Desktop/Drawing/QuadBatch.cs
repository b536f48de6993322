using Silk.NET.OpenGL;

namespace Thornmaw.Desktop;

/// <summary>
/// Everything that is see-through: pictures, particles, ribbons and marks on the ground. All of it is quads, and
/// goes to the GPU in a few draw calls, back to front.
/// </summary>
internal sealed class QuadBatch : IDisposable
{
    private readonly GpuVertices _vertices;

    public QuadBatch()
    {
        var indices = new ushort[QuadData.MaxQuads * 6];
        for (var i = 0; i < QuadData.MaxQuads; i++)
            for (var k = 0; k < 6; k++)
                indices[i * 6 + k] = (ushort)(i * 4 + (k is 0 or 3 ? 0 : k == 1 ? 1 : k is 2 or 4 ? 2 : 3));
        _vertices = GpuVertices.Room<QuadData.Vertex>(QuadData.MaxQuads * 4, indices,
            new(3, VertexAttribPointerType.Float, 0), new(2, VertexAttribPointerType.Float, 12),
            new(4, VertexAttribPointerType.Float, 20), new(4, VertexAttribPointerType.UnsignedByte, 36, IsShare: true));
    }

    public void Draw(QuadData quads, Func<int, GpuProgram> useProgramOfKind, GpuTextures textures)
    {
        if (quads.Count == 0)
            return;
        _vertices.Fill<QuadData.Vertex>(quads.Vertices.AsSpan(0, quads.Count * 4));
        for (var i = 0; i < quads.Runs.Length; i++)
        {
            var run = quads.Runs[i];
            var end = i + 1 < quads.Runs.Length ? quads.Runs[i + 1].First : quads.Count;
            var program = useProgramOfKind(run.Kind);
            program.SetTexture("picture", 0, textures.Get(run.Texture));
            program.Set("pictureOffset", run.Offset);
            _vertices.Draw(run.First * 6, (end - run.First) * 6);
        }
    }

    public void Dispose() => _vertices.Dispose();
}
