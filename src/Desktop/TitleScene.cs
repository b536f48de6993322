using System.Numerics;
using Raylib_cs;
using SkiaSharp;
using Thornmaw.Engine;
using Color = Raylib_cs.Color;
using Shader = Raylib_cs.Shader;

namespace Thornmaw.Desktop;

/// <summary>A turning thorn crown with the game's name below it.</summary>
internal sealed class TitleScene : IDisposable
{
    private const string VertexShader =
        """
        #version 330
        in vec3 vertexPosition; in vec3 vertexNormal;
        uniform mat4 mvp; uniform mat4 matModel;
        out vec3 normal;
        void main() { normal = normalize(mat3(matModel) * vertexNormal); gl_Position = mvp * vec4(vertexPosition, 1); }
        """;

    private const string FragmentShader =
        """
        #version 330
        in vec3 normal; uniform vec4 colDiffuse; out vec4 color;
        void main() {
          float light = dot(normalize(normal), normalize(vec3(.5, .9, .6)));
          float step = smoothstep(.0, .08, light) * .65 + smoothstep(.55, .63, light) * .35;
          color = vec4(colDiffuse.rgb * mix(vec3(.40, .42, .68), vec3(1.15, 1.08, .95), step), 1);
        }
        """;

    private readonly Camera3D _camera = new(new(0, 1.5f, 7), Vector3.Zero, Vector3.UnitY, 40, CameraProjection.Perspective);
    private readonly SKTypeface _letters =
        SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "fonts", "Roboto-BlackItalic.ttf"));
    private readonly Shader _shader = Raylib.LoadShaderFromMemory(VertexShader, FragmentShader);
    private readonly Model _ring = Raylib.LoadModelFromMesh(Raylib.GenMeshTorus(0.22f, 2.4f, 24, 64));
    private readonly Model _thorn = Raylib.LoadModelFromMesh(Raylib.GenMeshCone(0.22f, 1.1f, 16));

    public unsafe TitleScene()
    {
        _ring.Materials[0].Shader = _shader;
        _thorn.Materials[0].Shader = _shader;
    }

    public void DrawWorld()
    {
        const int thorns = 9;
        var turn = (float)Clock.UnscaledNow * 0.7f;
        Raylib.BeginMode3D(_camera);
        Raylib.DrawModelEx(_ring, new(0, 0.7f, 0), Vector3.UnitX, 90, Vector3.One, new Color(74, 155, 84, 255));
        for (var i = 0; i < thorns; i++)
        {
            var angle = turn + i * MathF.Tau / thorns;
            var place = new Vector3(MathF.Cos(angle) * 1.2f, 0.75f, MathF.Sin(angle) * 1.2f);
            Raylib.DrawModelEx(_thorn, place, new(MathF.Sin(angle), 0, -MathF.Cos(angle)), -24, Vector3.One, new Color(246, 188, 74, 255));
        }
        Raylib.EndMode3D();
    }

    public void DrawInterface(SKCanvas canvas, SKSizeI size)
    {
        using var font = new SKFont(_letters, size.Height * 0.17f);
        using var outline = new SKPaint
        {
            IsAntialias = true,
            Color = new SKColor(0x10, 0x13, 0x1F),
            Style = SKPaintStyle.Stroke,
            StrokeWidth = size.Height * 0.025f,
            StrokeJoin = SKStrokeJoin.Round,
        };
        using var gold = new SKPaint { IsAntialias = true, Color = new SKColor(0xFF, 0xD2, 0x5E) };
        var (x, y) = (size.Width / 2f, size.Height * 0.82f);
        canvas.DrawText("THORNMAW", x, y, SKTextAlign.Center, font, outline);
        canvas.DrawText("THORNMAW", x, y, SKTextAlign.Center, font, gold);
    }

    public void Dispose()
    {
        Raylib.UnloadModel(_ring);
        Raylib.UnloadModel(_thorn);
        Raylib.UnloadShader(_shader);
        _letters.Dispose();
    }
}
