using System.Globalization;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Shows and hides windows by name. A window is a template in the folder "Windows"; its name is that of the root object. Each
/// has one instance, made when it is first shown, below the canvas that the present scene has handed over.
/// </summary>
[Storable]
public sealed class WindowManager
{
    private const string Opened = "screen_time_show";
    private const string Closed = "screen_time_hide";
    private readonly List<WindowView> _windowView = [];
    private readonly Dictionary<string, int> _windowName = [];
    private readonly Dictionary<string, SceneObject> _windowInstance = [];
    private readonly List<WindowView> sortedTransform = [];
    private Transform? _canvasTransform;
    private string _fromWindow = "";

    static WindowManager() => GameLoop.WasReset += static () => OnWindowEvent = null;

    public delegate void WindowEvent(string eventName, object data);

    /// <summary>"screen_time_show" or "screen_time_hide", with a dictionary that names the screen.</summary>
    public static event WindowEvent? OnWindowEvent;

    public Transform? GetCanvasTransform() => _canvasTransform;

    /// <summary>Sets the canvas below which new windows are created.</summary>
    public void SetCanvasTransform(Transform? canvasTransform) => _canvasTransform = canvasTransform;

    /// <summary>Makes all window templates known. Of two with the same name the first counts; a faulty one is logged and left out.</summary>
    public void AddWindowsFromResources()
    {
        _windowView.AddRange(Resources.LoadAll<WindowView>("Windows", static fault => Log.Exception(fault)));
        for (var i = 0; i < _windowView.Count; i++)
            _windowName.TryAdd(_windowView[i].Name, i);
    }

    /// <summary>Returns the window's object, or null if there is no such window.</summary>
    public SceneObject? WindowShow(string a_windowName)
    {
        if (!HasCanvas(nameof(WindowShow)))
            return null;
        var instance = GetWindowView(a_windowName) is { } template ? OpenWindow(template) : null;
        if (!a_windowName.Contains("header", StringComparison.OrdinalIgnoreCase))
            Tell(Opened, a_windowName, ("fromScreen", _fromWindow));
        _fromWindow = a_windowName;
        return instance;
    }

    /// <summary>Returns the window's object, or null if there is none or if it was destroyed on closing.</summary>
    public SceneObject? WindowHide(string a_windowName, bool force = false)
    {
        if (!HasCanvas(nameof(WindowHide)))
            return null;
        return GetWindowView(a_windowName) is { } template ? CloseWindow(template, false, force) : null;
    }

    public List<SceneObject> WindowHide(IEnumerable<string> a_windowNames, bool force = false) =>
        [.. a_windowNames.Select(name => WindowHide(name, force)).OfType<SceneObject>()];

    public List<SceneObject> WindowHide(bool force, params string[] a_windowNames) => WindowHide(a_windowNames, force);

    public void HideAll(bool forceAll = false)
    {
        foreach (var view in _windowView.ToArray())
            if (view.IsAlive())
                CloseWindow(view, false, forceAll);
    }

    /// <summary>The window is there and its content can be seen.</summary>
    public bool IsActive(string a_windowName) => GetInstanceWindowView(a_windowName)?.Content is { IsDestroyed: false, ActiveInHierarchy: true };

    /// <summary>The view of the template.</summary>
    public WindowView? GetWindowView(string a_windowName) =>
        _windowName.TryGetValue(a_windowName, out var index) && index < _windowView.Count ? _windowView[index].OrNothing() : null;

    public WindowView? GetInstanceWindowView(string a_windowName) => LiveInstance(a_windowName)?.GetComponent<WindowView>();

    /// <summary>Shows the instance of a window, which is made if the scene holds none.</summary>
    public SceneObject OpenWindow(WindowView a_windowView)
    {
        var name = a_windowView.Name;
        var instance = LiveInstance(name) ?? (_windowInstance[name] = FindOnCanvas(name) ?? Make(a_windowView, name));
        Enter(instance);
        SetOpen(instance, true);
        instance.GetComponent<WindowView>()?.Content.OrNothing()?.SetActive(true);
        instance.Tell<IOnShow>(static handler => handler.OnShowWindow());
        return instance;
    }

    public SceneObject? CloseWindow(WindowView a_windowView, bool a_destroy = false, bool force = false)
    {
        if (LiveInstance(a_windowView.Name) is not { } instance)
            return null;
        if (instance.GetComponent<WindowView>() is not { } view || !view.HideOnHideAll && !force)
            return instance;
        SetOpen(instance, false);
        var wasVisible = view.Content.OrNothing()?.ActiveSelf == true;
        instance.Tell<IOnHide>(static handler => handler.OnHideWindow());
        if (a_destroy || view.DestroyOnClose)
        {
            _windowInstance.Remove(a_windowView.Name);
            instance.Destroy();
            return null;
        }
        if (wasVisible)
            Tell(Closed, a_windowView.Name);
        view.Content.OrNothing()?.SetActive(false);
        return instance;
    }

