using Silk.NET.OpenGL;
using static Thornmaw.Desktop.OpenGl;

namespace Thornmaw.Desktop;

/// <summary>One triangle that covers the whole target, for passes over pictures. Its shader makes the vertices itself.</summary>
internal sealed class ScreenFill : IDisposable
{
    private readonly uint _vertexArray = Gl.GenVertexArray();

    public void Draw()
    {
        Gl.BindVertexArray(_vertexArray);
        Gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    public void Dispose() => Gl.DeleteVertexArray(_vertexArray);
}
