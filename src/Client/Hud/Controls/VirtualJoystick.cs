using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The stick on the screen: its base jumps below the thumb, its knob follows. Without a thumb it shows the keys.</summary>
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

    /// <summary>Faded while no thumb is down, and gone where there are only keys.</summary>
    public CanvasGroup? restingGroup;

    public Image? bgImage;
    public Image? joystickImage;
    public Camera? mainCam;
    public string horizontalInputAxisName = "Horizontal";
    public string verticalInputAxisName = "Vertical";

    private int pointerID = NoPointer;

    static VirtualJoystick() => GameLoop.WasReset += () => InputVector = default;

    /// <summary>On the ground, up to length 1.</summary>
    public static Vector2 InputVector { get; private set; }

    private Transform? CameraTransform => (mainCam = mainCam.OrNothing() ?? Camera.Main)?.Transform;

    public void OnPointerDown(PointerEventData data)
    {
        if (data.Button != PointerButton.Left || !holderRectTransform!.TryScreenToLocal(data.Position, out var local))
            return;
        var place = holderRectTransform.Rect.FractionOf(local);
        if (place.X is <= 0 or >= 1 || place.Y is <= 0 or >= 1)
            return;
        pointerID = data.PointerId;
        virtualJoystickRectTransform!.AnchoredPosition = Bounds.Clamp(local);
        if (restingGroup != null)
            restingGroup.Alpha = 1;
    }

    protected override void OnFirstFrame() => Release();

    protected override void OnFrame()
    {
        switch (pointerID)
        {
            case NoPointer:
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
        if (!pad.TryScreenToLocal(screen, out var local))
            return;
        var stick = (2 * (local - pad.Rect.Center) / pad.Rect.Size).ClampedToOne();
        joystickImage!.RectTransform.AnchoredPosition = stick * pad.Rect.Size / 2;
        InputVector = CameraTransform.ToGround(stick);
    }

    private void Release()
    {
        (InputVector, pointerID) = (default, NoPointer);
        if (restingGroup.IsAlive())
            restingGroup.Alpha = Devices.SupportsTouch ? 0.5f : 0;
        if (joystickImage.IsAlive())
            joystickImage.RectTransform.AnchoredPosition = default;
        if (virtualJoystickRectTransform.IsAlive() && virtualJoystickMoveCenterBounds.IsAlive())
            virtualJoystickRectTransform.AnchoredPosition = Bounds.Min;
    }
}
