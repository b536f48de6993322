using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>
/// What one camera sees, sorted and written out for the graphics card. Needs no window: it is all the processor's work
/// for a frame.
/// </summary>
public sealed class SceneView
{
    // The meshes that cast shadows may be coarser, because a blurred shadow shows no detail.
    private const float ShadowCoarseness = 3;

    // Pixels by which a mesh in a close-up may deviate at any quality. With more, a face's eyes fall apart.
    private const float CloseUpTolerance = 0.5f;

    private readonly Vector4[] _feet = new Vector4[24];

    public SceneView()
    {
        Seen = new SurfaceList(Instances);
        Casting = new SurfaceList(Instances);
        SeeThrough = new SeeThroughList(Quads);
    }

    internal ViewArea Area { get; private set; }
    internal InstanceData Instances { get; } = new();
    internal SurfaceList Seen { get; }
    internal SurfaceList Casting { get; }
    internal QuadData Quads { get; } = new();
    internal SeeThroughList SeeThrough { get; }

    /// <summary>Where characters stand on the ground, with the radius in which grass and water make way for them.</summary>
    internal Vector4[] Feet => _feet;
    internal int Walkers { get; private set; }

    /// <summary>With a replacement shader, keeps only the surfaces that have that shader's value of the tag.</summary>
    public void Gather(Camera camera, Shader? replacement = null, string tag = "")
    {
        var area = new ViewArea(camera, camera.Target is null ? Quality.WorldScale : 1);
        Area = area;
        Instances.Clear();
        Seen.Clear();
        Casting.Clear();
        SeeThrough.Begin(camera);
        for (var i = 0; i < Renderer.All.Count; i++)
        {
            var renderer = Renderer.All[i];
            if ((camera.LayerMask >> renderer.SceneObject.Layer & 1) != 0)
                Add(renderer, area, camera.CloseUp);
        }
        if (replacement is not null)
        {
            Seen.Keep(tag, replacement.TagValue(tag));
            SeeThrough.Begin(camera);
        }
        if (Quality.ShadowSize == 0)
            Casting.DropShadows(SeeThrough);
        Seen.Write();
        Casting.Write();
        SeeThrough.Write();
        FindWalkers(area);
    }

    private void Add(Renderer renderer, in ViewArea area, bool isCloseUp)
    {
        var bounds = renderer.Bounds;
        var seen = area.Sees(bounds);
        if (renderer is not MeshRenderer surface)
        {
            if (seen)
                SeeThrough.Add(renderer, bounds);
            return;
        }
        if (surface.Mesh is null)
            return;
        var casts = surface.CastsShadow && area.ShadowReaches(bounds);
        if (!seen && !casts)
            return;
        var scale = surface.Transform.WorldScale;
        var pixels = surface is not SkinnedMeshRenderer ? Quality.LandTolerance
            : isCloseUp ? MathF.Min(Quality.Tolerance, CloseUpTolerance) : Quality.Tolerance;
        var tolerance = pixels * area.PixelAt(bounds) / MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
        if (seen)
            Seen.Add(surface, tolerance);
        if (casts)
            Casting.Add(surface, tolerance * ShadowCoarseness);
    }

    private void FindWalkers(in ViewArea area)
    {
        Walkers = 0;
        for (var i = 0; i < Tread.All.Count && Walkers < _feet.Length; i++)
        {
            var place = Tread.All[i].Transform.Position;
            if (area.Sees(new(place, new(4))))
                _feet[Walkers++] = new(place.X, place.Z, Tread.All[i].Radius, 0);
        }
    }
}
