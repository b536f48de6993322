using Silk.NET.OpenGL;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>Vertices on the graphics card, with the order in which triangles use them.</summary>
internal sealed unsafe class GpuVertices : IDisposable
{
    private readonly uint _array = Gl.GenVertexArray();
    private readonly uint _vertices = Gl.GenBuffer();
    private readonly uint _indices = Gl.GenBuffer();

    private GpuVertices(nuint size, void* vertices, uint stride, ReadOnlySpan<ushort> indices, ReadOnlySpan<Part> parts)
    {
        Gl.BindVertexArray(_array);
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, _vertices);
        Gl.BufferData(BufferTargetARB.ArrayBuffer, size, vertices, vertices is null ? BufferUsageARB.DynamicDraw : BufferUsageARB.StaticDraw);
        for (var i = 0; i < parts.Length; i++)
        {
            Gl.VertexAttribPointer((uint)i, parts[i].Count, parts[i].Type, parts[i].IsShare, stride, (void*)parts[i].Offset);
            Gl.EnableVertexAttribArray((uint)i);
        }
        Gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, _indices);
        Gl.BufferData(BufferTargetARB.ElementArrayBuffer, indices, BufferUsageARB.StaticDraw);
        Gl.BindVertexArray(0);
    }

    /// <summary>Vertices that stay as they are.</summary>
    /// <param name="parts">What a vertex is made of, in the order of the shader's locations.</param>
    public static GpuVertices Of<T>(ReadOnlySpan<T> vertices, ReadOnlySpan<ushort> indices, params ReadOnlySpan<Part> parts) where T : unmanaged
    {
        fixed (T* first = vertices)
            return new((nuint)(vertices.Length * sizeof(T)), first, (uint)sizeof(T), indices, parts);
    }

    /// <summary>Room for so many vertices, which each frame fills anew.</summary>
    /// <inheritdoc cref="Of"/>
    public static GpuVertices Room<T>(int count, ReadOnlySpan<ushort> indices, params ReadOnlySpan<Part> parts) where T : unmanaged =>
        new((nuint)(count * sizeof(T)), null, (uint)sizeof(T), indices, parts);

    public void Fill<T>(ReadOnlySpan<T> vertices) where T : unmanaged
    {
        Gl.BindBuffer(BufferTargetARB.ArrayBuffer, _vertices);
        // Takes new memory each time: before the old could be overwritten, the card would have to finish the last frame.
        Gl.BufferData(BufferTargetARB.ArrayBuffer, vertices, BufferUsageARB.StreamDraw);
    }

    public void Draw(int firstIndex, int indexCount, int instances = 1)
    {
        Gl.BindVertexArray(_array);
        var offset = (void*)(firstIndex * sizeof(ushort));
        Gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)indexCount, DrawElementsType.UnsignedShort, offset, (uint)instances);
    }

    public void Dispose()
    {
        Gl.DeleteVertexArray(_array);
        Gl.DeleteBuffer(_vertices);
        Gl.DeleteBuffer(_indices);
    }

    /// <param name="IsShare">The values are normalised: the type's whole range stands for 0 to 1, or −1 to 1.</param>
    public readonly record struct Part(int Count, VertexAttribPointerType Type, int Offset, bool IsShare = false);
}
