namespace Thornmaw.Engine;

/// <summary>A named tree of objects that is loaded and unloaded as one.</summary>
public sealed class Scene(string name)
{
    private readonly List<SceneObject> _roots = [];

    public string Name { get; } = name;

    /// <summary>False until every object has been created and enabled, and again when the scene is closed.</summary>
    public bool IsLoaded { get; internal set; }

    /// <summary>Empty until the scene is activated.</summary>
    public IReadOnlyList<SceneObject> Roots => IsRunning ? _roots : [];

    /// <summary>Whether hooks run for the scene's objects: false before the scene is activated, and for templates.</summary>
    internal bool IsRunning { get; private set; }

    /// <summary>Where templates live: nothing in it ever runs.</summary>
    internal static Scene Templates { get; } = new("Templates");

    internal static Scene OpenEmpty(string name) => new(name) { IsRunning = true, IsLoaded = true };

    public override string ToString() => $"Scene '{Name}'";

    /// <summary>Runs the hooks of everything in the scene; all of it can be found from the first hook on.</summary>
    internal void Activate()
    {
        IsRunning = true;
        var roots = _roots.ToArray();
        foreach (var root in roots)
            root.MarkActive(true);
        foreach (var root in roots)
            root.Wake();
        IsLoaded = true;
    }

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
        while (_roots.Count > 0)
        {
            var root = _roots[^1];
            root.Destroy();
            // A root that is being destroyed right now, further up the call stack, removes itself later.
            _roots.Remove(root);
        }
    }
}
