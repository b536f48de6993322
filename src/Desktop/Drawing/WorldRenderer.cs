using System.Numerics;
using Silk.NET.OpenGL;
using Thornmaw.Engine;
using static Thornmaw.Desktop.OpenGl;
using Batch = Thornmaw.Desktop.SurfaceList.Batch;
using Shader = Thornmaw.Engine.Shader;
using Texture = Thornmaw.Engine.Texture;

namespace Thornmaw.Desktop;

/// <summary>Draws what the engine's cameras see. The window calls it once a frame, before the interface.</summary>
public sealed class WorldRenderer : Painter, IDisposable
{
    // The texture slots. Slot 0 is for the texture of what is being drawn, and passes over pictures borrow 5 and 6.
    private const int InstanceSlot = 1;
    private const int ShadowSlot = 2;
    private const int GroundSlot = 3;
    private const int FogSlot = 4;
    private const int BakedGroundSlot = 5;
    private const int CloudSlot = 7;

    // Passes of copy.frag that draw only around what the mask shows.
    private const int GrowPass = 0;
    private const int OverlayPass = 4;

    private const int UnusedFramesBeforeUnload = 300;

    // Shaders with a lower maximum detail than this leave the fog out.
    private const int FogDetail = 300;

    private readonly ScreenFill _fill = new();
    private readonly ShadowMap _shadows;
    private readonly EdgeSmoother _smoother;
    private readonly GpuPrograms _programs = new();
    private readonly WorldBuffer _buffer = new();
    private readonly Dictionary<Mesh, GpuMesh> _meshes = [];
    private readonly GpuTextures _textures = new();
    private readonly CloudMap _clouds = new();
    private readonly SceneView _view = new();
    private readonly QuadBatch _quads = new();
    private readonly Func<int, GpuProgram> _useQuadProgram;
    private double _lookedForChanges;
    private long _frame;
    private long _viewNumber;
    private Camera _camera = null!;
    private GroundPicture? _bakedGround;
    private (Vector2 Low, Vector2 High)? _masked;

    public WorldRenderer()
    {
        _shadows = new ShadowMap(_fill);
        _smoother = new EdgeSmoother(_fill);
        _useQuadProgram = kind => Use(Pass.Quad, ShaderFeatures.None, kind);
        Current = this;
    }

    /// <summary>Triangles that the last frame has drawn.</summary>
    public long Triangles { get; private set; }

    /// <summary>Whether the last frame filled the window with a camera's picture.</summary>
    public bool HasFilledWindow { get; private set; }

    /// <summary>What cameras have drawn for the interface to show.</summary>
    internal IReadOnlyDictionary<RenderTexture, GpuPicture> Pictures => _textures.Pictures;

    public void Draw()
    {
        _frame++;
        (Triangles, HasFilledWindow) = (0, false);
        if (Clock.RealSinceStart - _lookedForChanges > 0.5)
        {
            _lookedForChanges = Clock.RealSinceStart;
            Bodies.ReloadChanged();
            ForgetUnused();
        }
        _textures.Frame = _frame;
        for (var i = 0; i < Camera.All.Count; i++)
        {
            var camera = Camera.All[i];
            var components = camera.SceneObject.Components;
            for (var k = 0; k < components.Count; k++)
                ListenerAt(k)?.BeforeRendering(camera);
            Render(camera, null, "");
            for (var k = 0; k < components.Count; k++)
                ListenerAt(k)?.AfterRendering(camera);

            ICameraListener? ListenerAt(int index) => components[index] is Behaviour { Enabled: true } behaviour ? behaviour as ICameraListener : null;
        }
        BindWindow();
    }

    public void Dispose()
    {
        if (Current == this)
            Current = null;
        foreach (var mesh in _meshes.Values)
            mesh.Dispose();
        _programs.Dispose();
        _buffer.Dispose();
        _textures.Dispose();
        _clouds.Dispose();
        _quads.Dispose();
        _view.Instances.Dispose();
        _shadows.Dispose();
        _smoother.Dispose();
        _bakedGround?.Dispose();
        _fill.Dispose();
    }

