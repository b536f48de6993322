using System.Numerics;
using System.Runtime.InteropServices;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>Surfaces to be drawn, gathered so that all of one shape and shader take one instanced draw call.</summary>
internal sealed class SurfaceList(InstanceData data)
{
    private static readonly Comparison<(MeshRenderer Renderer, Mesh Mesh)> ByShape = static (a, b) =>
    {
        var order = a.Renderer.SharedMaterial!.Shader.InstanceId.CompareTo(b.Renderer.SharedMaterial!.Shader.InstanceId);
        return order != 0 ? order : a.Mesh.InstanceId.CompareTo(b.Mesh.InstanceId);
    };

    private readonly List<(MeshRenderer Renderer, Mesh Mesh)> _renderers = [];
    private readonly List<Batch> _batches = [];

    public ReadOnlySpan<Batch> Batches => CollectionsMarshal.AsSpan(_batches);

    public void Clear()
    {
        _renderers.Clear();
        _batches.Clear();
    }

    /// <param name="tolerance">Metres by which the mesh may deviate without anybody seeing it.</param>
    public void Add(MeshRenderer renderer, float tolerance)
    {
        if (renderer.SharedMaterial is not null)
            _renderers.Add((renderer, renderer.Mesh!.Within(tolerance)));
    }

    /// <summary>Keeps only the surfaces whose material has this value of a tag.</summary>
    public void Keep(string tag, string value) => _renderers.RemoveAll(surface => surface.Renderer.SharedMaterial!.GetTag(tag) != value);

    /// <summary>The part of the camera's picture that the surfaces can cover, from 0 to 1 each way; null without any.</summary>
    public (Vector2 Low, Vector2 High)? PartOf(Camera camera)
    {
        if (_renderers.Count == 0)
            return null;
        var (low, high) = (Vector2.One, Vector2.Zero);
        foreach (var (renderer, _) in _renderers)
        {
            for (var corner = 0; corner < 8; corner++)
            {
                var aside = new Vector3((corner & 1) - 0.5f, (corner >> 1 & 1) - 0.5f, (corner >> 2) - 0.5f);
                var place = camera.WorldToViewport(renderer.Bounds.Center + renderer.Bounds.Size * aside);
                (low, high) = (Vector2.Min(low, new(place.X, place.Y)), Vector2.Max(high, new(place.X, place.Y)));
            }
        }
        return (Vector2.Clamp(low, Vector2.Zero, Vector2.One), Vector2.Clamp(high, Vector2.Zero, Vector2.One));
    }

    /// <summary>Puts a dark spot below each thing that would throw a shadow, and empties the list.</summary>
    public void DropShadows(SeeThroughList marks)
    {
        foreach (var (renderer, _) in _renderers)
            if (renderer is not Brush)
                marks.AddSpot(renderer.Bounds);
        _renderers.Clear();
    }

    /// <summary>Sorts the surfaces and writes their transforms, colours and bones.</summary>
    public void Write()
    {
        _renderers.Sort(ByShape);
        foreach (var (renderer, mesh) in _renderers)
        {
            var material = renderer.SharedMaterial!;
            var matCap = material.GetTexture(ShaderProperty.MatCap);
            var (palette, bones) = (data.PaletteOf(material.Palette ?? renderer.Body?.Swatches), BonesOf(renderer));
            var matrix = renderer.Transform.LocalToWorld;
            var offset = data.Add([
                new(matrix.M11, matrix.M21, matrix.M31, matrix.M41),
                new(matrix.M12, matrix.M22, matrix.M32, matrix.M42),
                new(matrix.M13, matrix.M23, matrix.M33, matrix.M43),
                material.GetVector(ShaderProperty.Color),
                new(material.GetFloat(ShaderProperty.Brightness), material.Ink, bones, palette)]);
            var features = (bones >= 0 ? ShaderFeatures.Skinned : 0) | (matCap is null ? 0 : ShaderFeatures.MatCap)
                | (material.GetVector(ShaderProperty.Color).W < 1 ? ShaderFeatures.Crumbling : 0);
            var last = _batches.Count - 1;
            if (last >= 0 && _batches[last] is var batch && batch.Mesh == mesh && batch.Shader == material.Shader
                && batch.MatCap == matCap && batch.Ink == material.Ink && batch.Features == features && batch.First + batch.Count * 5 == offset)
                _batches[last] = batch with { Count = batch.Count + 1 };
            else
                _batches.Add(new(mesh, material.Shader, matCap, material.Ink, features, offset, 1));
        }
    }

    private int BonesOf(MeshRenderer renderer) =>
        renderer is SkinnedMeshRenderer { Skeleton: { } skeleton } ? data.BonesOf(skeleton) : -1;

    internal readonly record struct Batch(Mesh Mesh, Shader Shader, Texture? MatCap, float Ink, ShaderFeatures Features, int First, int Count)
    {
        public bool IsSkinned => (Features & ShaderFeatures.Skinned) != 0;
    }
}
