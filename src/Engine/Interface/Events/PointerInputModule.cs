using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>The usual behaviour of fingers, mouse, keys and sticks. Derived classes may replace the mouse.</summary>
public abstract class PointerInputModule : InputModule
{
    private const double DoubleClickTime = 0.3;

    /// <summary>Pixels, on a screen 1080 high: 9 mm of a tablet.</summary>
    private const float FingerSize = 72;

    private readonly Dictionary<int, PointerEventData> _pointers = [];
    private AxisEventData? _axisData;
    private double _lastMove;
    private Vector2 _lastMoveVector;
    private int _moves;

    [Stored] public string HorizontalAxis { get; set; } = "Horizontal";
    [Stored] public string VerticalAxis { get; set; } = "Vertical";
    [Stored] public string SubmitButton { get; set; } = "Submit";
    [Stored] public string CancelButton { get; set; } = "Cancel";

    /// <summary>Steps a second while a direction is held.</summary>
    [Stored] public float InputActionsPerSecond { get; set; } = 10;

    /// <summary>Seconds before the second step.</summary>
    [Stored] public float RepeatDelay { get; set; } = 0.5f;

    /// <summary>How far a stick is pushed before it counts as a step.</summary>
    [Stored] public float MoveDeadZone { get; set; } = 0.6f;

    public override bool IsSupported => Devices.HasMouse || Devices.SupportsTouch;

    /// <summary>The pointer as it was last told to objects; nothing for one that has not been seen.</summary>
    public PointerEventData? GetPointerEventData(int pointerId) => _pointers.GetValueOrDefault(pointerId);

    /// <summary>All pointers that are on the screen.</summary>
    public IReadOnlyCollection<PointerEventData> Pointers => _pointers.Values;

    public override bool IsPointerOverObject(int pointerId) => GetPointerEventData(pointerId)?.PointerEnter.IsAlive() == true;

    public override void DeactivateModule()
    {
        foreach (var pointer in _pointers.Values.ToArray())
        {
            if (pointer.PointerPress is not null || pointer.PointerDrag is not null)
                Release(pointer, cancelled: true);
            Hover(pointer, null);
        }
        _pointers.Clear();
        EventSystem.Select(null);
    }

    public override void Process()
    {
        // Read before the handler runs: the key that ends typing must not move the selection or press a control as well.
        var typing = Devices.IsTyping;
        Delivery.Call<IUpdateSelectedHandler, BaseEventData>(EventSystem.SelectedObject, EventSystem.PlainData,
            static (handler, data) => handler.OnUpdateSelected(data));
        if ((EventSystem.SendNavigation || EventSystem.IsModal) && !typing)
            Navigate();
        if (!ProcessTouches() && Devices.HasMouse)
            ProcessMouse();
    }

    /// <summary>Position of the mouse, or of the pointer that a derived class uses instead.</summary>
    protected virtual Vector2 PointerPosition => Devices.CursorLocked ? new(-1) : Devices.MousePosition;

    /// <summary>Left 0, right 1, middle 2.</summary>
    protected virtual bool PointerDown(int button) => Devices.MouseDown(button);

    protected virtual bool PointerUp(int button) => Devices.MouseUp(button);

    /// <summary>The button that presses the selected control.</summary>
    protected virtual bool Submits => Devices.ButtonDown(SubmitButton);

    /// <summary>Sends a step, submit or cancel to the selected control.</summary>
    protected virtual void Navigate()
    {
        Move();
        var selected = EventSystem.SelectedObject;
        if (Submits && !TakeFirst() && (selected?.GetComponent<Selectable>() is not { } control || EventSystem.Guard.TrySubmit(control)))
            Delivery.Call<ISubmitHandler, BaseEventData>(selected, EventSystem.PlainData, static (handler, data) => handler.OnSubmit(data));
        if (selected is not null && Devices.ButtonDown(CancelButton))
            Delivery.Call<ICancelHandler, BaseEventData>(selected, EventSystem.PlainData, static (handler, data) => handler.OnCancel(data));
    }

