using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Tells objects what players do to them, and knows which control is selected. One input module at a time reads the
/// devices: the first one on this object that is ready; without any, an ordinary one is added.
/// </summary>
public sealed class EventSystem : Behaviour
{
    private static readonly List<EventSystem> Open = [];

    private readonly List<InputModule> _modules = [];
    private readonly List<RaycastResult> _hits = [];
    private BaseEventData? _plainData;
    private ControllerType _lastController;

    public EventSystem() => Guard = new(this);

    /// <summary>The active event system; none while all are disabled.</summary>
    public static EventSystem? Current => Open.Count > 0 ? Open[0] : null;

    /// <summary>A dialog is open: keys and sticks move the selection, whatever <see cref="SendNavigation"/> says.</summary>
    public static bool IsModal { get; set; }

    /// <summary>What keys and sticks begin with when nothing is selected.</summary>
    [Stored] public SceneObject? FirstSelected { get; set; }

    /// <summary>Keys and sticks move the selection.</summary>
    [Stored] public bool SendNavigation { get; set; } = true;

    /// <summary>Pixels, on a screen 1080 high, that a pointer moves before a press becomes a drag.</summary>
    [Stored] public float DragThreshold { get; set; } = 10;

    public SceneObject? SelectedObject
    {
        get => field.OrNothing();
        private set;
    }

    /// <summary>True while handlers are being told of a new selection; they must not change it again.</summary>
    public bool IsChangingSelection { get; private set; }

    public InputModule? CurrentModule { get; private set; }

    /// <summary>Decides which presses count.</summary>
    public PressGuard Guard { get; }

    /// <summary>Tells the old object that it is deselected, then the new one that it is selected.</summary>
    public void Select(SceneObject? target, BaseEventData? data = null)
    {
        if (IsChangingSelection)
        {
            Log.Warning($"'{target?.Name}' cannot be selected while the selection is changing.", this);
            return;
        }
        if (target == SelectedObject)
            return;
        IsChangingSelection = true;
        data ??= PlainData;
        Delivery.Call<IDeselectHandler, BaseEventData>(SelectedObject, data, static (handler, d) => handler.OnDeselect(d));
        SelectedObject = target;
        Delivery.Call<ISelectHandler, BaseEventData>(SelectedObject, data, static (handler, d) => handler.OnSelect(d));
        IsChangingSelection = false;
    }

    /// <summary>Whether a pointer lies over anything; the mouse is −1, a finger has its id.</summary>
    public bool IsPointerOverObject(int pointerId = -1) => CurrentModule?.IsPointerOverObject(pointerId) == true;

    /// <summary>Everything under a point of the screen: canvases from the top down, then what cameras see.</summary>
    public void RaycastAll(Vector2 screen, List<RaycastResult> hits)
    {
        hits.Clear();
        GraphicRaycaster.RaycastAll(screen, hits);
        var raycasters = Raycaster.All;
        for (var i = 0; i < raycasters.Count; i++)
            if (raycasters[i] is not GraphicRaycaster)
                raycasters[i].Raycast(screen, hits);
    }

    internal RaycastResult Raycast(Vector2 screen)
    {
        RaycastAll(screen, _hits);
        return _hits.Count > 0 ? _hits[0] : default;
    }

    internal BaseEventData PlainData => _plainData ??= new(this);

    internal void Process()
    {
        Guard.Look();
        var module = Choose();
        if (module != CurrentModule)
        {
            CurrentModule?.DeactivateModule();
            CurrentModule = module;
            module?.ActivateModule();
        }
        module?.Process();
        if (Devices.LastController == _lastController)
            return;
        _lastController = Devices.LastController;
        SelectedObject?.GetComponent<Selectable>()?.RefreshState();
    }

    internal static void Reset()
    {
        Open.Clear();
        IsModal = false;
        PressGuard.Reset();
    }

    protected override void OnEnabled() => Open.Add(this);

    protected override void OnDisabled()
    {
        CurrentModule?.DeactivateModule();
        CurrentModule = null;
        Open.Remove(this);
    }

    private InputModule? Choose()
    {
        _modules.Clear();
        SceneObject.GetComponents(_modules);
        if (_modules.Count == 0)
            _modules.Add(SceneObject.AddComponent<StandaloneInputModule>());
        foreach (var module in _modules)
            if (module is { IsActiveAndEnabled: true, IsSupported: true } && module.ShouldActivate)
                return module;
        // No module asks to take over, so the current one continues.
        if (CurrentModule is { IsActiveAndEnabled: true, IsSupported: true })
            return CurrentModule;
        foreach (var module in _modules)
            if (module is { IsActiveAndEnabled: true, IsSupported: true })
                return module;
        return null;
    }
}
