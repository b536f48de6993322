using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Shows a body whose surface follows its bones.</summary>
public sealed class SkinnedMeshRenderer : MeshRenderer
{
    /// <summary>The pose; an animator on the same object sets it.</summary>
    public Skeleton? Skeleton { get; private set; }

    // Limbs reach out of the rest pose's box.
    public override Bounds Bounds
    {
        get
        {
            var rest = base.Bounds;
            return rest with { Size = rest.Size + new Vector3(MathF.Max(rest.Size.X, MathF.Max(rest.Size.Y, rest.Size.Z)) * 0.4f) };
        }
    }

    internal override (Vector3 Place, Vector3 Normal) SurfacePoint(int index)
    {
        if (Skeleton is null)
            return base.SurfacePoint(index);
        ref readonly var vertex = ref RoughMesh!.Vertices[index];
        var (place, normal) = (Skeleton.Carry(vertex.Position, vertex.Bone0), Vector3.Transform(vertex.Normal, Skeleton.RotationOf(vertex.Bone0)));
        return (Transform.TransformPoint(place), Vector3.Transform(normal, Transform.Rotation));
    }

    public override void Show(Body body, string skin = "")
    {
        base.Show(body, skin);
        Skeleton = new Skeleton(body);
        SceneObject.GetComponentInParent<Animator>()?.Rebind();
    }

    // The body's file may have been replaced by one with other bones while this renderer was off.
    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (Body is not null && Skeleton!.Turns.Length != Body.Bones.Count)
            Show(Body, Skin);
    }
}
