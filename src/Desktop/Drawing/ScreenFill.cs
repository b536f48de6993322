using Raylib_cs;

namespace Thornmaw.Desktop;

/// <summary>One triangle that covers the whole target, for passes over pictures. Its shader makes the vertices itself.</summary>
internal sealed class ScreenFill : IDisposable
{
    private readonly uint _vertexArray = Rlgl.LoadVertexArray();

    public void Draw()
    {
        Rlgl.EnableVertexArray(_vertexArray);
        Rlgl.DrawVertexArray(0, 3);
    }

    public void Dispose() => Rlgl.UnloadVertexArray(_vertexArray);
}
