using Thornmaw.Engine;
using ZindleTools.Events;

namespace ZindleTools.Dispatchers;

// An object can be dragged once it has an OnDragDispatcher; the others tell more about the same drag.

public sealed class OnInitializePotentialDragDispatcher : EventSystemDispatcher, IInitializePotentialDragHandler
{
    public BaseEventDataEvent OnPrepareForDrag = new();

    public void OnInitializePotentialDrag(PointerEventData data) => OnPrepareForDrag.Invoke(data);
}

public sealed class OnBeginDragDispatcher : EventSystemDispatcher, IBeginDragHandler
{
    public BaseEventDataEvent OnDragBegin = new();

    public void OnBeginDrag(PointerEventData data) => OnDragBegin.Invoke(data);
}

public sealed class OnDragDispatcher : EventSystemDispatcher, IDragHandler
{
    public BaseEventDataEvent WhileDragging = new();

    public void OnDrag(PointerEventData data) => WhileDragging.Invoke(data);
}

public sealed class OnEndDragDispatcher : EventSystemDispatcher, IEndDragHandler
{
    public BaseEventDataEvent OnDragEnd = new();

    public void OnEndDrag(PointerEventData data) => OnDragEnd.Invoke(data);
}

public sealed class OnDropDispatcher : EventSystemDispatcher, IDropHandler
{
    public PointerEventDataEvent WhenDroppedOnto = new();

    public void OnDrop(PointerEventData data) => WhenDroppedOnto.Invoke(data);
}
