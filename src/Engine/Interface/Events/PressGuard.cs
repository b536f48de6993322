using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Lets the controls of a screen answer only what a player can have meant: a press that begins after the control has been there,
/// uncovered and at rest, for a moment, and only one for each gesture. Whoever clicks, taps or presses a key twice gets what once gives.
/// It sleeps while no screen is open, as in a running match, where every press counts at once. What costs something or starts a match
/// takes no press that was meant for whatever lay in its place before.
/// </summary>
public sealed class PressGuard
{
    /// <summary>Seconds: longer than the pause within a double click, shorter than it takes to read a button.</summary>
    private const double Pause = 0.3;

    /// <summary>Seconds in which somebody who clicks on and on at one spot may not have noticed that the screen is another one.</summary>
    private const double TimeToNotice = 1;

    private const double LookInterval = 0.05;

    /// <summary>Pixels, on a screen 1080 high: what moves less is at rest, and what is pressed as near is pressed again.</summary>
    private const float Nearby = 24;

    /// <summary>Where keys and gamepads press, far from all pointers.</summary>
    private static readonly Vector2 Keys = new(-10000);

    // The hand stays where it is when a scene gives way to another, which has an event system of its own.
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

    /// <summary>Whether this control would answer a press that began now, by whatever device. Without one: whether the screen would answer Cancel.</summary>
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

    /// <summary>The player has moved the selection, so it isn't new to anybody.</summary>
    internal void FollowStep() => _selected = _system.SelectedObject;

    /// <summary>Notices what has come, moved or been uncovered since the last look.</summary>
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
        // A control whose middle is always covered, by a part of its own card, answers all the same.
        var isOpen = control.IsInteractable && ControlSearch.IsReachable(control, control);
        if (isOpen && !control.WasOpen)
            control.ShownSince = control.SteadySince = Clock.UnscaledNow;
        control.WasOpen = isOpen;
    }

    private static Vector2 PlaceOnScreen(Selectable control) => control.RectTransform.ScreenRect.Center;

    // A list that somebody scrolls takes its controls along: they are still where they were in it.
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