    protected override void Render(Camera camera, Shader? replacement, string tag)
    {
        _camera = camera;
        _viewNumber++;
        _view.Gather(camera, replacement, tag);
        AttachMaps();

        // The last drawing may have left this state as it needed it.
        Gl.ColorMask(true, true, true, true);
        Gl.Disable(EnableCap.ScissorTest);
        Gl.Enable(EnableCap.DepthTest);
        Gl.DepthMask(true);
        Gl.Enable(EnableCap.CullFace);
        if (replacement is null && Quality.ShadowSize > 0)
            DrawShadows();
        BakeGround();

        if (camera.Target is null)
            _buffer.Begin(camera.PixelSize);
        else
            _textures.Bind(camera.Target);
        var clear = camera.ClearColor;
        Gl.ClearColor(clear.R * clear.A, clear.G * clear.A, clear.B * clear.A, clear.A);
        Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        Gl.Disable(EnableCap.Blend);
        if (replacement is null)
            DrawSolids();
        else
        {
            DrawSurfaces(_view.Seen, Pass.Mask, IsFigure);
            _masked = _view.Seen.PartOf(camera);
        }
        Gl.Enable(EnableCap.Blend);
        if (replacement is null)
            DrawSeeThrough();
        if (camera.Target is not null)
        {
            if (replacement is null && _view.Seen.PartOf(camera) is { } part)
                _smoother.Smooth(camera.PixelSize, part);
            return;
        }
        if (Quality.SmoothsPicture)
            _smoother.Smooth(_buffer.Size, (Vector2.Zero, Vector2.One));
        _buffer.Resolve();
        if (!camera.Orthographic)
            DrawVignette();
        _buffer.Show();
        HasFilledWindow = true;
    }

    protected override void CopyNow(Texture? source, RenderTexture? target, Material? material, int pass)
    {
        if (target is null)
            BindWindow();
        else
            _textures.Bind(target);
        Gl.Disable(EnableCap.DepthTest);
        if (material is null || pass != OverlayPass)
            Gl.Disable(EnableCap.Blend);
        if (material is not null && pass is GrowPass or OverlayPass)
            ClipToMask(target is null ? Devices.ScreenSize : new(target.Width, target.Height), isNew: pass == GrowPass);
        var copy = _programs.Get(Pass.Copy, ShaderFeatures.None);
        copy.Use();
        copy.SetTexture("source", 0, _textures.Get(source));
        copy.Set("pass", material is null ? -1 : pass);
        copy.Set("texel", new Vector2(1f / (source?.Width ?? 1), 1f / (source?.Height ?? 1)));
        if (material is not null)
        {
            copy.SetTexture("scene", 5, _textures.Get(material.GetTexture("_SceneTex")));
            copy.SetTexture("mask", 6, _textures.Get(material.GetTexture("_MaskTex")));
            copy.Set("hasScene", material.GetTexture("_SceneTex") is null ? 0 : 1);
            copy.Set("tint", material.GetVector(ShaderProperty.Color));
            copy.Set("dilate", material.GetFloat("_Dilate"));
            copy.Set("blurSize", material.GetFloat("_BlurSize"));
        }
        _fill.Draw();
        Gl.Disable(EnableCap.ScissorTest);
        Gl.Enable(EnableCap.Blend);
    }

    /// <summary>Draws only around the outlined surfaces, so that the rest of the screen costs nothing.</summary>
    private void ClipToMask(Vector2 size, bool isNew)
    {
        var margin = new Vector2(12);
        var (low, high) = _masked is { } part ? (part.Low * size - margin, part.High * size + margin) : default;
        if (isNew)
        {
            Gl.ClearColor(0, 0, 0, 0);
            Gl.Clear(ClearBufferMask.ColorBufferBit);
        }
        Gl.Enable(EnableCap.ScissorTest);
        Gl.Scissor((int)low.X, (int)low.Y, (uint)MathF.Max(high.X - low.X, 0), (uint)MathF.Max(high.Y - low.Y, 0));
    }