    private void Move()
    {
        var stick = new Vector2(Devices.RawAxis(HorizontalAxis), Devices.RawAxis(VerticalAxis));
        if (MathF.Max(MathF.Abs(stick.X), MathF.Abs(stick.Y)) < MoveDeadZone)
        {
            _moves = 0;
            return;
        }
        var now = Clock.UnscaledNow;
        var goesOn = _moves > 0 && Vector2.Dot(stick, _lastMoveVector) > 0;
        if (!goesOn)
            _moves = 0;
        var wait = _moves switch { 0 => 0, 1 => RepeatDelay, _ => 1 / InputActionsPerSecond };
        if (now < _lastMove + wait - 0.0001)
            return;
        (_lastMove, _lastMoveVector) = (now, stick);
        _moves++;

        if (TakeFirst())
            return;
        _axisData ??= new AxisEventData(EventSystem);
        _axisData.MoveVector = stick;
        _axisData.MoveDirection = MathF.Abs(stick.X) > MathF.Abs(stick.Y)
            ? stick.X > 0 ? MoveDirection.Right : MoveDirection.Left
            : stick.Y > 0 ? MoveDirection.Up : MoveDirection.Down;
        Delivery.Call<IMoveHandler, AxisEventData>(EventSystem.SelectedObject, _axisData, static (handler, data) => handler.OnMove(data));
        EventSystem.Guard.FollowStep();
    }

    // Selects a control to start from when nothing is selected, or when a window has covered the selected control.
    private bool TakeFirst()
    {
        var selected = EventSystem.SelectedObject;
        if (selected is not null && (selected.GetComponent<Selectable>() is not { } control || ControlSearch.IsReachable(control, control)))
            return false;
        var first = EventSystem.FirstSelected.OrNothing()?.GetComponent<Selectable>();
        if (first is not { IsActiveAndEnabled: true, IsInteractable: true } || !ControlSearch.IsReachable(first, null))
            first = ControlSearch.First();
        EventSystem.Select(first?.SceneObject);
        return true;
    }

    private bool ProcessTouches()
    {
        var any = false;
        var touches = Devices.Touches;
        for (var i = 0; i < touches.Count; i++)
        {
            var touch = touches[i];
            if (touch.IsIndirect)
                continue;
            if (!any)
                LetGoOfMouse();
            any = true;
            var pointer = Pointer(touch.FingerId, PointerButton.Left);
            PointAt(pointer, touch.Position, touch.Phase == TouchPhase.Began);
            if (FindSmallControl(pointer) is { } small)
                pointer.CurrentRaycast = small;
            if (touch.Phase == TouchPhase.Began)
            {
                Hover(pointer, pointer.CurrentRaycast.SceneObject);
                Press(pointer);
            }
            if (!touch.IsOver)
            {
                Hover(pointer, pointer.CurrentRaycast.SceneObject);
                Drag(pointer);
                continue;
            }
            // Handlers of the release must already know what the finger has reached, and the finger leaves it only afterwards.
            Enter(pointer, pointer.CurrentRaycast.SceneObject);
            Drag(pointer);
            Release(pointer, touch.Phase == TouchPhase.Cancelled);
            Hover(pointer, null);
            _pointers.Remove(touch.FingerId);
        }
        return any;
    }

    /// <summary>Cancels presses of the mouse when fingers take over, since its release would go unnoticed.</summary>
    private void LetGoOfMouse()
    {
        for (var id = -3; id < 0; id++)
        {
            if (!_pointers.TryGetValue(id, out var mouse))
                continue;
            if (mouse.PointerPress is not null || mouse.PointerDrag is not null)
                Release(mouse, cancelled: true);
            Hover(mouse, null);
        }
    }

    private void ProcessMouse()
    {
        var left = Pointer(-1, PointerButton.Left);
        PointAt(left, PointerPosition, false);
        left.ScrollDelta = Devices.Scroll;
        for (var button = 0; button < 3; button++)
        {
            var pointer = left;
            if (button > 0)
            {
                pointer = Pointer(-1 - button, (PointerButton)button);
                (pointer.Position, pointer.Delta, pointer.CurrentRaycast) = (left.Position, left.Delta, left.CurrentRaycast);
            }
            if (PointerDown(button))
            {
                if (button == 0)
                    Hover(left, left.CurrentRaycast.SceneObject);
                Press(pointer);
            }
            Drag(pointer);
            if (!PointerUp(button))
                continue;
            if (button == 0)
                Enter(left, left.CurrentRaycast.SceneObject);
            Release(pointer, Devices.WasInterrupted);
        }
        Hover(left, left.CurrentRaycast.SceneObject);
        if (left.ScrollDelta == Vector2.Zero)
            return;
        Delivery.CallUpwards<IScrollHandler, PointerEventData>(left.CurrentRaycast.SceneObject, left, static (handler, data) => handler.OnScroll(data));
    }

