using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Place of an object and its position in the tree. x is right, y up, z forward. Matrices multiply row vectors, as
/// everywhere in System.Numerics.
/// </summary>
public class Transform : Component
{
    private readonly List<Transform> _children = [];
    private Vector3 _localPosition;
    private Quaternion _localRotation = Quaternion.Identity;
    private Vector3 _localScale = Vector3.One;
    private Matrix4x4 _localToWorld = Matrix4x4.Identity;
    private bool _moved = true;

    public Transform? Parent { get; private set; }

    public IReadOnlyList<Transform> Children => _children;

    [Stored]
    public Vector3 LocalPosition
    {
        get
        {
            Place();
            return _localPosition;
        }
        set
        {
            if (LocalPosition == value)
                return;
            _localPosition = value;
            OnPlaced(value);
            MarkMoved();
        }
    }

    [Stored]
    public Quaternion LocalRotation
    {
        get => _localRotation;
        set => Change(ref _localRotation, value);
    }

    [Stored]
    public Vector3 LocalScale
    {
        get => _localScale;
        set => Change(ref _localScale, value);
    }

    public Matrix4x4 LocalToWorld
    {
        get
        {
            if (!_moved)
                return _localToWorld;
            Place();
            var local = Matrix4x4.CreateScale(_localScale) * Matrix4x4.CreateFromQuaternion(_localRotation);
            local.Translation = _localPosition;
            _localToWorld = Parent is null ? local : local * Parent.LocalToWorld;
            _moved = false;
            return _localToWorld;
        }
    }

    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out var inverse) ? inverse : Matrix4x4.Identity;

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = Parent is null ? value : Vector3.Transform(value, Parent.WorldToLocal);
    }

    public Quaternion Rotation
    {
        get => Parent is null ? _localRotation : Quaternion.Normalize(Parent.Rotation * _localRotation);
        set => LocalRotation = Parent is null ? value : Quaternion.Normalize(Quaternion.Inverse(Parent.Rotation) * value);
    }

    /// <summary>Scale of the whole chain; exact as long as no parent combines a rotation with an uneven scale.</summary>
    public Vector3 WorldScale => Parent is null ? _localScale : _localScale * Parent.WorldScale;

    /// <summary>Degrees around x, y and z; see <see cref="Rotations.Euler(Vector3)"/>.</summary>
    public Vector3 LocalAngles
    {
        get => LocalRotation.ToEuler();
        set => LocalRotation = Rotations.Euler(value);
    }

    public Vector3 Angles
    {
        get => Rotation.ToEuler();
        set => Rotation = Rotations.Euler(value);
    }

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    public int SiblingIndex
    {
        get => Parent is null ? SceneObject.Scene.IndexOfRoot(SceneObject) : Parent._children.IndexOf(this);
        set
        {
            if (Parent is null)
            {
                SceneObject.Scene.MoveRoot(SceneObject, value);
                return;
            }
            Parent._children.Remove(this);
            Parent._children.Insert(Math.Clamp(value, 0, Parent._children.Count), this);
            OnReordered();
        }
    }

    /// <summary>The topmost transform above this one, or itself.</summary>
    public Transform Root => Parent?.Root ?? this;

    public void MoveToEnd() => SiblingIndex = int.MaxValue;

    public bool IsBelow(Transform other)
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node == other)
                return true;
        return false;
    }

    public void SetParent(Transform? parent, bool keepWorldPlace = true)
    {
        if (parent == Parent && SceneObject.Scene is not null)
            return;
        if (parent is not null && parent.IsBelow(this))
            throw new InvalidOperationException($"'{Name}' cannot be put below itself.");
        var (position, rotation, scale) = (Position, Rotation, WorldScale);
        BeforeParentChange();
        var scene = parent?.SceneObject.Scene ?? SceneObject.Scene ?? Scenes.Active;
        Detach();
        SceneObject.Scene?.RemoveRoot(SceneObject);
        Parent = parent;
        if (parent is null)
            scene.AddRoot(SceneObject);
        else
        {
            parent._children.Add(this);
            SetScene(scene);
        }
        MarkMoved();
        if (keepWorldPlace)
        {
            Position = position;
            Rotation = rotation;
            var above = parent?.WorldScale ?? Vector3.One;
            LocalScale = new Vector3(Part(scale.X, above.X), Part(scale.Y, above.Y), Part(scale.Z, above.Z));
        }
        SceneObject.RefreshActivity();
        AfterParentChange();

        static float Part(float whole, float above) => above == 0 ? 0 : whole / above;
    }

    /// <summary>The direct child of that name, or nothing. "A/B" walks down.</summary>
    public Transform? Find(string path)
    {
        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        foreach (var child in _children)
            if (child.Name == name)
                return slash < 0 ? child : child.Find(path[(slash + 1)..]);
        return null;
    }

    public Vector3 TransformPoint(Vector3 local) => Vector3.Transform(local, LocalToWorld);

    public Vector3 InverseTransformPoint(Vector3 world) => Vector3.Transform(world, WorldToLocal);

    internal virtual void OnActiveChanged() { }

    private protected virtual void BeforeParentChange() { }

    private protected virtual void AfterParentChange() { }

    /// <summary>Brings the local position up to date, for transforms that work it out from something else.</summary>
    private protected virtual void Place() { }

    private protected void PlaceAt(Vector2 localPosition) => _localPosition = new(localPosition, _localPosition.Z);

    /// <summary>Runs after the local position has been set.</summary>
    private protected virtual void OnPlaced(Vector3 localPosition) { }

    /// <summary>The world position may have changed, through this transform or one above it.</summary>
    private protected virtual void OnMoved() { }

    private protected virtual void OnReordered() { }

    // Code that sets the same value in every frame must not cause a new layout or drawing each time.
    private protected void Change<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        MarkMoved();
    }

    private protected void MarkMoved()
    {
        OnMoved();
        if (_moved && _children.Count == 0)
            return;
        _moved = true;
        foreach (var child in _children)
            child.MarkMoved();
    }

    internal void SetScene(Scene scene)
    {
        SceneObject.Scene = scene;
        foreach (var child in _children)
            child.SetScene(scene);
    }

    /// <summary>Sets the parent of a new object, which has no world position to keep and nobody to tell.</summary>
    internal void PutBelow(Transform parent)
    {
        Parent = parent;
        parent._children.Add(this);
        MarkMoved();
        if (parent.SceneObject.Scene is { } scene)
            SetScene(scene);
    }

    internal void Detach()
    {
        Parent?._children.Remove(this);
        Parent = null;
    }

    // A rectangle takes the place of the plain transform that the object was born with.
    internal void Replace(Transform old)
    {
        (_localPosition, _localRotation, _localScale) = (old._localPosition, old._localRotation, old._localScale);
        Parent = old.Parent;
        if (Parent is not null)
            Parent._children[Parent._children.IndexOf(old)] = this;
        foreach (var child in old._children)
        {
            child.Parent = this;
            _children.Add(child);
        }
        old._children.Clear();
        old.Parent = null;
        old.MarkDestroyed();
        if (_localPosition != Vector3.Zero)
            OnPlaced(_localPosition);
        MarkMoved();
        OnActiveChanged();
    }
}