    private static void BindWindow()
    {
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        Gl.Viewport(0, 0, (uint)Devices.ScreenSize.X, (uint)Devices.ScreenSize.Y);
    }

    private void DrawShadows()
    {
        _shadows.Begin(Quality.ShadowSize, _view.Area.GroundMiddle, _view.Area.GroundReach);
        // Both sides of a surface are drawn, as either may face the sun.
        Gl.Disable(EnableCap.CullFace);
        Gl.Disable(EnableCap.Blend);
        DrawSurfaces(_view.Casting, Pass.Shadow, static _ => true);
        Gl.Enable(EnableCap.CullFace);
        _shadows.Finish();
        GpuTextures.Attach(ShadowSlot, _shadows.Texture);
    }

    private void BakeGround()
    {
        var map = Quality.WorldScale < 1 ? Ground.Current?.Map : null;
        if (map != _bakedGround?.Map)
        {
            _bakedGround?.Dispose();
            _bakedGround = map is null ? null : new(map, _fill, () => Use(Pass.Bake, ShaderFeatures.Detail).Set("quality", Quality.Names.Count - 1));
        }
        if (_bakedGround is not null)
            GpuTextures.Attach(BakedGroundSlot, _bakedGround.Texture);
    }

    private void DrawSolids()
    {
        // A software renderer paints the ground while it still processes the vertices of what stands there.
        var isPaintedMeanwhile = OpenGl.IsSoftware && _bakedGround is not null;
        if (isPaintedMeanwhile)
        {
            DrawGround();
            Gl.Flush();
        }
        if (_camera.CloseUp)
            DrawSurfaces(_view.Seen, Pass.CloseUp, IsSkinnedFigure);
        DrawSurfaces(_view.Seen, Pass.Body, _camera.CloseUp ? IsRigidFigure : IsFigure);
        if (isPaintedMeanwhile)
            Gl.Flush();
        // The outline is the surface once more, enlarged and seen from inside, so that only its rim shows.
        Gl.CullFace(TriangleFace.Front);
        DrawSurfaces(_view.Seen, Pass.Ink, static batch => IsFigure(batch) && batch.Ink >= Quality.FinestInk);
        Gl.CullFace(TriangleFace.Back);
        Gl.Disable(EnableCap.CullFace);
        DrawSurfaces(_view.Seen, Pass.Grass, IsGrass, Quality.GrassDensity);
        Gl.Enable(EnableCap.CullFace);
        // The ground comes last, because it is expensive to paint and only fills the pixels that the others leave.
        if (!isPaintedMeanwhile)
            DrawGround();
    }

    private void DrawGround() => DrawSurfaces(_view.Seen, _bakedGround is null ? Pass.Ground : Pass.BakedGround, IsGround);

    private void DrawSeeThrough()
    {
        Gl.DepthMask(false);
        Gl.Disable(EnableCap.CullFace);
        if (Ground.Current is { Water: { } surface } ground && (_camera.LayerMask >> ground.SceneObject.Layer & 1) != 0)
        {
            BlendBy(BlendingFactor.SrcAlpha);
            var water = Use(Pass.Water, ShaderFeatures.None);
            var flow = ground.SharedMaterial!.GetVector(ShaderProperty.Direction);
            water.Set("flow", new Vector2(flow.X, flow.Y));
            water.Set("shift", ground.SharedMaterial.TextureOffset);
            water.Set("level", ground.WaterLevel);
            MeshOf(surface).Draw(instances: 1);
        }
        BlendBy(BlendingFactor.One);
        _quads.Draw(_view.Quads, _useQuadProgram, _textures);
        DrawSurfaces(_view.Seen, Pass.Field, IsField);
        BlendBy(BlendingFactor.SrcAlpha);
        Gl.Enable(EnableCap.CullFace);
        Gl.DepthMask(true);
    }