    private PointerEventData Pointer(int id, PointerButton button)
    {
        if (!_pointers.TryGetValue(id, out var pointer))
            _pointers[id] = pointer = new(EventSystem) { PointerId = id, Button = button, Position = new(-1) };
        return pointer;
    }

    private void PointAt(PointerEventData pointer, Vector2 position, bool isNew)
    {
        pointer.Delta = isNew ? Vector2.Zero : position - pointer.Position;
        pointer.Position = position;
        pointer.CurrentRaycast = EventSystem.Raycast(position);
    }

    /// <summary>A finger just beside a small control presses it, if there is nothing else to press there.</summary>
    private RaycastResult? FindSmallControl(PointerEventData finger)
    {
        var target = finger.CurrentRaycast.SceneObject;
        if ((Delivery.FindUpwards<IPointerClickHandler>(target) ?? Delivery.FindUpwards<IPointerDownHandler>(target)
            ?? Delivery.FindUpwards<IDragHandler>(target)) is not null)
            return null;
        var reach = FingerSize / 2 * Devices.ScreenSize.Y / 1080;
        foreach (var control in ControlSearch.Enabled)
        {
            var place = control.RectTransform.ScreenRect;
            var beside = Vector2.Abs(finger.Position - place.Center);
            if (control is not IPointerClickHandler || beside.X > Math.Max(reach, place.Width / 2) || beside.Y > Math.Max(reach, place.Height / 2))
                continue;
            var hit = EventSystem.Raycast(place.Center);
            if (Delivery.FindUpwards<IPointerClickHandler>(hit.SceneObject) == control.SceneObject)
                return hit;
        }
        return null;
    }

    private void Press(PointerEventData pointer)
    {
        // While pictures come slowly, a button may be let go and pressed again between two of them, as in a double click.
        if (pointer.PointerPress is not null || pointer.PointerDrag is not null)
        {
            // One that was never seen let go, because the window had lost the focus, presses nothing.
            Release(pointer, Devices.WasInterrupted || !PointerUp((int)pointer.Button));
            pointer.CurrentRaycast = EventSystem.Raycast(pointer.Position);
        }
        var target = pointer.CurrentRaycast.SceneObject;
        (pointer.EligibleForClick, pointer.HasClicked, pointer.Dragging, pointer.UseDragThreshold) = (true, false, false, true);
        (pointer.PressPosition, pointer.PressRaycast) = (pointer.Position, pointer.CurrentRaycast);
        pointer.PressCamera = pointer.CurrentRaycast.Module?.EventCamera;

        // A control that may not be pressed yet, or the list around it, can still be dragged. Text inputs may always be pressed:
        // that only moves the caret.
        if (target.OrNothing()?.GetComponentInParent<Selectable>() is { } control and IPointerClickHandler and not TextInput
            && !EventSystem.Guard.TryPress(control, pointer.Position))
        {
            (pointer.PointerClick, pointer.PointerPress) = (null, null);
            PrepareDrag(pointer);
            return;
        }

        // A press elsewhere takes the selection away, so that pop-ups notice clicks beside them.
        if (EventSystem.SelectedObject is { } selected && Delivery.FindUpwards<ISelectHandler>(target) != selected)
            EventSystem.Select(null, pointer);

        pointer.PointerClick = Delivery.FindUpwards<IPointerClickHandler>(target);
        pointer.PointerPress = Delivery.FindUpwards<IPointerDownHandler>(target) ?? pointer.PointerClick;
        var again = pointer.PointerPress == pointer.LastPress && Clock.UnscaledNow - pointer.ClickTime < DoubleClickTime;
        pointer.ClickCount = again ? pointer.ClickCount + 1 : 1;
        (pointer.LastPress, pointer.ClickTime) = (pointer.PointerPress, Clock.UnscaledNow);
        Delivery.Call<IPointerDownHandler, PointerEventData>(pointer.PointerPress, pointer, static (handler, data) => handler.OnPointerDown(data));

        PrepareDrag(pointer);
    }

    private static void PrepareDrag(PointerEventData pointer)
    {
        pointer.PointerDrag = Delivery.FindUpwards<IDragHandler>(pointer.CurrentRaycast.SceneObject);
        Delivery.Call<IInitializePotentialDragHandler, PointerEventData>(pointer.PointerDrag, pointer,
            static (handler, data) => handler.OnInitializePotentialDrag(data));
    }

