using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Gives keys and gamepad to a popup while it is the topmost one, also in a match, where they otherwise steer the hero.
/// When it closes, the selection returns to where it was.
/// </summary>
public sealed class PopupFocus : Behaviour
{
    /// <summary>The open popups; the last one is the topmost.</summary>
    private static readonly List<PopupFocus> Open = [];

    /// <summary>Holds the buttons; the first one is selected.</summary>
    public Transform? Buttons;

    private SceneObject? _selectedBefore;
    private long _openedInFrame;

    static PopupFocus() => GameLoop.WasReset += Open.Clear;

    protected override void OnEnabled()
    {
        // A popup on a lower canvas lies beneath those that are open on higher ones.
        Open.Insert(1 + Open.FindLastIndex(other => OrderOf(other) <= OrderOf(this)), this);
        _openedInFrame = Clock.FrameCount;
        _selectedBefore = EventSystem.Current?.SelectedObject;
        EventSystem.IsModal = true;
    }

    // Late in the frame, so that the screens below still find the popup open when they see the key press that closes it.
    protected override void OnLateFrame()
    {
        if (Open[^1] != this || EventSystem.Current is not { } system)
            return;
        if (system.SelectedObject?.GetComponentInParent<PopupFocus>() != this)
            SelectAButton(system);
        if (Clock.FrameCount != _openedInFrame && system.Guard.TryCancel())
            GetComponent<MessagePrefab>()?.Back();
    }

    protected override void OnDisabled()
    {
        Open.Remove(this);
        EventSystem.IsModal = Open.Count > 0;
        // The next popup ignores the key in this frame, so that one press closes only one popup.
        if (Open.Count > 0)
            Open[^1]._openedInFrame = Clock.FrameCount;
        if (_selectedBefore is { IsDestroyed: false, ActiveInHierarchy: true } && _selectedBefore.GetComponent<Selectable>() is { Commits: false } control)
            control.Select();
    }

    private static int OrderOf(PopupFocus popup) => Canvas.Around(popup.Transform)?.Order ?? 0;

    // While a popup waits for the server, it may have no enabled button. Then nothing is selected, rather than what lies below.
    private void SelectAButton(EventSystem system)
    {
        var button = FirstButtonBelow(Buttons) ?? FirstButtonBelow(Transform);
        if (button is not null)
            button.Select();
        else
            system.Select(null);
    }

    private static Button? FirstButtonBelow(Transform? place) =>
        place?.SceneObject.GetComponentsInChildren<Button>().Find(static button => button is { IsInteractable: true, Commits: false });
}
