using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>The directions in which keys and sticks leave a control.</summary>
[Flags]
public enum NavigationMode
{
    None = 0,
    Horizontal = 1,
    Vertical = 2,

    /// <summary>Every direction, to the nearest control there.</summary>
    Automatic = 3,

    /// <summary>Only to the neighbours that the control names.</summary>
    Explicit = 4,
}

/// <summary>A control: players can point at it, press it and reach it with keys, and see that they do.</summary>
public class Selectable : InterfaceBehaviour, IPointerEnterHandler, IPointerExitHandler, IPointerDownHandler, IPointerUpHandler,
    ISelectHandler, IDeselectHandler, IMoveHandler
{
    private ColorBlock _colors = new();
    private bool _hasColors;
    private bool _interactable = true;
    private bool _groupsAllow = true;
    private bool _pointerInside;
    private bool _pointerDown;
    private bool _selected;
    private bool _dimmed;

    /// <summary>What shows the state; the object's own graphic unless another one is named.</summary>
    [Stored] public Graphic? TargetGraphic { get; set; }

    /// <summary>False for a control whose face must stay readable while it is off, such as a countdown.</summary>
    [Stored] public bool DimsWhenOff { get; set; } = true;

    [Stored] public NavigationMode Navigation { get; set; } = NavigationMode.Automatic;
    [Stored] public Selectable? SelectOnLeft { get; set; }
    [Stored] public Selectable? SelectOnUp { get; set; }
    [Stored] public Selectable? SelectOnRight { get; set; }
    [Stored] public Selectable? SelectOnDown { get; set; }

    [Stored]
    public ColorBlock Colors
    {
        get => _colors;
        set
        {
            (_colors, _hasColors) = (value, value != new ColorBlock());
            RefreshState();
        }
    }

    /// <summary>
    /// For controls that cost something or start a match. Unless <see cref="FocusScope.First"/> names them, they are selected
    /// automatically only if there is no other control, so that a key or gamepad button pressed to "go on" doesn't trigger them.
    /// </summary>
    [Stored] public bool Commits { get; set; }

    /// <summary>For controls that are pressed in quick succession, such as letters: a second press counts at once.</summary>
    [Stored] public bool AnswersAgainAtOnce { get; set; }

    /// <summary>The control's own switch; groups around it count too, see <see cref="IsInteractable"/>.</summary>
    [Stored]
    public bool Interactable
    {
        get => _interactable;
        set
        {
            if (_interactable == value)
                return;
            _interactable = value;
            if (!value && _selected && EventSystem.Current is { IsChangingSelection: false } system)
                system.Select(null);
            RefreshState();
        }
    }

    public bool IsInteractable => _interactable && _groupsAllow;

    // What the press guard has seen of the control.
    internal double ShownSince, SteadySince;
    internal Vector2 SteadyPlace;
    internal bool WasOpen;

    public SelectionState CurrentSelectionState =>
        !IsInteractable ? SelectionState.Disabled
        : _pointerDown ? SelectionState.Pressed
        : _selected ? SelectionState.Selected
        : _pointerInside ? SelectionState.Highlighted
        : SelectionState.Normal;

    public void Select()
    {
        if (EventSystem.Current is { IsChangingSelection: false } system)
            system.Select(SceneObject);
    }

    public virtual Selectable? FindSelectableOnLeft() => Find(MoveDirection.Left);

    public virtual Selectable? FindSelectableOnUp() => Find(MoveDirection.Up);

    public virtual Selectable? FindSelectableOnRight() => Find(MoveDirection.Right);

    public virtual Selectable? FindSelectableOnDown() => Find(MoveDirection.Down);

    public virtual void OnMove(AxisEventData data)
    {
        var next = data.MoveDirection switch
        {
            MoveDirection.Left => FindSelectableOnLeft(),
            MoveDirection.Up => FindSelectableOnUp(),
            MoveDirection.Right => FindSelectableOnRight(),
            MoveDirection.Down => FindSelectableOnDown(),
            _ => null,
        };
        if (next is { IsActiveAndEnabled: true })
            data.SelectedObject = next.SceneObject;
    }

    public virtual void OnPointerDown(PointerEventData data)
    {
        if (data.Button != PointerButton.Left)
            return;
        if (IsInteractable && Navigation != NavigationMode.None && !data.EventSystem.IsChangingSelection)
            data.EventSystem.Select(SceneObject, data);
        _pointerDown = true;
        RefreshState();
    }

    public virtual void OnPointerUp(PointerEventData data)
    {
        if (data.Button != PointerButton.Left)
            return;
        _pointerDown = false;
        RefreshState();
    }

    public virtual void OnPointerEnter(PointerEventData data)
    {
        _pointerInside = true;
        RefreshState();
    }

    public virtual void OnPointerExit(PointerEventData data)
    {
        _pointerInside = false;
        RefreshState();
    }

    public virtual void OnSelect(BaseEventData data)
    {
        _selected = true;
        RefreshState();
    }

    public virtual void OnDeselect(BaseEventData data)
    {
        _selected = false;
        RefreshState();
    }

    /// <summary>Shows the current state, at once or blended.</summary>
    public void RefreshState(bool instant = false)
    {
        if (IsActiveAndEnabled)
            ShowState(CurrentSelectionState, instant);
    }

    /// <summary>Whether a selected control looks like any other, because a player with a mouse doesn't need the mark.</summary>
    protected virtual bool HidesSelection => Devices.LastController == ControllerType.Mouse;

    protected virtual void ShowState(SelectionState state, bool instant)
    {
        if (state == SelectionState.Selected && HidesSelection)
            state = _pointerInside ? SelectionState.Highlighted : SelectionState.Normal;
        var seconds = instant ? 0 : _colors.FadeDuration;
        if (TargetGraphic.IsAlive())
        {
            var image = TargetGraphic as Image;
            image?.ShowState(state, seconds);
            if (_hasColors || image is not { Style: not "" })
                TargetGraphic.FadeTint(_colors.For(state), seconds);
        }
        Dim(DimsWhenOff && state == SelectionState.Disabled, seconds);
    }

    /// <summary>Forgets pointer and press, as if nobody had touched the control.</summary>
    protected virtual void InstantClearState()
    {
        (_pointerInside, _pointerDown, _selected) = (false, false, false);
        ShowState(CurrentSelectionState, instant: true);
    }

    protected override void OnCreated()
    {
        if (!TargetGraphic.IsAlive())
            TargetGraphic = GetComponent<Graphic>();
    }

    protected override void OnEnabled()
    {
        ControlSearch.Enabled.Add(this);
        ShownSince = SteadySince = Clock.UnscaledNow;
        _groupsAllow = CanvasGroup.AllowsInteraction(Transform);
        _selected = EventSystem.Current?.SelectedObject == SceneObject;
        RefreshState(instant: true);
    }

    protected override void OnDisabled()
    {
        ControlSearch.Enabled.Remove(this);
        if (EventSystem.Current is { IsChangingSelection: false } system && system.SelectedObject == SceneObject)
            system.Select(null);
        InstantClearState();
    }

    protected override void OnCanvasGroupChanged()
    {
        var allow = CanvasGroup.AllowsInteraction(Transform);
        if (allow == _groupsAllow)
            return;
        _groupsAllow = allow;
        if (!allow && _selected && EventSystem.Current is { IsChangingSelection: false } system)
            system.Select(null);
        RefreshState();
    }

    private Selectable? Find(MoveDirection direction)
    {
        if (Navigation == NavigationMode.Explicit)
        {
            return (direction switch
            {
                MoveDirection.Left => SelectOnLeft,
                MoveDirection.Up => SelectOnUp,
                MoveDirection.Right => SelectOnRight,
                _ => SelectOnDown,
            }).OrNothing();
        }
        var needed = direction is MoveDirection.Left or MoveDirection.Right ? NavigationMode.Horizontal : NavigationMode.Vertical;
        return Navigation.HasFlag(needed) ? ControlSearch.Towards(this, direction) : null;
    }

    // Lettering and icons fade on a control that is off.
    private void Dim(bool dimmed, float seconds)
    {
        if (_dimmed == dimmed)
            return;
        _dimmed = dimmed;
        FadeBelow(Transform, dimmed ? Color.White.WithAlpha(0.4f) : Color.White, seconds);
    }

    protected static void FadeBelow(Transform node, Color tint, float seconds)
    {
        foreach (var child in node.Children)
        {
            if (child.SceneObject.GetComponent<Selectable>() is not null)
                continue;
            child.SceneObject.GetComponent<Graphic>()?.FadeTint(tint, seconds);
            FadeBelow(child, tint, seconds);
        }
    }
}