    private void Drag(PointerEventData pointer)
    {
        if (!pointer.PointerDrag.IsAlive() || pointer.Delta == Vector2.Zero)
            return;
        if (!pointer.Dragging)
        {
            var threshold = EventSystem.DragThreshold * Devices.ScreenSize.Y / 1080;
            if (pointer.UseDragThreshold && Vector2.Distance(pointer.Position, pointer.PressPosition) < threshold)
                return;
            pointer.Dragging = true;
            Delivery.Call<IBeginDragHandler, PointerEventData>(pointer.PointerDrag, pointer, static (handler, data) => handler.OnBeginDrag(data));
        }
        // A button inside a list that begins to scroll is let go without a click.
        if (pointer.PointerPress is not null && pointer.PointerPress != pointer.PointerDrag)
        {
            pointer.EligibleForClick = false;
            Delivery.Call<IPointerUpHandler, PointerEventData>(pointer.PointerPress, pointer, static (handler, data) => handler.OnPointerUp(data));
            pointer.PointerPress = null;
        }
        Delivery.Call<IDragHandler, PointerEventData>(pointer.PointerDrag, pointer, static (handler, data) => handler.OnDrag(data));
    }

    private static void Release(PointerEventData pointer, bool cancelled)
    {
        var target = pointer.CurrentRaycast.SceneObject;
        if (cancelled)
            Delivery.Call<IPointerCancelHandler, PointerEventData>(pointer.PointerPress, pointer, static (handler, data) => handler.OnPointerCancel(data));
        Delivery.Call<IPointerUpHandler, PointerEventData>(pointer.PointerPress, pointer, static (handler, data) => handler.OnPointerUp(data));
        var click = pointer.PointerClick.OrNothing();
        pointer.HasClicked = !cancelled && pointer.EligibleForClick && click is not null && Delivery.FindUpwards<IPointerClickHandler>(target) == click;
        if (pointer.HasClicked)
            Delivery.Call<IPointerClickHandler, PointerEventData>(click, pointer, static (handler, data) => handler.OnPointerClick(data));
        else if (!cancelled && pointer.Dragging && pointer.PointerDrag.IsAlive())
            Delivery.CallUpwards<IDropHandler, PointerEventData>(target, pointer, static (handler, data) => handler.OnDrop(data));
        (pointer.EligibleForClick, pointer.PointerPress, pointer.PointerClick) = (false, null, null);
        if (pointer.Dragging)
            Delivery.Call<IEndDragHandler, PointerEventData>(pointer.PointerDrag, pointer, static (handler, data) => handler.OnEndDrag(data));
        (pointer.Dragging, pointer.PointerDrag) = (false, null);
    }

    /// <summary>Leaves what no longer lies under the pointer, then enters what newly does.</summary>
    private static void Hover(PointerEventData pointer, SceneObject? target)
    {
        target = target.OrNothing();
        for (var i = 0; i < pointer.Hovered.Count;)
        {
            var left = pointer.Hovered[i];
            if (target is not null && IsAtOrAbove(left, target))
            {
                i++;
                continue;
            }
            pointer.Hovered.RemoveAt(i);
            Delivery.Call<IPointerExitHandler, PointerEventData>(left, pointer, static (handler, data) => handler.OnPointerExit(data));
        }
        Enter(pointer, target);
        pointer.PointerEnter = target;
    }

    private static void Enter(PointerEventData pointer, SceneObject? target)
    {
        if (!target.IsAlive())
            return;
        pointer.PointerEnter = target;
        var place = 0;
        for (var node = target.Transform; node is not null; node = node.Parent)
        {
            if (pointer.Hovered.Contains(node.SceneObject))
                continue;
            pointer.Hovered.Insert(Math.Min(place++, pointer.Hovered.Count), node.SceneObject);
            Delivery.Call<IPointerEnterHandler, PointerEventData>(node.SceneObject, pointer, static (handler, data) => handler.OnPointerEnter(data));
        }
    }

    private static bool IsAtOrAbove(SceneObject upper, SceneObject lower)
    {
        if (upper.IsDestroyed)
            return false;
        for (var node = lower.Transform; node is not null; node = node.Parent)
            if (node.SceneObject == upper)
                return true;
        return false;
    }
}
