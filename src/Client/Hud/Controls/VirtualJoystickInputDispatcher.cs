using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Turns a drag that begins anywhere on its object into a stick: half the pad's width is a full push.</summary>
public sealed class VirtualJoystickInputDispatcher : InputDispatcherBase, IConsumableInput<Vector2>,
    IInitializePotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    /// <summary>A thumb never lies quite still, so shorter drags than this are ignored.</summary>
    private const float Tremble = 0.15f;

    public RectTransform? background;

    private Canvas? m_canvas;
    private bool ready;
    private int? _pointer;
    private Vector2 axisInput;

    public bool TryConsumeInput(out Vector2 value)
    {
        value = ready ? axisInput : default;
        return ready;
    }

    public void OnInitializePotentialDrag(PointerEventData data)
    {
        // One thumb steers: another one that comes down beside it must not stop the hero.
        if (data.Button != PointerButton.Left || _pointer is { } steering && steering != data.PointerId && VirtualJoystick.IsHeld(steering))
        {
            data.PointerDrag = null;
            return;
        }
        data.UseDragThreshold = false;
        Rest();
        _pointer = data.PointerId;
    }

    public void OnBeginDrag(PointerEventData data) => Follow(data);

    public void OnDrag(PointerEventData data) => Follow(data);

    public void OnEndDrag(PointerEventData data) => Rest();

    protected override void OnFrame()
    {
        if (_pointer is not { } steering || !VirtualJoystick.IsHeld(steering))
            TakeWaitingThumb();
    }

    protected override void OnDisabled() => Rest();

    /// <summary>A dead hero has no stick. A thumb that comes down there meanwhile steers as soon as the stick is back.</summary>
    private void TakeWaitingThumb()
    {
        if (EventSystem.Current?.CurrentModule is not PointerInputModule module)
            return;
        foreach (var touch in Devices.Touches)
        {
            if (touch.IsOver || module.GetPointerEventData(touch.FingerId) is not { PointerDrag: null, PressRaycast.IsValid: false } thumb
                || thumb.CurrentRaycast.SceneObject != SceneObject || !((RectTransform)Transform).ContainsScreenPoint(thumb.PressPosition))
                continue;
            (thumb.PointerDrag, thumb.Dragging) = (SceneObject, true);
            GetComponent<VirtualJoystick>()?.OnPointerDown(thumb);
            OnInitializePotentialDrag(thumb);
            Follow(thumb);
            return;
        }
    }

    private void Follow(PointerEventData data)
    {
        m_canvas = m_canvas.OrNothing() ?? Canvas.Around(Transform);
        if (!background.IsAlive() || m_canvas == null)
            return;
        axisInput = 2 * (data.Position - data.PressPosition) / (background.Rect.Size * m_canvas.ScaleFactor);
        if (axisInput.LengthSquared() < Tremble * Tremble)
            axisInput = Vector2.Zero;
        ready = true;
    }

    private void Rest() => (ready, axisInput, _pointer) = (false, default, null);
}
