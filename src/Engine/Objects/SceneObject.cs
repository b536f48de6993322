namespace Thornmaw.Engine;

/// <summary>A node of a scene: a name, a place and a list of components.</summary>
public sealed class SceneObject : EngineObject
{
    private readonly List<Component> _components = [];
    private bool _activeSelf;
    private bool _dying;

    /// <summary>Creates an active object, as a root of the active scene or below a parent.</summary>
    public SceneObject(string name, Transform? parent = null) : this(name, parent, active: true) { }

    /// <summary>With <paramref name="active"/> false, no hook runs before <see cref="SetActive"/>.</summary>
    public SceneObject(string name, Transform? parent, bool active)
    {
        Name = name;
        Transform = new Transform();
        Transform.Attach(this);
        _components.Add(Transform);
        if (parent.IsAlive()) Transform.SetParent(parent, keepWorldPlace: false);
        else Scenes.Active.AddRoot(this);
        if (active) SetActive(true);
    }

    public string Tag { get; set; } = "";

    /// <summary>Drawing layer 0..31, compared with a camera's mask.</summary>
    public int Layer { get; set; }

    public Transform Transform { get; private set; }

    public RectTransform? RectTransform => Transform as RectTransform;

    /// <summary>The scene that holds the object's root.</summary>
    public Scene Scene { get; internal set; } = null!;

    /// <summary>The object's own switch.</summary>
    public bool ActiveSelf => _activeSelf;

    /// <summary>True when the object and everything above it is switched on.</summary>
    public bool ActiveInHierarchy { get; private set; }

    public IReadOnlyList<Component> Components => _components;

    /// <summary>Runs created and enabled hooks (or disabled hooks) below before it returns, parents first.</summary>
    public void SetActive(bool active)
    {
        if (_activeSelf == active || IsDestroyed) return;
        _activeSelf = active;
        RefreshActivity();
    }

    /// <summary>Keeps the object when another scene replaces its own.</summary>
    public void KeepAcrossScenes()
    {
        if (Transform.Parent is not null) Transform.SetParent(null);
        Scenes.Move(this, Scenes.Persistent);
    }

    public T AddComponent<T>() where T : Component, new() => (T)Add(new T());

    public Component AddComponent(Type type) =>
        typeof(Component).IsAssignableFrom(type) && !type.IsAbstract
            ? Add((Component)Activator.CreateInstance(type)!)
            : throw new ArgumentException($"{type.Name} is not a component that can be created.", nameof(type));

    /// <summary>The first component of a class or interface, or nothing.</summary>
    public T? GetComponent<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T found) return found;
        return null;
    }

    public Component? GetComponent(Type type)
    {
        foreach (var component in _components)
            if (type.IsInstanceOfType(component)) return component;
        return null;
    }

    public T GetOrAddComponent<T>() where T : Component, new() => GetComponent<T>() ?? AddComponent<T>();

    public void GetComponents<T>(List<T> found) where T : class
    {
        foreach (var component in _components)
            if (component is T match) found.Add(match);
    }

    public List<T> GetComponents<T>() where T : class
    {
        var found = new List<T>();
        GetComponents(found);
        return found;
    }

    /// <summary>Searches this object first, then everything below, depth first.</summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return null;
        if (GetComponent<T>() is { } own) return own;
        foreach (var child in Transform.Children)
            if (child.SceneObject.GetComponentInChildren<T>(includeInactive) is { } found) return found;
        return null;
    }

    public void GetComponentsInChildren<T>(List<T> found, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return;
        GetComponents(found);
        foreach (var child in Transform.Children) child.SceneObject.GetComponentsInChildren(found, includeInactive);
    }

    public List<T> GetComponentsInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        GetComponentsInChildren(found, includeInactive);
        return found;
    }

    /// <summary>The nearest one upwards, starting with this object.</summary>
    public T? GetComponentInParent<T>() where T : class
    {
        for (var node = Transform; node is not null; node = node.Parent)
            if (node.SceneObject.GetComponent<T>() is { } found) return found;
        return null;
    }

    internal void RefreshActivity()
    {
        var active = !_dying && _activeSelf && (Transform.Parent?.SceneObject.ActiveInHierarchy ?? true);
        if (active == ActiveInHierarchy) return;
        if (active)
        {
            ActiveInHierarchy = true;
            // Hooks may add components, switch the object off again or destroy it.
            for (var i = 0; i < _components.Count && ActiveInHierarchy; i++) _components[i].Activate();
            for (var i = 0; i < Transform.Children.Count && ActiveInHierarchy; i++)
                Transform.Children[i].SceneObject.RefreshActivity();
        }
        else
        {
            for (var i = 0; i < _components.Count; i++) _components[i].Deactivate();
            ActiveInHierarchy = false;
            for (var i = 0; i < Transform.Children.Count; i++) Transform.Children[i].SceneObject.RefreshActivity();
        }
    }

    internal void RemoveComponent(Component component)
    {
        if (component is Transform) throw new InvalidOperationException($"'{Name}' cannot live without its transform.");
        if (ActiveInHierarchy) component.Deactivate();
        component.Finish();
        _components.Remove(component);
    }

    private protected override void DestroyNow()
    {
        if (_dying) return;
        _dying = true;
        RefreshActivity();
        for (var i = Transform.Children.Count - 1; i >= 0; i--) Transform.Children[i].SceneObject.Destroy();
        for (var i = 0; i < _components.Count; i++) _components[i].Finish();
        IsDestroyed = true;
        Transform.Detach();
        Scene.RemoveRoot(this);
    }

    private Component Add(Component component)
    {
        if (IsDestroyed) throw new InvalidOperationException($"'{Name}' is destroyed: nothing can be added to it.");
        component.Attach(this);
        if (component is RectTransform rect)
        {
            rect.Replace(Transform);
            Transform = rect;
            _components[0] = rect;
            return rect;
        }
        _components.Add(component);
        if (ActiveInHierarchy) component.Activate();
        return component;
    }
}
