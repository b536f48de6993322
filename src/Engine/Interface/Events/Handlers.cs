namespace Thornmaw.Engine;

/// <summary>Something that the event system can call.</summary>
public interface IEventHandler;

public interface IPointerEnterHandler : IEventHandler
{
    void OnPointerEnter(PointerEventData data);
}

public interface IPointerExitHandler : IEventHandler
{
    void OnPointerExit(PointerEventData data);
}

public interface IPointerDownHandler : IEventHandler
{
    void OnPointerDown(PointerEventData data);
}

/// <summary>Sent to the object that was pressed, wherever the pointer is released.</summary>
public interface IPointerUpHandler : IEventHandler
{
    void OnPointerUp(PointerEventData data);
}

/// <summary>Called before the release when the system takes the pointer away: the press must then have no effect.</summary>
public interface IPointerCancelHandler : IEventHandler
{
    void OnPointerCancel(PointerEventData data);
}

/// <summary>Pressed and released over the same object, without a drag in between.</summary>
public interface IPointerClickHandler : IEventHandler
{
    void OnPointerClick(PointerEventData data);
}

/// <summary>
/// A press that may become a drag. The handler can clear <see cref="PointerEventData.PointerDrag"/>, and no drag follows,
/// or <see cref="PointerEventData.UseDragThreshold"/>, and it begins with the first movement.
/// </summary>
public interface IInitializePotentialDragHandler : IEventHandler
{
    void OnInitializePotentialDrag(PointerEventData data);
}

public interface IBeginDragHandler : IEventHandler
{
    void OnBeginDrag(PointerEventData data);
}

/// <summary>Makes an object draggable. The other drag events are sent only to objects that have this handler.</summary>
public interface IDragHandler : IEventHandler
{
    void OnDrag(PointerEventData data);
}

public interface IEndDragHandler : IEventHandler
{
    void OnEndDrag(PointerEventData data);
}

/// <summary>Something that was dragged has been released here.</summary>
public interface IDropHandler : IEventHandler
{
    void OnDrop(PointerEventData data);
}

public interface IScrollHandler : IEventHandler
{
    void OnScroll(PointerEventData data);
}

public interface ISelectHandler : IEventHandler
{
    void OnSelect(BaseEventData data);
}

public interface IDeselectHandler : IEventHandler
{
    void OnDeselect(BaseEventData data);
}

/// <summary>Called in every frame while selected.</summary>
public interface IUpdateSelectedHandler : IEventHandler
{
    void OnUpdateSelected(BaseEventData data);
}

public interface IMoveHandler : IEventHandler
{
    void OnMove(AxisEventData data);
}

public interface ISubmitHandler : IEventHandler
{
    void OnSubmit(BaseEventData data);
}

public interface ICancelHandler : IEventHandler
{
    void OnCancel(BaseEventData data);
}
