namespace Thornmaw.Engine;

/// <summary>A named tree of objects that is loaded and unloaded as one.</summary>
public sealed class Scene(string name)
{
    private readonly List<SceneObject> _roots = [];

    public string Name { get; } = name;

    /// <summary>False until every object has been created and enabled.</summary>
    public bool IsLoaded { get; internal set; }

    public IReadOnlyList<SceneObject> Roots => _roots;

    internal int IndexOfRoot(SceneObject root) => _roots.IndexOf(root);

    internal void AddRoot(SceneObject root)
    {
        _roots.Add(root);
        root.Transform.SetScene(this);
    }

    internal void RemoveRoot(SceneObject root) => _roots.Remove(root);

    internal void MoveRoot(SceneObject root, int index)
    {
        _roots.Remove(root);
        _roots.Insert(Math.Clamp(index, 0, _roots.Count), root);
    }

    internal void Close()
    {
        IsLoaded = false;
        while (_roots.Count > 0) _roots[^1].Destroy();
    }
}
