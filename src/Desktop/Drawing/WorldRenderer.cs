using System.Numerics;
using Raylib_cs;
using Thornmaw.Engine;
using Color = Thornmaw.Engine.Color;
using Mesh = Thornmaw.Engine.Mesh;
using Shader = Thornmaw.Engine.Shader;

namespace Thornmaw.Desktop;

/// <summary>Draws what the engine's cameras see. The window calls it once a frame, before the interface.</summary>
public sealed class WorldRenderer : IDisposable
{
    // Slots 0 and 7 are free for the textures of single things.
    private const int InstanceSlot = 1;
    private const int ShadowSlot = 2;
    private const int GroundSlot = 3;

    private readonly ScreenFill _fill = new();
    private readonly ShadowMap _shadows;
    private readonly GpuProgram _body = new("body.vert", "body.frag");
    private readonly GpuProgram _ink = new("body.vert", "ink.frag");
    private readonly GpuProgram _shadow = new("body.vert", "shadow.frag", "SHADOW");
    private readonly GpuProgram _grass = new("body.vert", "grass.frag", "GRASS");
    private readonly GpuProgram _ground = new("body.vert", "ground.frag");
    private readonly GpuProgram _water = new("water.vert", "water.frag");
    private readonly GpuProgram _quad = new("quad.vert", "quad.frag");
    private readonly Dictionary<Mesh, GpuMesh> _meshes = [];
    private readonly GpuTextures _textures = new();
    private readonly InstanceData _instances = new();
    private readonly SurfaceList _seen;
    private readonly SurfaceList _casting;
    private readonly QuadBatch _quads = new();
    private readonly SeeThroughList _seeThrough;
    private readonly Vector4[] _feet = new Vector4[24];
    private int _walkers;
    private double _lookedForChanges;

    public WorldRenderer()
    {
        _shadows = new ShadowMap(_fill);
        _seen = new SurfaceList(_instances);
        _casting = new SurfaceList(_instances);
        _seeThrough = new SeeThroughList(_quads);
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
        foreach (var program in (GpuProgram[])[_body, _ink, _shadow, _grass, _ground, _water, _quad]) program.Dispose();
        _textures.Dispose();
        _quads.Dispose();
        _instances.Dispose();
        _shadows.Dispose();
        _fill.Dispose();
    }

    private void Draw(Camera camera)
    {
        var view = new ViewArea(camera);
        Gather(camera, view);
        var instances = _instances.Upload();

        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.EnableBackfaceCulling();
        if (Quality.ShadowSize > 0) DrawShadows(camera, view, instances);

        Rlgl.Viewport(0, 0, (int)camera.PixelSize.X, (int)camera.PixelSize.Y);
        var clear = camera.ClearColor;
        Rlgl.ClearColor((byte)(clear.R * 255), (byte)(clear.G * 255), (byte)(clear.B * 255), 255);
        Rlgl.ClearScreenBuffers();
        // Near things first: the ground, dear to paint, then fills only what they leave.
        DrawSurfaces(_seen, Prepare(_body, camera, instances), IsFigure);
        if (Quality.InkDistance > 0) DrawInk(camera, instances);
        Rlgl.DisableBackfaceCulling();
        DrawSurfaces(_seen, Prepare(_grass, camera, instances), IsGrass, Quality.GrassDensity);
        Rlgl.EnableBackfaceCulling();
        DrawSurfaces(_seen, Prepare(_ground, camera, instances), IsGround);
        DrawSeeThrough(camera);
    }

