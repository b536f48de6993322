namespace Thornmaw.Engine;

/// <summary>A sculpted body: its surface, its bones and the colours it can wear.</summary>
public sealed class Body : DataAsset
{
    private readonly Dictionary<string, Swatch[]> _skins;

    internal Body(string name, BodyPlan plan, Mesh mesh)
    {
        Name = name;
        Mesh = mesh;
        Bones = [.. plan.Bones];
        Swatches = [.. plan.Swatches];
        _skins = plan.Skins;
    }

    public Mesh Mesh { get; }

    /// <summary>Parents come before their children.</summary>
    public IReadOnlyList<Bone> Bones { get; private set; }

    public IReadOnlyList<Swatch> Swatches { get; private set; }

    public IEnumerable<string> Skins => _skins.Keys;

    /// <summary>The colours of a skin; an empty or unknown name gives the body's own.</summary>
    public IReadOnlyList<Swatch> ColoursOf(string skin) => _skins.TryGetValue(skin, out var colours) ? colours : Swatches;

    public int BoneIndex(string name)
    {
        for (var i = 0; i < Bones.Count; i++)
            if (Bones[i].Name == name)
                return i;
        return -1;
    }

    internal void Become(Body other)
    {
        Bones = other.Bones;
        Swatches = other.Swatches;
        _skins.Clear();
        foreach (var (name, colours) in other._skins)
            _skins[name] = colours;
        Mesh.Replace(other.Mesh.Vertices, other.Mesh.Indices);
        Mesh.Coarse = other.Mesh.Coarse;
    }
}
