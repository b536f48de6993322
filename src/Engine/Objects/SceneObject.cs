namespace Thornmaw.Engine;

/// <summary>A node of a scene: a name, a place and a list of components.</summary>
public sealed class SceneObject : EngineObject
{
    private readonly List<Component> _components = [];
    private bool _activeSelf;
    private bool _changing;
    private bool _dying;

    /// <summary>Creates an active object, as a root of the active scene or below a parent.</summary>
    public SceneObject(string name, Transform? parent = null) : this(name, parent, active: true) { }

    /// <summary>With <paramref name="active"/> false, no hook runs before <see cref="SetActive"/>.</summary>
    public SceneObject(string name, Transform? parent, bool active) : this(new Transform())
    {
        Name = name;
        _activeSelf = active;
        Enter(parent);
    }

    /// <summary>An object that belongs to no scene yet: <see cref="Enter"/> puts it into one.</summary>
    internal SceneObject(Transform transform)
    {
        Transform = transform;
        transform.Attach(this);
        _components.Add(transform);
    }

    public string Tag { get; set; } = "";

    /// <summary>Drawing layer 0..31, compared with a camera's mask.</summary>
    public int Layer { get; set; }

    public Transform Transform { get; private set; }

    public RectTransform? RectTransform => Transform as RectTransform;

