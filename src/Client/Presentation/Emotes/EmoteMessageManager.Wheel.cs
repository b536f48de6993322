using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

// The wheel: hold its button, point at an emote, let go.
public sealed partial class EmoteMessageManager : IPointerDownHandler, IPointerCancelHandler, IPointerUpHandler,
    IInitializePotentialDragHandler, IDragHandler, IEndDragHandler
{
    private const string ControlName = "Emote";

    /// <summary>Pixels, on a screen 1080 high, that the mouse moves before it points while a key holds the wheel.</summary>
    private const float MouseThreshold = 30;

    private static readonly Color PointedAt = new(1, 0.92156863f, 0.015686275f);

    /// <summary>Runs from the button to the slot that is pointed at.</summary>
    public UILineLinker? pointerLine;

    private int? pointerID;
    private EndButton? curButton;
    private bool _isHeldByKey;
    private Vector2 _mouseAtOpening;
    private Vector2 _lastWalkKeys;

    private static Vector2 WalkKeys => new(Devices.RawAxis("MoveHorizontal"), Devices.RawAxis("MoveVertical"));

    public void OnPointerDown(PointerEventData data)
    {
        if (data.Button == PointerButton.Left && TryOpenWheel())
            pointerID = data.PointerId;
    }

    public void OnInitializePotentialDrag(PointerEventData data)
    {
        if (data.PointerId != pointerID)
            data.PointerDrag = null;
    }

    /// <summary>Pointing at the button chooses nothing; between the slots the last choice stays.</summary>
    public void OnDrag(PointerEventData data)
    {
        if (data.PointerId != pointerID)
            return;
        if (emoteOpenButton.RectTransform.ContainsScreenPoint(data.Position))
            PointAt(null);
        foreach (var slot in buttonChoices)
        {
            if (slot.emoteID != "" && PlaceOf(slot).ContainsScreenPoint(data.Position))
                PointAt(slot);
        }
    }

    public void OnPointerCancel(PointerEventData data)
    {
        if (data.PointerId == pointerID)
            CloseWheel();
    }

    public void OnPointerUp(PointerEventData data)
    {
        if (data.PointerId == pointerID)
            LetGo();
    }

    public void OnEndDrag(PointerEventData data) => OnPointerUp(data);

    private static RectTransform PlaceOf(EndButton slot) => (RectTransform)slot.button.Transform;

    /// <summary>A key or a gamepad button holds the wheel too. Then a direction chooses: of the mouse, the aiming stick or the walking keys.</summary>
    private void FollowKey()
    {
        var player = Devices.Player(0);
        if (player.ButtonDown(ControlName) && TryOpenWheel())
            (_isHeldByKey, _mouseAtOpening, _lastWalkKeys) = (true, Devices.MousePosition, WalkKeys);
        if (!_isHeldByKey)
            return;
        if (player.ButtonDown("CancelAim") || Devices.WasInterrupted || !CanvasGroup.AllowsInteraction(Transform))
            CloseWheel();
        else if (!player.ButtonHeld(ControlName))
            LetGo();
        else if (ReadDirection(player) is var direction && direction != Vector2.Zero)
            PointAt(SlotTowards(direction));
    }

    private Vector2 ReadDirection(InputPlayer player)
    {
        if (Devices.LastController == ControllerType.Joystick)
            return new(player.RawAxis("AbilityHorizontal"), player.RawAxis("AbilityVertical"));
        // Only a key that goes down now counts, because the hero may be running all the while.
        var keys = WalkKeys;
        var pressed = (keys - _lastWalkKeys) * Vector2.Abs(keys);
        _lastWalkKeys = keys;
        if (pressed != Vector2.Zero)
        {
            _mouseAtOpening = Devices.MousePosition;
            return pressed;
        }
        var way = Devices.MousePosition - _mouseAtOpening;
        return way.Length() > MouseThreshold * Devices.ScreenSize.Y / 1080 ? way : Vector2.Zero;
    }

    /// <summary>Nothing for a direction that leads away from all slots.</summary>
    private EndButton? SlotTowards(Vector2 direction)
    {
        var (best, bestAgreement) = ((EndButton?)null, 0f);
        foreach (var slot in buttonChoices)
        {
            var way = Vector2.Normalize(PlaceOf(slot).ScreenRect.Center - emoteOpenButton.RectTransform.ScreenRect.Center);
            if (slot.emoteID != "" && Vector2.Dot(way, direction) is var agreement && agreement > bestAgreement)
                (best, bestAgreement) = (slot, agreement);
        }
        return best;
    }

    private bool TryOpenWheel()
    {
        if (timeTillNextMessage > 0 || pointerID != null || _isHeldByKey || !CanvasGroup.AllowsInteraction(Transform))
            return false;
        ShowWheel(true);
        return true;
    }

    private void LetGo()
    {
        curButton?.button.OnClick.Invoke();
        CloseWheel();
    }

    private void CloseWheel()
    {
        (pointerID, _isHeldByKey) = (null, false);
        ShowWheel(false);
    }

    private void ShowWheel(bool on)
    {
        WindowManager.ToggleCanvasGroup(canvasGroupOptions, on);
        PointAt(null);
    }

    private void PointAt(EndButton? slot)
    {
        curButton?.displayText.Color = Color.White;
        curButton = slot;
        slot?.displayText.Color = PointedAt;
        pointerLine?.lineEndTarget = slot == null ? null : PlaceOf(slot);
    }
}
