using Thornmaw.Engine;

namespace ZindleTools.Dispatchers;

[Flags]
public enum MouseButtons
{
    LeftOrTouch = 1,
    Middle = 2,
    Right = 4,
}

/// <summary>Reacts only to certain mouse buttons. None is chosen at first, so a file must name them.</summary>
public abstract class MouseButtonDispatcher : EventSystemDispatcher
{
    public MouseButtons mouseButtons;

    protected bool Accepts(PointerEventData data) => mouseButtons.HasFlag(data.Button switch
    {
        PointerButton.Right => MouseButtons.Right,
        PointerButton.Middle => MouseButtons.Middle,
        _ => MouseButtons.LeftOrTouch,
    });
}
