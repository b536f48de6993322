namespace Thornmaw.Engine;

/// <summary>Something that cameras see. It holds state only; the window draws everything in <see cref="All"/>.</summary>
public abstract class Renderer : Behaviour
{
    private static readonly List<Renderer> Shown = [];

    private Material[] _materials = [];
    private bool _own;
    private int _index = -1;

    /// <summary>Every renderer that is switched on, in no particular order.</summary>
    public static IReadOnlyList<Renderer> All => Shown;

    public abstract Bounds Bounds { get; }

    [Stored] public bool CastsShadow { get; set; } = true;

    /// <summary>The materials as they are, shared with others.</summary>
    [Stored]
    public Material[] SharedMaterials
    {
        get => _materials;
        set => (_materials, _own) = (value, false);
    }

    public Material? SharedMaterial
    {
        get => _materials.Length > 0 ? _materials[0] : null;
        set => SharedMaterials = value is null ? [] : [value];
    }

    /// <summary>This renderer's own materials: copied on first use, so that changes concern nobody else.</summary>
    public Material[] Materials
    {
        get
        {
            if (!_own)
                _materials = Array.ConvertAll(_materials, static shared => new Material(shared));
            _own = true;
            return _materials;
        }
    }

    public Material Material => Materials.Length > 0 ? _materials[0] : throw new InvalidOperationException($"'{Name}' has no material.");

    internal static void Reset() => Shown.Clear();

    protected override void OnEnabled()
    {
        _index = Shown.Count;
        Shown.Add(this);
    }

    protected override void OnDisabled()
    {
        if (_index < 0 || _index >= Shown.Count || Shown[_index] != this)
            return;
        var last = Shown[^1];
        Shown[_index] = last;
        last._index = _index;
        Shown.RemoveAt(Shown.Count - 1);
        _index = -1;
    }
}
