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

    private readonly uint _array;
    private readonly uint _vertices;
    private readonly uint _indices;
    private readonly int _count;

    public GpuMesh(Mesh mesh)
    {
        Version = mesh.Version;
        _count = mesh.Indices.Length;
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        fixed (MeshVertex* vertices = mesh.Vertices)
            _vertices = Rlgl.LoadVertexBuffer(vertices, mesh.Vertices.Length * sizeof(MeshVertex), false);
        Attribute(0, 3, Float, false, 0);
        Attribute(1, 4, Short, true, 12);
        Attribute(2, 4, Byte, false, 20);
        Attribute(3, 4, Byte, false, 24);
        Attribute(4, 4, Byte, true, 28);
        fixed (ushort* indices = mesh.Indices)
            _indices = Rlgl.LoadVertexBufferElement(indices, _count * sizeof(ushort), false);
        Rlgl.DisableVertexArray();
    }

    public int Version { get; }

    /// <summary>Number of the frame that drew it last.</summary>
    public long LastUse { get; set; }

    public void Draw(int instances, float part = 1)
    {
        Rlgl.EnableVertexArray(_array);
        Rlgl.DrawVertexArrayElementsInstanced(0, (int)(_count / 3 * part) * 3, null, instances);
    }

    public void Dispose()
    {
        Rlgl.UnloadVertexArray(_array);
        Rlgl.UnloadVertexBuffer(_vertices);
        Rlgl.UnloadVertexBuffer(_indices);
    }

    private static void Attribute(uint index, int parts, int type, bool normalized, int offset)
    {
        Rlgl.SetVertexAttribute(index, parts, type, normalized, sizeof(MeshVertex), offset);
        Rlgl.EnableVertexAttribute(index);
    }
}
