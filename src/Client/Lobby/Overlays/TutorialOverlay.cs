using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Dims the menu around one control and says what that is for. It takes no press away from the screen below: using the control
/// ends it, and so do Escape, B and a press anywhere else. While something covers the control, it waits unseen.
/// </summary>
public sealed class TutorialOverlay : InterfaceBehaviour
{
    /// <summary>From the edge of the control to the middle of the card, past the arrow.</summary>
    private const float CardDistance = 230;

    /// <summary>A control higher than this has the card at its side.</summary>
    private const float TallControl = 260;

    private const float CardMargin = 90;

    private static readonly List<TutorialOverlay> Waiting = [];
    private static readonly List<RaycastResult> Hits = [];

    /// <summary>The path of the control, from the root of the menu.</summary>
    public string targetPath = "";

    /// <summary>Paths of objects that need the player's full attention: while one of them shows, the overlay waits.</summary>
    public List<string> waitsFor = [];

    public SceneObject shown = null!;
    public TutorialPointer[] pointers = [];
    public FocusScope focus = null!;
    public RectTransform card = null!;

    /// <summary>Whether a press elsewhere, which may be accidental, hides the overlay only for a while.</summary>
    public bool comesBack;

    /// <summary>Holds the arrow; turned over for controls in the upper half.</summary>
    public Transform tip = null!;

    private bool _canBeShown;
    private bool _isPassedOver;

    [Stored] public EngineEvent OnUsed { get; } = new();

    /// <summary>The control. When it is set directly, <see cref="targetPath"/> isn't used.</summary>
    public Selectable? Target { get; set; }

    /// <summary>Called when the player dismisses the overlay. The rest of its tutorial step is dropped too.</summary>
    public void Dismiss()
    {
        SceneObject.SetActive(false);
        var owner = SceneObject.Transform.Parent;
        owner?.GetComponent<TutorialStep>()?.Abandon();
        owner?.GetComponent<PathHelper>()?.Dismiss(SceneObject);
    }

    protected override void OnEnabled()
    {
        Waiting.Add(this);
        _canBeShown = _isPassedOver = false;
        shown.SetActive(false);
    }

    protected override void OnDisabled() => Waiting.Remove(this);

    protected override void OnLateFrame()
    {
        if (shown.ActiveSelf && Target.IsAlive() && HasBeenAnswered((RectTransform)Target.Transform))
            return;
        Target = Target.OrNothing() ?? Transform.FindInTree<Selectable>(targetPath);
        // A quick player may have opened the tab before the overlay could point at it.
        if (Target is Toggle { IsOn: true, IsActiveAndEnabled: true })
        {
            SceneObject.SetActive(false);
            OnUsed.Invoke();
            return;
        }
        var isInSight = Target is { IsActiveAndEnabled: true, IsInteractable: true } && IsOnTop(Target)
            && !waitsFor.Exists(path => Transform.FindInTree<Transform>(path) is { SceneObject.ActiveInHierarchy: true });
        _isPassedOver &= isInSight;
        _canBeShown = isInSight && !_isPassedOver;
        // Of several overlays only the newest shows, because it belongs to what the player is doing now.
        if (Waiting.FindLast(static overlay => overlay._canBeShown) == this)
            PointAt(Target!);
        else
            shown.SetActive(false);
    }

    private void PointAt(Selectable target)
    {
        var place = (RectTransform)target.Transform;
        foreach (var pointer in pointers)
            pointer.Target = place;
        focus.First = target;
        PlaceCard(place.ScreenRect);
        foreach (var overlay in Waiting)
            overlay.shown.SetActive(overlay == this);
    }

    private bool HasBeenAnswered(RectTransform target)
    {
        var (isSubmit, selected) = (Devices.ButtonDown("Submit"), EventSystem.Current?.SelectedObject);
        var (isOnTarget, isOnCard) = isSubmit
            ? (selected == target.SceneObject, selected?.Transform.IsBelow(card) == true)
            : (target.ScreenRect.Contains(Devices.MousePosition), card.ScreenRect.Contains(Devices.MousePosition));
        if (isOnTarget && (isSubmit || Devices.MouseUp(0)))
        {
            SceneObject.SetActive(false);
            OnUsed.Invoke();
        }
        else if (!isOnTarget && !isOnCard && (isSubmit || Devices.MouseDown(0)))
        {
            PassOver();
        }
        return !IsActiveAndEnabled;
    }

    private void PassOver()
    {
        if (comesBack)
            _isPassedOver = true;
        else
            Dismiss();
    }

    private bool IsOnTop(Selectable target)
    {
        Hits.Clear();
        EventSystem.Current?.RaycastAll(((RectTransform)target.Transform).ScreenRect.Center, Hits);
        // Another overlay's card doesn't count as covering the control, because it is hidden when this overlay shows.
        foreach (var hit in Hits)
        {
            if (hit.SceneObject is { } top && top.GetComponentInParent<TutorialOverlay>() == null)
                return top.GetComponentInParent<Selectable>() == target;
        }
        return false;
    }

    private void PlaceCard(Rect onScreen)
    {
        var scale = Canvas!.ScaleFactor;
        var (screen, middle, size) = (Devices.ScreenSize / scale, onScreen.Center / scale, onScreen.Size / scale);
        var inwards = new Vector2(middle.X < screen.X / 2 ? 1 : -1, middle.Y < screen.Y / 2 || size.Y > TallControl ? 1 : -1);
        var room = card.Rect.Size / 2 + new Vector2(CardMargin);
        var place = size.Y > TallControl
            ? middle + Vector2.UnitX * inwards.X * (size.X / 2 + room.X)
            : middle + Vector2.UnitY * inwards.Y * (size.Y / 2 + CardDistance);
        card.AnchoredPosition = Vector2.Clamp(place, room, screen - room) - screen / 2;
        tip.LocalRotation = Rotations.Euler(0, 0, inwards.Y > 0 ? 0 : 180);
    }
}
