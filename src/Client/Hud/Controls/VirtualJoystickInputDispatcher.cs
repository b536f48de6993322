using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Turns a drag that begins anywhere on its object into a stick: half the pad's width is a full push.</summary>
public sealed class VirtualJoystickInputDispatcher : InputDispatcherBase, IConsumableInput<Vector2>,
    IInitializePotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    public RectTransform? background;

    private Canvas? m_canvas;
    private bool ready;
    private Vector2 axisInput;

    public bool TryConsumeInput(out Vector2 value)
    {
        value = ready ? axisInput : default;
        return ready;
    }

    public void OnInitializePotentialDrag(PointerEventData data)
    {
        if (data.Button != PointerButton.Left)
        {
            data.PointerDrag = null;
            return;
        }
        // A thumb that moves a little wants to walk a little, at once.
        data.UseDragThreshold = false;
        Rest();
    }

    public void OnBeginDrag(PointerEventData data) => Follow(data);

    public void OnDrag(PointerEventData data) => Follow(data);

    public void OnEndDrag(PointerEventData data) => Rest();

    protected override void OnDisabled() => Rest();

    private void Follow(PointerEventData data)
    {
        m_canvas = m_canvas.OrNothing() ?? Canvas.Around(Transform);
        if (!background.IsAlive() || m_canvas == null)
            return;
        axisInput = 2 * (data.Position - data.PressPosition) / (background.Rect.Size * m_canvas.ScaleFactor);
        ready = true;
    }

    private void Rest() => (ready, axisInput) = (false, default);
}
