using Thornmaw.Engine;
using ZindleTools.Events;

namespace ZindleTools.Dispatchers;

// What happens to an object that keys and sticks have reached.

public sealed class OnSelectDispatcher : EventSystemDispatcher, ISelectHandler
{
    public BaseEventDataEvent OnSelection = new();

    public void OnSelect(BaseEventData data) => OnSelection.Invoke(data);
}

public sealed class OnUpdateSelectedDispatcher : EventSystemDispatcher, IUpdateSelectedHandler
{
    public BaseEventDataEvent WhileSelected = new();

    public void OnUpdateSelected(BaseEventData data) => WhileSelected.Invoke(data);
}

public sealed class OnSubmitDispatcher : EventSystemDispatcher, ISubmitHandler
{
    public BaseEventDataEvent OnSubmission = new();

    public void OnSubmit(BaseEventData data) => OnSubmission.Invoke(data);
}

public sealed class OnCancelDispatcher : EventSystemDispatcher, ICancelHandler
{
    public BaseEventDataEvent OnCanceled = new();

    public void OnCancel(BaseEventData data) => OnCanceled.Invoke(data);
}