    /// <summary>Puts the windows of the canvas into their drawing order; whatever else is there comes to lie above them.</summary>
    public void SetSortingIndex(WindowView a_windowView)
    {
        sortedTransform.Clear();
        foreach (var child in _canvasTransform!.Children)
            if (child.GetComponent<WindowView>() is { } view && view != a_windowView)
                sortedTransform.Add(view);
        // Last among its equals, so that it opens over them.
        sortedTransform.Add(a_windowView);
        // An insertion sort keeps equals in their order and allocates nothing.
        for (var i = 1; i < sortedTransform.Count; i++)
            for (var j = i; j > 0 && sortedTransform[j - 1].DrawOrder > sortedTransform[j].DrawOrder; j--)
                (sortedTransform[j - 1], sortedTransform[j]) = (sortedTransform[j], sortedTransform[j - 1]);
        for (var i = 0; i < sortedTransform.Count; i++)
            sortedTransform[i].Transform.SiblingIndex = i;
        sortedTransform.Clear();
    }

    /// <summary>Registers a window that exists already.</summary>
    public void AddWindowInstance(WindowView a_windowView)
    {
        var name = a_windowView.Name;
        Log.Information($"AddWindowInstance:{name}");
        SceneObject instance;
        if (_windowName.TryGetValue(name, out var index))
        {
            if (_windowView[index] == a_windowView)
                Log.Information($"Window {name} already added.");
            else
            {
                Log.Information($"Window {name} was in _windowName, but not _windowView.");
                _windowView[index] = a_windowView;
            }
            instance = a_windowView.SceneObject;
        }
        else
        {
            instance = InstanceFor(a_windowView, name);
            Log.Information($"Adding window index: {_windowView.Count}");
            _windowName[name] = _windowView.Count;
            _windowView.Add(instance.GetComponent<WindowView>() ?? a_windowView);
        }
        if (instance.Transform.Parent is null)
            Log.Information("Adding windowView to transform");
        Enter(instance);
    }

    /// <summary>Makes a group either opaque and interactive, or invisible and inert.</summary>
    public static void ToggleCanvasGroup(CanvasGroup c, bool on) => (c.Alpha, c.Interactable, c.BlocksRaycasts) = (on ? 1 : 0, on, on);

    private SceneObject InstanceFor(WindowView view, string name)
    {
        if (LiveInstance(name) is { } known)
        {
            Log.Information($"_windowInstance does contain: {name}");
            return known;
        }
        Log.Information($"The window {name} instance does not exist");
        var instance = FindOnCanvas(name);
        if (instance is not null)
            Log.Information("Window transform found in _canvasTransform");
        else
        {
            Log.Information("Window transform doesn't exist in _canvasTransform");
            Log.Information("Creating SceneObject");
            instance = Make(view, name);
        }
        Log.Information($"Added window {name} to _windowInstance");
        return _windowInstance[name] = instance;
    }

    private SceneObject Make(WindowView template, string name)
    {
        var made = template.SceneObject.Instantiate(_canvasTransform);
        made.Name = name;
        return made;
    }

    private void Enter(SceneObject instance)
    {
        if (instance.Transform.Parent is null)
        {
            instance.Transform.SetParent(_canvasTransform, keepWorldPlace: false);
            instance.Transform.LocalScale = System.Numerics.Vector3.One;
            instance.Transform.LocalPosition = default;
        }
        instance.SetActive(true);
        if (instance.GetComponent<WindowView>() is { } view)
            SetSortingIndex(view);
    }

    private SceneObject? FindOnCanvas(string name) =>
        _canvasTransform?.Children.FirstOrDefault(child => child.Name == name && !child.SceneObject.IsDestroyed)?.SceneObject;

    // The instance may have been destroyed with the canvas of its scene.
    private SceneObject? LiveInstance(string name)
    {
        if (!_windowInstance.TryGetValue(name, out var instance))
            return null;
        if (!instance.IsDestroyed)
            return instance;
        _windowInstance.Remove(name);
        return null;
    }

    private bool HasCanvas(string operation)
    {
        if (_canvasTransform.IsAlive())
            return true;
        Log.Error($"You must call SetCanvasTransform(canvasTransform) before calling {operation}.");
        return false;
    }

    private static void SetOpen(SceneObject window, bool open) => window.GetComponent<Animator>()?.SetBool("Open", open);

    private static void Tell(string eventName, string screen, params ReadOnlySpan<(string Key, object Value)> more)
    {
        if (OnWindowEvent is null)
            return;
        var data = new Dictionary<string, object>();
        foreach (var (key, value) in more)
            data[key] = value;
        data["screen"] = screen;
        data["time"] = Clock.UtcNow.ToString(CultureInfo.InvariantCulture);
        OnWindowEvent(eventName, data);
    }
}