    private void DrawVignette()
    {
        Gl.Disable(EnableCap.DepthTest);
        BlendBy(BlendingFactor.DstColor);
        _programs.Get(Pass.Vignette, ShaderFeatures.None).Use();
        _fill.Draw();
        BlendBy(BlendingFactor.SrcAlpha);
        Gl.Enable(EnableCap.DepthTest);
    }

    private void DrawSurfaces(SurfaceList surfaces, Pass pass, Func<Batch, bool> includes, float fraction = 1)
    {
        foreach (var batch in surfaces.Batches)
        {
            if (!includes(batch))
                continue;
            var program = Use(pass, batch.Features);
            program.Set("first", batch.First);
            program.Set("matCapShare", batch.MatCap is null ? 0 : batch.Shader == Shader.Highlight ? 0.85f : 0.5f);
            if (batch.MatCap is not null)
                program.SetTexture("matCap", 0, _textures.Get(batch.MatCap));
            var mesh = MeshOf(batch.Mesh);
            mesh.Draw(batch.Count, fraction);
            Triangles += (long)(mesh.Triangles * fraction) * batch.Count;
        }
    }

    private void AttachMaps()
    {
        GpuTextures.Attach(InstanceSlot, _view.Instances.Upload());
        GpuTextures.Attach(CloudSlot, _clouds.Texture);
        if (FogOfWar.IsVisible)
            GpuTextures.Attach(FogSlot, _textures.Get(FogOfWar.Map));
        if (Ground.Current is { } ground)
            GpuTextures.Attach(GroundSlot, _textures.Get(ground.Map.Texture));
    }

    private GpuProgram Use(Pass pass, ShaderFeatures features, int quadKind = 0)
    {
        var hasFog = FogOfWar.IsVisible && GpuPrograms.ShaderOf(pass).MaximumDetail >= FogDetail;
        features |= (hasFog ? ShaderFeatures.Fog : 0) | (Quality.ShadowSize > 0 ? ShaderFeatures.Shadows : 0) | (Quality.Level > 0 ? ShaderFeatures.Detail : 0);
        var program = _programs.Get(pass, features, quadKind);
        program.Use();
        if (program.PreparedView != _viewNumber)
            Prepare(program, pass, hasFog);
        return program;
    }

    private void Prepare(GpuProgram program, Pass pass, bool hasFog)
    {
        program.PreparedView = _viewNumber;
        program.Set("camera", _camera.View * _camera.Projection);
        program.Set("eye", new Vector4(_camera.Transform.Position, (float)(Clock.Now % 3600)));
        program.Set("sun", Sun.Direction);
        program.Set("sunlight", Rgb(Sun.Light));
        program.Set("shade", Rgb(Sun.Shade));
        // There is no haze in a view from straight above, as on a map, where nothing lies in the distance.
        program.Set("haze", new Vector4(Rgb(Sun.Haze), _camera.Orthographic ? 0 : 1));
        program.Set("wind", Sun.Wind);
        program.Set("quality", Quality.Level);
        program.Set("shadowArea", new Vector4(_shadows.Area, Quality.ShadowSize > 0 ? 1 : 0));
        program.Set("fogArea", new Vector3(FogOfWar.Area, hasFog ? 1 : 0));
        program.Set("feet", _view.Feet);
        program.Set("walkers", _view.Walkers);
        program.Set("instances", InstanceSlot);
        program.Set("shadowMap", ShadowSlot);
        program.Set("groundMap", GroundSlot);
        program.Set("bakedGround", BakedGroundSlot);
        program.Set("fogMap", FogSlot);
        program.Set("cloudMap", CloudSlot);
        if (Ground.Current is { } ground)
            program.Set("groundSize", ground.Map.Size);
        if (pass == Pass.Ink)
            program.Set("grow", 0.0019f * _camera.FieldOfView / 42 * 1080 / _camera.PixelSize.Y);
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

    // Frees the memory of what no scene has shown for a while.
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
}
