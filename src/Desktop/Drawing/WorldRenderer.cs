using System.Numerics;
using Raylib_cs;
using Thornmaw.Engine;
using Color = Thornmaw.Engine.Color;
using Mesh = Thornmaw.Engine.Mesh;

namespace Thornmaw.Desktop;

/// <summary>Draws what the engine's cameras see. The window calls it once a frame, before the interface.</summary>
public sealed class WorldRenderer : IDisposable
{
    private readonly ScreenFill _fill = new();
    private readonly ShadowMap _shadows;
    private readonly GpuProgram _body = new("body.vert", "body.frag");
    private readonly GpuProgram _ink = new("body.vert", "ink.frag");
    private readonly GpuProgram _shadow = new("body.vert", "shadow.frag", "SHADOW");
    private readonly Dictionary<Mesh, GpuMesh> _meshes = [];
    private readonly InstanceData _instances = new();
    private readonly SurfaceList _seen;
    private readonly SurfaceList _casting;
    private double _lookedForChanges;

    public WorldRenderer()
    {
        _shadows = new ShadowMap(_fill);
        _seen = new SurfaceList(_instances);
        _casting = new SurfaceList(_instances);
    }

    public void Draw()
    {
        Camera.ScreenSize = new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        if (Clock.RealSinceStart - _lookedForChanges > 0.5)
        {
            _lookedForChanges = Clock.RealSinceStart;
            Bodies.ReloadChanged();
        }
        Rlgl.DrawRenderBatchActive();
        for (var i = 0; i < Camera.All.Count; i++) Draw(Camera.All[i]);
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.DisableDepthTest();
    }

    public void Dispose()
    {
        foreach (var mesh in _meshes.Values) mesh.Dispose();
        _body.Dispose();
        _ink.Dispose();
        _shadow.Dispose();
        _instances.Dispose();
        _shadows.Dispose();
        _fill.Dispose();
    }

    private void Draw(Camera camera)
    {
        var view = new ViewArea(camera);
        _instances.Clear();
        _seen.Clear();
        _casting.Clear();
        for (var i = 0; i < Renderer.All.Count; i++)
        {
            if (Renderer.All[i] is not MeshRenderer { Mesh: not null } renderer) continue;
            if ((camera.LayerMask >> renderer.SceneObject.Layer & 1) == 0) continue;
            var bounds = renderer.Bounds;
            if (view.Sees(bounds)) _seen.Add(renderer);
            if (renderer.CastsShadow && view.ShadowReaches(bounds)) _casting.Add(renderer);
        }
        _seen.Write();
        _casting.Write();
        var instances = _instances.Upload();

        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.EnableBackfaceCulling();
        if (Quality.ShadowSize > 0)
        {
            _shadows.Begin(Quality.ShadowSize, view.GroundMiddle, view.GroundReach);
            // Seen from the sun, what is front and what is back depends on the slant.
            Rlgl.DisableBackfaceCulling();
            Rlgl.DisableColorBlend();
            DrawSurfaces(_casting, Prepare(_shadow, camera, instances));
            Rlgl.EnableBackfaceCulling();
            _shadows.Finish();
        }

        Rlgl.Viewport(0, 0, (int)camera.PixelSize.X, (int)camera.PixelSize.Y);
        var clear = camera.ClearColor;
        Rlgl.ClearColor((byte)(clear.R * 255), (byte)(clear.G * 255), (byte)(clear.B * 255), 255);
        Rlgl.ClearScreenBuffers();
        DrawSurfaces(_seen, Prepare(_body, camera, instances));
        if (Quality.InkDistance > 0)
        {
            // The hull again, grown and seen from inside: only its rim shows.
            Rlgl.SetCullFace((int)CullMode.Front);
            var ink = Prepare(_ink, camera, instances);
            ink.Set("grow", 0.0021f * camera.FieldOfView / 42 * 1080 / camera.PixelSize.Y);
            DrawSurfaces(_seen, ink);
            Rlgl.SetCullFace((int)CullMode.Back);
        }
    }

    private void DrawSurfaces(SurfaceList surfaces, GpuProgram program)
    {
        foreach (var batch in surfaces.Batches)
        {
            program.Set("first", batch.First);
            MeshOf(batch.Mesh).Draw(batch.Count);
        }
    }

    private GpuProgram Prepare(GpuProgram program, Camera camera, uint instances)
    {
        program.Use();
        program.Set("camera", camera.View * camera.Projection);
        program.Set("eye", new Vector4(camera.Transform.Position, (float)(Clock.Now % 3600)));
        program.Set("sun", Sun.Direction);
        program.Set("sunlight", Rgb(Sun.Light));
        program.Set("shade", Rgb(Sun.Shade));
        program.Set("haze", Rgb(Sun.Haze));
        program.Set("wind", Sun.Wind);
        program.Set("shadowArea", new Vector4(_shadows.Area, Quality.ShadowSize > 0 ? 1 : 0));
        program.SetTexture("instances", 1, instances);
        if (Quality.ShadowSize > 0 && program != _shadow) program.SetTexture("shadowMap", 2, _shadows.Texture);
        return program;
    }

    private GpuMesh MeshOf(Mesh mesh)
    {
        if (_meshes.TryGetValue(mesh, out var known) && known.Version == mesh.Version) return known;
        known?.Dispose();
        return _meshes[mesh] = new GpuMesh(mesh);
    }

    private static Vector3 Rgb(Color color) => new(color.R, color.G, color.B);

    private enum CullMode { Front = 0, Back = 1 }
}
