using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The stick on the screen: its base jumps under the thumb, its knob follows. With no thumb it reads its axes.</summary>
public sealed class VirtualJoystick : Behaviour, IPointerDownHandler
{
    private const int NoPointer = -2;
    private const int Mouse = -1;

    /// <summary>The stick's base.</summary>
    public RectTransform? virtualJoystickRectTransform;

    /// <summary>Where a thumb may come down.</summary>
    public RectTransform? holderRectTransform;

    /// <summary>Where the base may go.</summary>
    public RectTransform? virtualJoystickMoveCenterBounds;

    /// <summary>Faded while no thumb is down, and gone while the player uses something else.</summary>
    public CanvasGroup? restingGroup;

    public Image? bgImage;
    public Image? joystickImage;
    public Camera? mainCam;
    public string horizontalInputAxisName = "Horizontal";
    public string verticalInputAxisName = "Vertical";

    private int pointerID = NoPointer;
    private Vector2 _pressed;

    static VirtualJoystick() => GameLoop.WasReset += () => InputVector = default;

    /// <summary>On the ground, up to length 1.</summary>
    public static Vector2 InputVector { get; private set; }

    private Transform? CameraTransform => (mainCam = mainCam.OrNothing() ?? Camera.Main)?.Transform;

    public void OnPointerDown(PointerEventData data)
    {
        // Another thumb steers already.
        if (data.Button != PointerButton.Left || data.PointerId != pointerID && IsHeld(pointerID)
            || !holderRectTransform!.TryScreenToLocal(data.PressPosition, out var local))
            return;
        var place = holderRectTransform.Rect.FractionOf(local);
        if (place.X is <= 0 or >= 1 || place.Y is <= 0 or >= 1)
            return;
        (pointerID, _pressed) = (data.PointerId, data.PressPosition);
        virtualJoystickRectTransform!.AnchoredPosition = Bounds.Clamp(local);
        if (restingGroup != null)
            restingGroup.Alpha = 1;
    }

    /// <summary>The pointer is still down.</summary>
    internal static bool IsHeld(int pointer)
    {
        if (pointer == Mouse)
            return Devices.MouseHeld(0);
        foreach (var touch in Devices.Touches)
        {
            if (touch.FingerId == pointer)
                return !touch.IsOver;
        }
        return false;
    }

    protected override void OnFirstFrame() => Release();

    protected override void OnFrame()
    {
        switch (pointerID)
        {
            case NoPointer:
                if (restingGroup != null)
                    restingGroup.Alpha = Devices.UsesFingers ? 0.5f : 0;
                InputVector = CameraTransform.ToGround(new(Devices.RawAxis(horizontalInputAxisName), Devices.RawAxis(verticalInputAxisName)));
                break;
            case Mouse when Devices.MouseHeld(0):
                Drag(Devices.MousePosition);
                break;
            case Mouse:
                Release();
                break;
            default:
                FollowTouch();
                break;
        }
    }

    protected override void OnDisabled() => Release();

    private Rect Bounds
    {
        get
        {
            var bounds = virtualJoystickMoveCenterBounds!;
            return new(bounds.AnchoredPosition - bounds.Rect.Size / 2, bounds.Rect.Size);
        }
    }

    private void FollowTouch()
    {
        foreach (var touch in Devices.Touches)
        {
            if (touch.FingerId != pointerID)
                continue;
            if (touch.IsOver)
                Release();
            else
                Drag(touch.Position);
            return;
        }
    }

    private void Drag(Vector2 screen)
    {
        var pad = bgImage!.RectTransform;
        if (!pad.TryScreenToLocal(screen, out var local) || !pad.TryScreenToLocal(_pressed, out var start))
            return;
        // Measured from where the thumb came down, because near an edge the base can't move all the way under it.
        var stick = (2 * (local - start) / pad.Rect.Size).ClampedToOne();
        joystickImage!.RectTransform.AnchoredPosition = stick * pad.Rect.Size / 2;
        InputVector = CameraTransform.ToGround(stick);
    }

    private void Release()
    {
        (InputVector, pointerID) = (default, NoPointer);
        if (joystickImage.IsAlive())
            joystickImage.RectTransform.AnchoredPosition = default;
        if (virtualJoystickRectTransform.IsAlive() && virtualJoystickMoveCenterBounds.IsAlive())
            virtualJoystickRectTransform.AnchoredPosition = Bounds.Min;
    }
}