    private void Gather(Camera camera, in ViewArea view)
    {
        _instances.Clear();
        _seen.Clear();
        _casting.Clear();
        _seeThrough.Begin(camera);
        for (var i = 0; i < Renderer.All.Count; i++)
        {
            var renderer = Renderer.All[i];
            if ((camera.LayerMask >> renderer.SceneObject.Layer & 1) == 0) continue;
            var bounds = renderer.Bounds;
            var seen = view.Sees(bounds);
            if (renderer is not MeshRenderer surface)
            {
                if (seen) _seeThrough.Add(renderer, bounds);
                continue;
            }
            if (surface.Mesh is null) continue;
            if (seen) _seen.Add(surface);
            if (surface.CastsShadow && view.ShadowReaches(bounds)) _casting.Add(surface);
        }
        _seen.Write();
        _casting.Write();
        _seeThrough.Write();

        _walkers = 0;
        for (var i = 0; i < Tread.All.Count && _walkers < _feet.Length; i++)
        {
            var place = Tread.All[i].Transform.Position;
            if (view.Sees(new(place, new(4)))) _feet[_walkers++] = new(place.X, place.Z, Tread.All[i].Radius, 0);
        }
    }

    private void DrawShadows(Camera camera, in ViewArea view, uint instances)
    {
        _shadows.Begin(Quality.ShadowSize, view.GroundMiddle, view.GroundReach);
        // Seen from the sun, what is front and what is back depends on the slant.
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableColorBlend();
        DrawSurfaces(_casting, Prepare(_shadow, camera, instances), static _ => true);
        Rlgl.EnableBackfaceCulling();
        _shadows.Finish();
    }

    // The hull again, grown and seen from inside: only its rim shows.
    private void DrawInk(Camera camera, uint instances)
    {
        Rlgl.SetCullFace((int)CullMode.Front);
        var ink = Prepare(_ink, camera, instances);
        ink.Set("grow", 0.0021f * camera.FieldOfView / 42 * 1080 / camera.PixelSize.Y);
        DrawSurfaces(_seen, ink, IsFigure);
        Rlgl.SetCullFace((int)CullMode.Back);
    }

    private void DrawSeeThrough(Camera camera)
    {
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        if (Ground.Current is { } ground)
        {
            Rlgl.SetBlendMode(BlendMode.Alpha);
            var water = Prepare(_water, camera, 0);
            var flow = ground.SharedMaterial!.GetVector(ShaderProperty.Direction);
            water.Set("flow", new Vector2(flow.X, flow.Y));
            water.Set("level", ground.WaterLevel);
            _fill.DrawSquare();
        }
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        _quads.Draw(Prepare(_quad, camera, 0), _textures.Get);
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.EnableBackfaceCulling();
        Rlgl.EnableDepthMask();
    }

    private void DrawSurfaces(SurfaceList surfaces, GpuProgram program, Func<Shader, bool> includes, float part = 1)
    {
        foreach (var batch in surfaces.Batches)
        {
            if (!includes(batch.Shader)) continue;
            program.Set("first", batch.First);
            program.Set("matCapShare", batch.MatCap is null ? 0 : batch.Shader == Shader.Highlight ? 0.85f : 0.5f);
            if (batch.MatCap is not null) program.SetTexture("matCap", 0, _textures.Get(batch.MatCap));
            MeshOf(batch.Mesh).Draw(batch.Count, part);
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
        program.Set("feet", _feet);
        program.Set("walkers", _walkers);
        if (instances != 0) program.SetTexture("instances", InstanceSlot, instances);
        if (Quality.ShadowSize > 0 && program != _shadow) program.SetTexture("shadowMap", ShadowSlot, _shadows.Texture);
        if (Ground.Current is { } ground && (program == _ground || program == _water))
        {
            program.SetTexture("groundMap", GroundSlot, _textures.Get(ground.Map.Texture));
            program.Set("groundSize", ground.Map.Size);
        }
        return program;
    }

    private static bool IsFigure(Shader shader) => shader == Shader.Body || shader == Shader.Highlight;

    private static bool IsGrass(Shader shader) => shader == Shader.Grass;

    private static bool IsGround(Shader shader) => shader == Shader.Ground;

    private GpuMesh MeshOf(Mesh mesh)
    {
        if (_meshes.TryGetValue(mesh, out var known) && known.Version == mesh.Version) return known;
        known?.Dispose();
        return _meshes[mesh] = new GpuMesh(mesh);
    }

    private static Vector3 Rgb(Color color) => new(color.R, color.G, color.B);

    private enum CullMode { Front = 0, Back = 1 }
}
