using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>A way to draw, with a pair of shader files of its own.</summary>
internal enum Pass { Body, CloseUp, Ink, Shadow, Field, Grass, Ground, Bake, BakedGround, Water, Quad, Vignette, Mask, Copy }

/// <summary>
/// The world's shader programs. A graphics card skips the branches that it does not take, so it gets one program for
/// each pass, ahead of time. A software renderer pays for every branch in every pixel: it gets one for each set of
/// features, when first needed.
/// </summary>
internal sealed class GpuPrograms : IDisposable
{
    private readonly Dictionary<(Pass, ShaderFeatures, int QuadKind), GpuProgram> _known = [];

    public GpuPrograms()
    {
        if (OpenGl.IsSoftware)
            return;
        foreach (var pass in Enum.GetValues<Pass>())
            Get(pass, ShaderFeatures.All);
    }

    /// <summary>The shader by which materials ask for a pass.</summary>
    public static Shader ShaderOf(Pass pass) => pass switch
    {
        Pass.Field => Shader.Field,
        Pass.Grass => Shader.Grass,
        Pass.Ground or Pass.BakedGround => Shader.Ground,
        Pass.Water => Shader.Water,
        Pass.Quad => Shader.Blend,
        Pass.Mask => Shader.OutlineMask,
        Pass.Copy => Shader.Outline,
        _ => Shader.Body,
    };

    public GpuProgram Get(Pass pass, ShaderFeatures features, int quadKind = 0)
    {
        if (!OpenGl.IsSoftware)
            (features, quadKind) = (ShaderFeatures.All, 0);
        if (!_known.TryGetValue((pass, features, quadKind), out var program))
            _known[(pass, features, quadKind)] = program = Compile(pass, features, quadKind);
        return program;
    }

    public void Dispose()
    {
        foreach (var program in _known.Values)
            program.Dispose();
    }

    private static GpuProgram Compile(Pass pass, ShaderFeatures features, int quadKind) => pass switch
    {
        Pass.Body => new("body.vert", "body.frag", features),
        Pass.CloseUp => new("body.vert", "body.frag", features, "CLOSE_UP"),
        Pass.Ink => new("body.vert", "ink.frag", features),
        Pass.Shadow => new("body.vert", "shadow.frag", features, "SHADOW"),
        Pass.Field => new("body.vert", "field.frag", features),
        Pass.Grass => new("body.vert", "grass.frag", features, "GRASS"),
        Pass.Ground => new("body.vert", "ground.frag", features),
        Pass.Bake => new("fill.vert", "ground.frag", features, "BAKE"),
        Pass.BakedGround => new("body.vert", "ground.frag", features, "BAKED"),
        Pass.Water => new("water.vert", "water.frag", features),
        Pass.Quad => new("quad.vert", "quad.frag", features, OpenGl.IsSoftware ? [.. QuadKinds.Defines, $"KIND {quadKind}"] : QuadKinds.Defines),
        Pass.Vignette => new("fill.vert", "vignette.frag", features),
        Pass.Mask => new("body.vert", "mask.frag", features),
        _ => new("fill.vert", "copy.frag", features),
    };
}
