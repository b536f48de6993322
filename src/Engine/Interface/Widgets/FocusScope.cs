using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Makes a screen or dialog usable with keys and gamepads. While it is the topmost one, some control is always selected, and
/// Cancel goes back one step.
/// </summary>
public sealed class FocusScope : InterfaceBehaviour
{
    /// <summary>A point that only a veil over the whole screen covers.</summary>
    private static readonly Vector2 Corner = new(1, 1);

    private static readonly List<FocusScope> Open = [];
    private static EventSystem? _madeToNavigate;

    private Selectable? _lastSelected;
    private Selectable? _pointedAt;
    private Vector2 _broughtTo;
    private bool _hadFocus;
    private bool _takesCancel;

    /// <summary>The scope that is drawn last; a popup may still lie over it.</summary>
    public static FocusScope? Top
    {
        get
        {
            FocusScope? top = null;
            foreach (var scope in Open)
            {
                if (CanvasGroup.AllowsInteraction(scope.Transform) && (top is null || scope.IsAbove(top)))
                    top = scope;
            }
            return top;
        }
    }

    /// <summary>Selected when the scope opens. Without it, the first control in reading order is.</summary>
    [Stored] public Selectable? First { get; set; }

    /// <summary>Cancel presses this button.</summary>
    [Stored] public Button? BackButton { get; set; }

    /// <summary>Raised by Cancel when there is no <see cref="BackButton"/>.</summary>
    [Stored] public EngineEvent OnBack { get; } = new();

    internal static void Reset()
    {
        Open.Clear();
        _madeToNavigate = null;
    }

    protected override void OnEnabled() => Open.Add(this);

    protected override void OnDisabled()
    {
        Open.Remove(this);
        (_hadFocus, _takesCancel, _lastSelected, _pointedAt) = (false, false, null, null);
        if (Top is not null || !_madeToNavigate.IsAlive())
            return;
        _madeToNavigate.SendNavigation = false;
        _madeToNavigate = null;
    }

    // _takesCancel was set in the frame before: a press that closes a popup must not also close the screen below.
    protected override void OnFrame()
    {
        if (!_takesCancel || EventSystem.Current is not { } system || IsCovered(system) || !system.Guard.TryCancel())
            return;
        if (BackButton.IsAlive())
            BackButton.Click();
        else
            OnBack.Invoke();
    }

    protected override void OnLateFrame()
    {
        var system = EventSystem.Current;
        var hasFocus = system is not null && Top == this && !IsCovered(system);
        if (hasFocus)
            KeepSelection(system!);
        (_hadFocus, _takesCancel) = (hasFocus, hasFocus && !Devices.IsTyping);
    }

    private void KeepSelection(EventSystem system)
    {
        // In a match, keys and sticks move the hero. They move the selection only while a screen is open, and only if no cursor
        // is moved with the stick.
        if (!system.SendNavigation || system == _madeToNavigate)
            (_madeToNavigate, system.SendNavigation) = (system, system.CurrentModule is not CursorInputModule);
        if (!system.SendNavigation)
        {
            BringCursor(system);
            return;
        }

        var selected = system.SelectedObject?.GetComponent<Selectable>();
        if (IsUsable(selected) && (_hadFocus || Holds(selected!)))
        {
            _lastSelected = selected;
            return;
        }
        Canvases.ForceUpdate();
        var wanted = IsUsable(_lastSelected) && !_lastSelected!.Commits ? _lastSelected : IsUsable(First) ? First : FirstByPlace();
        if (wanted is not null)
            wanted.Select();
        else if (IsUsable(selected) && !ControlSearch.IsReachable(selected!, selected))
            system.Select(null);
    }

    // On a screen with tabs, the open tab instead of the first one.
    private Selectable? FirstByPlace() =>
        ControlSearch.First(Transform, BackButton) is var first && first is Toggle { Group.Active: { } lit } && IsUsable(lit) ? lit : first;

    // Puts the gamepad's cursor on the first control, so that a player who keeps pressing the button hits it. While the window
    // still grows, the cursor goes along until the player moves it.
    private void BringCursor(EventSystem system)
    {
        if (!IsUsable(First) || system.CurrentModule is not CursorInputModule { Cursor: { } cursor }
            || First == _pointedAt && cursor.AnchoredPosition != _broughtTo)
            return;
        if (First != _pointedAt)
            Canvases.ForceUpdate();
        _pointedAt = First;
        cursor.Position = new(First!.RectTransform.ScreenRect.Center, 0);
        _broughtTo = cursor.AnchoredPosition;
    }

    // Whether something above this screen takes the keys: a dialog, or anything whose veil covers the corner of the screen.
    private bool IsCovered(EventSystem system) =>
        EventSystem.IsModal || (system.Raycast(Corner).SceneObject is { } hit && OrderOf(hit.Transform) > OrderOf(Transform));

    private bool Holds(Selectable control) => ControlSearch.IsBelow(control.Transform, Transform);

    private bool IsAbove(FocusScope other)
    {
        var (order, otherOrder) = (OrderOf(Transform), OrderOf(other.Transform));
        if (order != otherOrder)
            return order > otherOrder;
        if (ControlSearch.IsBelow(other.Transform, Transform))
            return false;
        for (var own = Transform; own.Parent is { } parent; own = parent)
        {
            for (var theirs = other.Transform; theirs is not null; theirs = theirs.Parent)
            {
                if (theirs.Parent == parent)
                    return own.SiblingIndex >= theirs.SiblingIndex;
            }
        }
        return true;
    }

    private static bool IsUsable(Selectable? control) => control is { IsActiveAndEnabled: true, IsInteractable: true };

    private static int OrderOf(Transform place)
    {
        var canvas = Canvas.Around(place);
        while (canvas is { OwnOrder: false, Outer: { } outer })
            canvas = outer;
        return canvas?.Order ?? 0;
    }
}
