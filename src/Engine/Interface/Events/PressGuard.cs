using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Protects the controls of a screen against presses that the player didn't mean. A control answers only if it was there,
/// uncovered and at rest, for a moment before the press, and only once for each gesture, so that a double click counts as one. A
/// control that costs something or starts a match also ignores presses meant for what was in its place before. While no screen is
/// open, as in a running match, every press counts.
/// </summary>
public sealed class PressGuard
{
    /// <summary>Seconds: longer than the pause within a double click, shorter than it takes to read a button.</summary>
    private const double Pause = 0.3;

    /// <summary>Seconds in which a player who keeps clicking at one spot may not notice that the screen has changed.</summary>
    private const double TimeToNotice = 1;

    private const double LookInterval = 0.05;

    /// <summary>
    /// Pixels, on a screen 1080 high. A control that has moved less is at rest; a press that is closer to the last one is at the
    /// same spot.
    /// </summary>
    private const float Nearby = 24;

    /// <summary>Stands for the position of presses by keys and gamepads, far from all pointers.</summary>
    private static readonly Vector2 Keys = new(-10000);

    // Static, because the player's hand stays where it is when another scene opens, which has an event system of its own.
    private static double _pressedAt = double.NegativeInfinity;
    private static Vector2 _pressedPlace;
    private static Selectable? _pressed;

    private readonly EventSystem _system;
    private double _nextLook;
    private long _answeredInFrame;
    private FocusScope? _screen;
    private double _screenSince;
    private SceneObject? _selected;
    private double _selectedSince;

    internal PressGuard(EventSystem system) => _system = system;

    /// <summary>A press has been answered in this frame.</summary>
    public bool HasAnswered => _answeredInFrame == Clock.FrameCount;

    /// <summary>
    /// Whether this control would answer a press that began now, by whatever device. Without a control: whether the screen would
    /// answer Cancel.
    /// </summary>
    public bool IsReady(Selectable? control)
    {
        Look();
        if (control is null)
            return Takes(null, Keys, _screenSince);
        Look(control);
        return Takes(control, PlaceOnScreen(control), control.SteadySince) && TakesSubmit(control);
    }

    /// <summary>True when Cancel goes down in this frame and the topmost screen answers it. Only the first to ask gets it.</summary>
    public bool TryCancel() => Devices.ButtonDown("Cancel") && Note(Takes(null, Keys, _screenSince), null, Keys);

    internal static void Reset() => (_pressedAt, _pressedPlace, _pressed) = (double.NegativeInfinity, Vector2.Zero, null);

    /// <summary>A pointer comes down on a control. False when the control has to ignore that.</summary>
    internal bool TryPress(Selectable control, Vector2 place)
    {
        Look(control);
        return Note(Takes(control, place, control.SteadySince), control, place);
    }

    /// <summary>A key or button presses the selected control. False when the control has to ignore that.</summary>
    internal bool TrySubmit(Selectable control)
    {
        Look(control);
        return Note(TakesSubmit(control), control, Keys);
    }

    /// <summary>The player has moved the selection, so the newly selected control may answer at once.</summary>
    internal void FollowStep() => _selected = _system.SelectedObject;

    /// <summary>Notes which controls have appeared, moved or been uncovered since the last look.</summary>
    internal void Look()
    {
        var now = Clock.UnscaledNow;
        var screen = EventSystem.IsModal ? null : FocusScope.Top;
        if (screen != _screen)
            (_screen, _screenSince) = (screen, now);
        if (_system.SelectedObject != _selected)
            (_selected, _selectedSince) = (_system.SelectedObject, now);
        if (now < _nextLook || !IsAwake)
            return;
        _nextLook = now + LookInterval;
        foreach (var control in ControlSearch.Enabled)
            Look(control);
    }

    private static bool IsAwake => FocusScope.Top is not null || EventSystem.IsModal;

    private static float Tolerance => Nearby * Devices.ScreenSize.Y / 1080;

    private static void Look(Selectable control)
    {
        var place = PlaceInList(control);
        if (Vector2.Distance(place, control.SteadyPlace) > Tolerance)
            (control.SteadyPlace, control.SteadySince) = (place, Clock.UnscaledNow);
        // Being uncovered restarts the wait, being covered doesn't: a control that its own card always covers still answers.
        var isOpen = control.IsInteractable && ControlSearch.IsReachable(control, control);
        if (isOpen && !control.WasOpen)
            control.ShownSince = control.SteadySince = Clock.UnscaledNow;
        control.WasOpen = isOpen;
    }

    private static Vector2 PlaceOnScreen(Selectable control) => control.RectTransform.ScreenRect.Center;

    // The position within the scrolled content, so that scrolling a list doesn't count as a movement of its controls.
    private static Vector2 PlaceInList(Selectable control) =>
        control.Transform.Parent?.SceneObject.GetComponentInParent<ScrollView>()?.Content.OrNothing() is { } content
            ? PlaceOnScreen(control) - content.ScreenRect.Center
            : PlaceOnScreen(control);

    private bool TakesSubmit(Selectable control) => Takes(control, Keys, Math.Max(control.ShownSince, Math.Max(_screenSince, _selectedSince)));

    private bool Takes(Selectable? control, Vector2 place, double since)
    {
        var now = Clock.UnscaledNow;
        var isSameSpot = Vector2.Distance(place, _pressedPlace) < Tolerance;
        var isSameGesture = isSameSpot && now < _pressedAt + Pause;
        var isMeantForAnother = isSameSpot && place != Keys && control is { Commits: true } && control != _pressed && now < control.ShownSince + TimeToNotice;
        return (!isSameGesture || control is { AnswersAgainAtOnce: true }) && !isMeantForAnother && (now >= since + Pause || !IsAwake);
    }

    private bool Note(bool isTaken, Selectable? control, Vector2 place)
    {
        if (!isTaken)
            return false;
        _answeredInFrame = Clock.FrameCount;
        if (IsAwake)
            (_pressedAt, _pressedPlace, _pressed) = (Clock.UnscaledNow, place, control);
        return true;
    }
}
