using System.Numerics;
using Raylib_cs;
using Thornmaw.Engine;
using Batch = Thornmaw.Desktop.SurfaceList.Batch;
using Color = Thornmaw.Engine.Color;
using Material = Thornmaw.Engine.Material;
using Mesh = Thornmaw.Engine.Mesh;
using Shader = Thornmaw.Engine.Shader;

namespace Thornmaw.Desktop;

/// <summary>Draws what the engine's cameras see. The window calls it once a frame, before the interface.</summary>
public sealed class WorldRenderer : Painter, IDisposable
{
    // Slots 0, 5 and 6 are free for the textures of single things.
    private const int InstanceSlot = 1;
    private const int ShadowSlot = 2;
    private const int GroundSlot = 3;
    private const int FogSlot = 4;
    private const int CloudSlot = 7;

    private const int UnusedFramesBeforeUnload = 900;

    // Shaders that may be less detailed than this leave the fog out.
    private const int FogDetail = 300;

    private readonly ScreenFill _fill = new();
    private readonly ShadowMap _shadows;
    private readonly GpuProgram _body = new(Shader.Body, "body.vert", "body.frag");
    private readonly GpuProgram _closeUp = new(Shader.Body, "body.vert", "body.frag", "CLOSE_UP");
    private readonly GpuProgram _ink = new(Shader.Body, "body.vert", "ink.frag");
    private readonly GpuProgram _shadow = new(Shader.Body, "body.vert", "shadow.frag", "SHADOW");
    private readonly GpuProgram _field = new(Shader.Field, "body.vert", "field.frag");
    private readonly GpuProgram _grass = new(Shader.Grass, "body.vert", "grass.frag", "GRASS");
    private readonly GpuProgram _ground = new(Shader.Ground, "body.vert", "ground.frag");
    private readonly GpuProgram _water = new(Shader.Water, "water.vert", "water.frag");
    private readonly GpuProgram _quad = new(Shader.Blend, "quad.vert", "quad.frag", QuadKinds.Defines);
    private readonly GpuProgram _mask = new(Shader.OutlineMask, "body.vert", "mask.frag");
    private readonly GpuProgram _copy = new(Shader.Outline, "fill.vert", "copy.frag");
    private readonly Dictionary<Mesh, GpuMesh> _meshes = [];
    private readonly GpuTextures _textures = new();
    private readonly CloudMap _clouds = new();
    private readonly SceneView _view = new();
    private readonly QuadBatch _quads = new();
    private double _lookedForChanges;
    private long _frame;

    public WorldRenderer()
    {
        _shadows = new ShadowMap(_fill);
        Current = this;
    }

    /// <summary>Pictures that the interface can show, with their texture ids.</summary>
    internal Dictionary<RenderTexture, GpuTextures.Target> Pictures => _textures.Targets;

