using Raylib_cs;

namespace Thornmaw.Desktop;

/// <summary>
/// Everything that is see-through: pictures, particles, ribbons and marks on the ground. All of it is quads, and
/// goes to the GPU in a few draw calls, back to front.
/// </summary>
internal sealed unsafe class QuadBatch : IDisposable
{
    private const int Float = 0x1406;
    private const int Byte = 0x1401;

    private readonly uint _vertexArray;
    private readonly uint _buffer;
    private readonly uint _indices;

    public QuadBatch()
    {
        _vertexArray = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_vertexArray);
        _buffer = Rlgl.LoadVertexBuffer(null, QuadData.MaxQuads * 4 * sizeof(QuadData.Vertex), true);
        Attribute(0, 3, Float, false, 0);
        Attribute(1, 2, Float, false, 12);
        Attribute(2, 4, Float, false, 20);
        Attribute(3, 4, Byte, true, 36);
        var indices = new ushort[QuadData.MaxQuads * 6];
        for (var i = 0; i < QuadData.MaxQuads; i++)
            for (var k = 0; k < 6; k++)
                indices[i * 6 + k] = (ushort)(i * 4 + (k is 0 or 3 ? 0 : k == 1 ? 1 : k is 2 or 4 ? 2 : 3));
        fixed (ushort* first = indices)
            _indices = Rlgl.LoadVertexBufferElement(first, indices.Length * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
    }

    public void Draw(QuadData quads, Func<int, GpuProgram> useProgramOfKind, GpuTextures textures)
    {
        if (quads.Count == 0)
            return;
        fixed (QuadData.Vertex* vertices = quads.Vertices)
            Rlgl.UpdateVertexBuffer(_buffer, vertices, quads.Count * 4 * sizeof(QuadData.Vertex), 0);
        Rlgl.EnableVertexArray(_vertexArray);
        for (var i = 0; i < quads.Runs.Length; i++)
        {
            var run = quads.Runs[i];
            var end = i + 1 < quads.Runs.Length ? quads.Runs[i + 1].First : quads.Count;
            var program = useProgramOfKind(run.Kind);
            program.SetTexture("picture", 0, textures.Get(run.Texture));
            program.Set("pictureOffset", run.Offset);
            Rlgl.DrawVertexArrayElements(run.First * 6, (end - run.First) * 6, null);
        }
    }

    public void Dispose()
    {
        Rlgl.UnloadVertexArray(_vertexArray);
        Rlgl.UnloadVertexBuffer(_buffer);
        Rlgl.UnloadVertexBuffer(_indices);
    }

    private static void Attribute(uint index, int components, int type, bool normalized, int offset)
    {
        Rlgl.SetVertexAttribute(index, components, type, normalized, sizeof(QuadData.Vertex), offset);
        Rlgl.EnableVertexAttribute(index);
    }
}
