using Silk.NET.OpenGL;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>A mesh on the graphics card.</summary>
internal sealed class GpuMesh : IDisposable
{
    private readonly GpuVertices _vertices;

    public GpuMesh(Mesh mesh)
    {
        Version = mesh.Version;
        Triangles = mesh.Indices.Length / 3;
        _vertices = GpuVertices.Of<MeshVertex>(mesh.Vertices, mesh.Indices,
            new(3, VertexAttribPointerType.Float, 0), new(4, VertexAttribPointerType.Short, 12, IsShare: true),
            new(4, VertexAttribPointerType.UnsignedByte, 20), new(4, VertexAttribPointerType.UnsignedByte, 24),
            new(4, VertexAttribPointerType.UnsignedByte, 28, IsShare: true));
        mesh.Release();
    }

    public int Version { get; }

    public int Triangles { get; }

    /// <summary>Number of the frame that drew it last.</summary>
    public long LastUse { get; set; }

    public void Draw(int instances, float fraction = 1) => _vertices.Draw(0, (int)(Triangles * fraction) * 3, instances);

    public void Dispose() => _vertices.Dispose();
}