    public void Draw()
    {
        _frame++;
        if (Clock.RealSinceStart - _lookedForChanges > 0.5)
        {
            _lookedForChanges = Clock.RealSinceStart;
            Bodies.ReloadChanged();
            ForgetUnused();
        }
        _textures.Frame = _frame;
        Rlgl.DrawRenderBatchActive();
        for (var i = 0; i < Camera.All.Count; i++)
        {
            var camera = Camera.All[i];
            var components = camera.SceneObject.Components;
            for (var k = 0; k < components.Count; k++)
                (components[k] as ICameraListener)?.BeforeRendering(camera);
            Render(camera, null, "");
            for (var k = 0; k < components.Count; k++)
                (components[k] as ICameraListener)?.AfterRendering(camera);
        }
        _textures.Bind(null, Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.DisableDepthTest();
    }

    public void Dispose()
    {
        if (Current == this)
            Current = null;
        foreach (var mesh in _meshes.Values)
            mesh.Dispose();
        foreach (var program in (GpuProgram[])[_body, _closeUp, _ink, _shadow, _field, _grass, _ground, _water, _quad, _mask, _copy])
            program.Dispose();
        _textures.Dispose();
        _clouds.Dispose();
        _quads.Dispose();
        _view.Instances.Dispose();
        _shadows.Dispose();
        _fill.Dispose();
    }

    protected override void Render(Camera camera, Shader? replacement, string tag)
    {
        _view.Gather(camera, replacement, tag);
        var instances = _view.Instances.Upload();

        // Whoever drew last may have left these as it needed them.
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.DisableScissorTest();
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.EnableBackfaceCulling();
        if (replacement is null && Quality.ShadowSize > 0)
            DrawShadows(camera, instances);

        _textures.Bind(camera.Target, (int)camera.PixelSize.X, (int)camera.PixelSize.Y);
        var clear = camera.ClearColor;
        Rlgl.ClearColor((byte)(clear.R * clear.A * 255), (byte)(clear.G * clear.A * 255), (byte)(clear.B * clear.A * 255), (byte)(clear.A * 255));
        Rlgl.ClearScreenBuffers();
        if (replacement is not null)
        {
            DrawSurfaces(_view.Seen, Prepare(_mask, camera, instances), IsFigure);
            return;
        }
        // Near things first: the ground, dear to paint, then fills only what they leave.
        if (camera.CloseUp)
            DrawSurfaces(_view.Seen, Prepare(_closeUp, camera, instances), IsSkinnedFigure);
        DrawSurfaces(_view.Seen, Prepare(_body, camera, instances), camera.CloseUp ? IsRigidFigure : IsFigure);
        DrawInk(camera, instances);
        Rlgl.DisableBackfaceCulling();
        DrawSurfaces(_view.Seen, Prepare(_grass, camera, instances), IsGrass, Quality.GrassDensity);
        Rlgl.EnableBackfaceCulling();
        DrawSurfaces(_view.Seen, Prepare(_ground, camera, instances), IsGround);
        DrawSeeThrough(camera, instances);
    }

    protected override void CopyNow(Texture? source, RenderTexture? target, Material? material, int pass)
    {
        var size = target is null ? Devices.ScreenSize : new Vector2(target.Width, target.Height);
        _textures.Bind(target, (int)size.X, (int)size.Y);
        Rlgl.DisableDepthTest();
        Rlgl.DisableColorBlend();
        _copy.Use();
        _copy.SetTexture("source", 0, _textures.Get(source));
        _copy.Set("pass", material is null ? -1 : pass);
        _copy.Set("texel", new Vector2(1f / (source?.Width ?? 1), 1f / (source?.Height ?? 1)));
        if (material is not null)
        {
            _copy.SetTexture("scene", 5, _textures.Get(material.GetTexture("_SceneTex")));
            _copy.SetTexture("mask", 6, _textures.Get(material.GetTexture("_MaskTex")));
            _copy.Set("hasScene", material.GetTexture("_SceneTex") is null ? 0 : 1);
            _copy.Set("tint", material.GetVector(ShaderProperty.Color));
            _copy.Set("dilate", material.GetFloat("_Dilate"));
            _copy.Set("blurSize", material.GetFloat("_BlurSize"));
        }
        _fill.Draw();
        Rlgl.EnableColorBlend();
    }

    private void DrawShadows(Camera camera, uint instances)
    {
        _shadows.Begin(Quality.ShadowSize, _view.Area.GroundMiddle, _view.Area.GroundReach);
        // Seen from the sun, what is front and what is back depends on the slant.
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableColorBlend();
        DrawSurfaces(_view.Casting, Prepare(_shadow, camera, instances), static _ => true);
        Rlgl.EnableBackfaceCulling();
        _shadows.Finish();
    }

    // The hull again, grown and seen from inside: only its rim shows.
    private void DrawInk(Camera camera, uint instances)
    {
        Rlgl.SetCullFace((int)CullMode.Front);
        var ink = Prepare(_ink, camera, instances);
        ink.Set("grow", 0.0019f * camera.FieldOfView / 42 * 1080 / camera.PixelSize.Y);
        DrawSurfaces(_view.Seen, ink, IsFigure, leastInk: Quality.FinestInk);
        Rlgl.SetCullFace((int)CullMode.Back);
    }

    private void DrawSeeThrough(Camera camera, uint instances)
    {
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        if (Ground.Current is { } ground && (camera.LayerMask >> ground.SceneObject.Layer & 1) != 0)
        {
            Rlgl.SetBlendMode(BlendMode.Alpha);
            var water = Prepare(_water, camera, 0);
            var flow = ground.SharedMaterial!.GetVector(ShaderProperty.Direction);
            water.Set("flow", new Vector2(flow.X, flow.Y));
            water.Set("shift", ground.SharedMaterial.TextureOffset);
            water.Set("level", ground.WaterLevel);
            _fill.DrawSquare();
        }
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        _quads.Draw(_view.Quads, Prepare(_quad, camera, 0), _textures);
        DrawSurfaces(_view.Seen, Prepare(_field, camera, instances), IsField);
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.EnableBackfaceCulling();
        Rlgl.EnableDepthMask();
    }

    private void DrawSurfaces(SurfaceList surfaces, GpuProgram program, Func<Batch, bool> includes, float fraction = 1, float leastInk = 0)
    {
        foreach (var batch in surfaces.Batches)
        {
            if (!includes(batch) || batch.Ink < leastInk)
                continue;
            program.Set("first", batch.First);
            program.Set("matCapShare", batch.MatCap is null ? 0 : batch.Shader == Shader.Highlight ? 0.85f : 0.5f);
            if (batch.MatCap is not null)
                program.SetTexture("matCap", 0, _textures.Get(batch.MatCap));
            MeshOf(batch.Mesh).Draw(batch.Count, fraction);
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
        var fog = FogOfWar.IsVisible && program.Shader.MaximumDetail >= FogDetail;
        program.Set("fogArea", new Vector3(FogOfWar.Area, fog ? 1 : 0));
        if (fog)
            program.SetTexture("fogMap", FogSlot, _textures.Get(FogOfWar.Map));
        program.SetTexture("cloudMap", CloudSlot, _clouds.Texture);
        program.Set("feet", _view.Feet);
        program.Set("walkers", _view.Walkers);
        if (instances != 0)
            program.SetTexture("instances", InstanceSlot, instances);
        if (Quality.ShadowSize > 0 && program != _shadow)
            program.SetTexture("shadowMap", ShadowSlot, _shadows.Texture);
        if (Ground.Current is { } ground && (program == _ground || program == _water))
        {
            program.SetTexture("groundMap", GroundSlot, _textures.Get(ground.Map.Texture));
            program.Set("groundSize", ground.Map.Size);
            program.Set("quality", Quality.Level);
        }
        return program;
    }

    private static bool IsFigure(Batch batch) => batch.Shader == Shader.Body || batch.Shader == Shader.Highlight;

    private static bool IsSkinnedFigure(Batch batch) => batch.IsSkinned && IsFigure(batch);

    private static bool IsRigidFigure(Batch batch) => !batch.IsSkinned && IsFigure(batch);

    private static bool IsField(Batch batch) => batch.Shader == Shader.Field;

    private static bool IsGrass(Batch batch) => batch.Shader == Shader.Grass;

    private static bool IsGround(Batch batch) => batch.Shader == Shader.Ground;

    private GpuMesh MeshOf(Mesh mesh)
    {
        if (!_meshes.TryGetValue(mesh, out var known) || known.Version != mesh.Version)
        {
            known?.Dispose();
            known = _meshes[mesh] = new GpuMesh(mesh);
        }
        known.LastUse = _frame;
        return known;
    }

    // Scenes come and go: what none of them has shown for a while gives its memory back.
    private void ForgetUnused()
    {
        foreach (var (mesh, known) in _meshes)
        {
            if (_frame - known.LastUse < UnusedFramesBeforeUnload)
                continue;
            known.Dispose();
            _meshes.Remove(mesh);
        }
        _textures.ForgetUnused(_frame - UnusedFramesBeforeUnload);
    }

    private static Vector3 Rgb(Color color) => new(color.R, color.G, color.B);

    private enum CullMode { Front = 0, Back = 1 }
}