    /// <summary>
    /// For helpers that a component makes for itself: below a copied or stored object they are left out, since the copy
    /// makes its own, and searches pass over a root of this kind.
    /// </summary>
    public bool IsHidden { get; set; }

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
        if (_activeSelf == active || IsDestroyed)
            return;
        _activeSelf = active;
        RefreshActivity();
    }

    /// <summary>Keeps the object when another scene replaces its own.</summary>
    public void KeepAcrossScenes()
    {
        if (Transform.Parent is not null)
            Transform.SetParent(null);
        Scenes.Move(this, Scenes.Persistent);
    }

    public T AddComponent<T>() where T : Component, new() => (T)Add(new T());

    /// <summary>Adds a component of a type known only at run time; null if the type is abstract or no component.</summary>
    public Component? AddComponent(Type type) =>
        typeof(Component).IsAssignableFrom(type) && !type.IsAbstract ? Add((Component)Activator.CreateInstance(type)!) : null;

    /// <summary>The first component of a class or interface, or nothing.</summary>
    public T? GetComponent<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T found)
                return found;
        return null;
    }

    public Component? GetComponent(Type type)
    {
        foreach (var component in _components)
            if (type.IsInstanceOfType(component))
                return component;
        return null;
    }

    public T GetOrAddComponent<T>() where T : Component, new() => GetComponent<T>() ?? AddComponent<T>();

    public void GetComponents<T>(List<T> found) where T : class
    {
        foreach (var component in _components)
            if (component is T match)
                found.Add(match);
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
        if (!includeInactive && !ActiveInHierarchy)
            return null;
        if (GetComponent<T>() is { } own)
            return own;
        for (var i = 0; i < Transform.Children.Count; i++)
            if (Transform.Children[i].SceneObject.GetComponentInChildren<T>(includeInactive) is { } found)
                return found;
        return null;
    }

    public void GetComponentsInChildren<T>(List<T> found, bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy)
            return;
        GetComponents(found);
        // Indexed loops, here and below: foreach over an interface would allocate an enumerator.
        for (var i = 0; i < Transform.Children.Count; i++)
            Transform.Children[i].SceneObject.GetComponentsInChildren(found, includeInactive);
    }

    public List<T> GetComponentsInChildren<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        GetComponentsInChildren(found, includeInactive);
        return found;
    }

    public void GetComponentsInParent<T>(List<T> found) where T : class
    {
        for (var node = Transform; node is not null; node = node.Parent)
            node.SceneObject.GetComponents(found);
    }

    public List<T> GetComponentsInParent<T>() where T : class
    {
        var found = new List<T>();
        GetComponentsInParent(found);
        return found;
    }

    /// <summary>The nearest one upwards, starting with this object.</summary>
    public T? GetComponentInParent<T>() where T : class
    {
        for (var node = Transform; node is not null; node = node.Parent)
            if (node.SceneObject.GetComponent<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Puts a finished object that is in no scene yet below a parent or into a scene. Then its hooks run.</summary>
    internal void Enter(Transform? parent, Scene? scene = null, Action<Transform>? place = null)
    {
        if (parent.IsAlive())
            Transform.PutBelow(parent);
        else
            (scene ?? Scenes.ForNewObjects).AddRoot(this);
        place?.Invoke(Transform);
        RefreshActivity();
    }

    internal void SetActiveLoose(bool active) => _activeSelf = active;

    internal void RefreshActivity()
    {
        // If a hook switches the object on again while it is being switched off, the outer call does so at its end.
        if (_changing)
            return;
        var active = !_dying && _activeSelf && IsActiveAbove();
        if (active == ActiveInHierarchy)
            return;
        if (active)
        {
            MarkActive(true);
            Wake();
        }
        else
        {
            _changing = true;
            Sleep();
            MarkActive(false);
            _changing = false;
            RefreshActivity();
        }
    }

    /// <summary>Sets the flags below before any hook runs, so that the first hook already finds the last child.</summary>
    internal void MarkActive(bool active)
    {
        ActiveInHierarchy = active && _activeSelf && !_dying;
        for (var i = 0; i < Transform.Children.Count; i++)
            if (Transform.Children[i].SceneObject is var child && child.ActiveInHierarchy != active)
                child.MarkActive(ActiveInHierarchy);
    }

    /// <summary>Runs created and enabled hooks where they are due. Hooks may add, switch off, destroy and move things.</summary>
    internal void Wake()
    {
        Transform.OnActiveChanged();
        for (var i = 0; i < _components.Count && ActiveInHierarchy;)
        {
            var component = _components[i];
            component.SetAwake(true);
            i = After(component, i, _components);
        }
        for (var i = 0; i < Transform.Children.Count && ActiveInHierarchy;)
        {
            var child = Transform.Children[i];
            child.SceneObject.Wake();
            i = After(child, i, Transform.Children);
        }
    }

    private void Sleep()
    {
        if (!ActiveInHierarchy)
            return;
        Transform.OnActiveChanged();
        for (var i = 0; i < _components.Count;)
        {
            var component = _components[i];
            component.SetAwake(false);
            i = After(component, i, _components);
        }
        for (var i = 0; i < Transform.Children.Count;)
        {
            var child = Transform.Children[i];
            child.SceneObject.Sleep();
            i = After(child, i, Transform.Children);
        }
    }

    // The next index, or 0 if a hook has removed or moved its own object: others may then have taken places that were already
    // visited. Going through them again is harmless, because nobody is told twice.
    private static int After<T>(T done, int index, IReadOnlyList<T> all) where T : class => index < all.Count && all[index] == done ? index + 1 : 0;

    // Nothing starts below an object that is just being switched off.
    private bool IsActiveAbove()
    {
        for (var above = Transform.Parent; above is not null; above = above.Parent)
            if (above.SceneObject._changing)
                return false;
        return Transform.Parent?.SceneObject.ActiveInHierarchy ?? Scene is { IsRunning: true };
    }

    internal void RemoveComponent(Component component)
    {
        if (component is Transform)
            throw new InvalidOperationException($"'{Name}' cannot live without its transform.");
        component.SetAwake(false);
        component.Finish();
        component.MarkDestroyed();
        _components.Remove(component);
    }

    private protected override void DestroyNow()
    {
        if (_dying)
            return;
        _dying = true;
        RefreshActivity();
        // An object that is destroyed while it is being switched off has components that haven't been told of that yet.
        for (var i = 0; i < _components.Count; i++)
            _components[i].SetAwake(false);
        // Hooks may destroy or move siblings meanwhile.
        for (var i = Transform.Children.Count - 1; i >= 0; i = Math.Min(i, Transform.Children.Count) - 1)
            Transform.Children[i].SceneObject.Destroy();
        // Components can find each other until the destroy hook of the last one has run.
        for (var i = 0; i < _components.Count; i++)
            _components[i].Finish();
        foreach (var component in _components)
            component.MarkDestroyed();
        MarkDestroyed();
        Transform.Detach();
        Scene.RemoveRoot(this);
    }

    private Component Add(Component component)
    {
        if (IsDestroyed)
            throw new InvalidOperationException($"'{Name}' is destroyed: nothing can be added to it.");
        if (component is InterfaceBehaviour && Transform is not Engine.RectTransform)
            Add(new RectTransform());
        component.Attach(this);
        if (component is RectTransform rect)
        {
            rect.Replace(Transform);
            Transform = rect;
            _components[0] = rect;
            return rect;
        }
        _components.Add(component);
        if (ActiveInHierarchy)
            component.SetAwake(true);
        return component;
    }
}
