using Thornmaw.Engine;
using ZindleTools.Events;

namespace ZindleTools.Dispatchers;

// One event each, so that files can wire what pointers do to an object.

public sealed class OnPointerEnterDispatcher : EventSystemDispatcher, IPointerEnterHandler
{
    public BaseEventDataEvent OnEnter = new();

    public void OnPointerEnter(PointerEventData data) => OnEnter.Invoke(data);
}

public sealed class OnPointerExitDispatcher : EventSystemDispatcher, IPointerExitHandler
{
    public PointerEventDataEvent OnExit = new();

    public void OnPointerExit(PointerEventData data) => OnExit.Invoke(data);
}

public sealed class OnPointerDownDispatcher : MouseButtonDispatcher, IPointerDownHandler
{
    public BaseEventDataEvent OnDown = new();

    public void OnPointerDown(PointerEventData data)
    {
        if (Accepts(data))
            OnDown.Invoke(data);
    }
}

public sealed class OnPointerUpDispatcher : MouseButtonDispatcher, IPointerUpHandler
{
    public PointerEventDataEvent OnUp = new();

    public void OnPointerUp(PointerEventData data)
    {
        if (Accepts(data))
            OnUp.Invoke(data);
    }
}

public sealed class OnClickDispatcher : MouseButtonDispatcher, IPointerClickHandler
{
    public BaseEventDataEvent OnClick = new();

    public void OnPointerClick(PointerEventData data)
    {
        if (Accepts(data))
            OnClick.Invoke(data);
    }
}

public sealed class OnScrollDispatcher : EventSystemDispatcher, IScrollHandler
{
    public BaseEventDataEvent WhileScrolling = new();

    public void OnScroll(PointerEventData data) => WhileScrolling.Invoke(data);
}
