namespace Thornmaw.Engine;

/// <summary>
/// Keeps its object on a bone or point of the body above it, so that effects and held items move along. Runs after the animators
/// and before late frames.
/// </summary>
public sealed class BonePoint : Behaviour
{
    private static readonly List<BonePoint> Attached = [];

    private SkinnedMeshRenderer? _renderer;
    private Body? _body;
    private int _index = -1;

    /// <summary>The bone's or point's name in the body file.</summary>
    [Stored]
    public string Bone
    {
        get;
        set => (field, _body) = (value, null);
    } = "";

    internal static void FollowAll()
    {
        for (var i = 0; i < Attached.Count; i++)
            Attached[i].Follow();
    }

    internal static void Reset() => Attached.Clear();

    protected override void OnEnabled()
    {
        Attached.Add(this);
        Follow();
    }

    protected override void OnDisabled() => Attached.Remove(this);

    private void Follow()
    {
        if (!_renderer.IsAlive())
            _renderer = FindBody();
        if (_renderer?.Skeleton is not { } skeleton)
            return;
        if (_body != skeleton.Body)
        {
            _body = skeleton.Body;
            _index = _body.BoneIndex(Bone);
            if (_index < 0)
                Log.Warning($"The body '{_body.Name}' has no bone or point '{Bone}' for '{Name}'.", this);
        }
        if (_index < 0)
            return;
        Transform.Position = _renderer.Transform.TransformPoint(skeleton.PlaceOf(_index));
        Transform.Rotation = _renderer.Transform.Rotation * skeleton.RotationOf(_index);
    }

    // The body may be beside the object, below the same parent.
    private SkinnedMeshRenderer? FindBody()
    {
        for (var node = Transform.Parent; node is not null; node = node.Parent)
            if (node.SceneObject.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true) is { } found)
                return found;
        return null;
    }
}
