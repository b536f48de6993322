using Raylib_cs;
using Thornmaw.Engine;
using Mesh = Thornmaw.Engine.Mesh;

namespace Thornmaw.Desktop;

/// <summary>A mesh on the graphics card.</summary>
internal sealed unsafe class GpuMesh : IDisposable
{
    private const int Byte = 0x1401;
    private const int Short = 0x1402;
    private const int Float = 0x1406;

    private readonly uint _vertexArray;
    private readonly uint _vertices;
    private readonly uint _indices;

    public GpuMesh(Mesh mesh)
    {
        Version = mesh.Version;
        Triangles = mesh.Indices.Length / 3;
        _vertexArray = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_vertexArray);
        fixed (MeshVertex* vertices = mesh.Vertices)
            _vertices = Rlgl.LoadVertexBuffer(vertices, mesh.Vertices.Length * sizeof(MeshVertex), false);
        Attribute(0, 3, Float, false, 0);
        Attribute(1, 4, Short, true, 12);
        Attribute(2, 4, Byte, false, 20);
        Attribute(3, 4, Byte, false, 24);
        Attribute(4, 4, Byte, true, 28);
        fixed (ushort* indices = mesh.Indices)
            _indices = Rlgl.LoadVertexBufferElement(indices, mesh.Indices.Length * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
        mesh.Release();
    }

    public int Version { get; }

    public int Triangles { get; }

    /// <summary>Number of the frame that drew it last.</summary>
    public long LastUse { get; set; }

    public void Draw(int instances, float fraction = 1)
    {
        Rlgl.EnableVertexArray(_vertexArray);
        Rlgl.DrawVertexArrayElementsInstanced(0, (int)(Triangles * fraction) * 3, null, instances);
    }

    public void Dispose()
    {
        Rlgl.UnloadVertexArray(_vertexArray);
        Rlgl.UnloadVertexBuffer(_vertices);
        Rlgl.UnloadVertexBuffer(_indices);
    }

    private static void Attribute(uint index, int components, int type, bool normalized, int offset)
    {
        Rlgl.SetVertexAttribute(index, components, type, normalized, sizeof(MeshVertex), offset);
        Rlgl.EnableVertexAttribute(index);
    }
}
