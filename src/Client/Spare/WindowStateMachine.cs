using System.Collections;
using Thornmaw.Client;
using Thornmaw.Engine;

namespace Corvane.Feature.StateMachines;

/// <summary>Switches between the pages of a screen, one window view for each state. Queued changes run one a frame.</summary>
public sealed class WindowStateMachine
{
    private readonly Dictionary<int, WindowView> _registry = [];
    private readonly Queue<Action> _actionQueue = [];
    private int _prevState;
    private int _state;

    public void RegisterState(int stateCode, WindowView window) => _registry.Add(stateCode, window);

    public void SetState(int state) => _actionQueue.Enqueue(() =>
    {
        (_prevState, _state) = (_state, state);
        if (!_registry.TryGetValue(state, out var next))
            return;
        if (!next.HideOnHideAll)
        {
            foreach (var view in _registry.Values)
            {
                view.SetReady();
                _actionQueue.Enqueue(view.OnHideWindow);
            }
        }
        next.SetReady();
        next.Content.OrNothing()?.SetActive(true);
        _actionQueue.Enqueue(next.OnShowWindow);
    });

    public void SetPrevState() => SetState(_prevState);

    public void HideAll() => _actionQueue.Enqueue(() =>
    {
        _prevState = _state = -1;
        foreach (var view in _registry.Values)
        {
            view.SetReady();
            view.Content.OrNothing()?.SetActive(false);
            _actionQueue.Enqueue(view.OnHideWindow);
        }
    });

    /// <summary>Takes one step at the end of the frame. The owner starts this routine again for the next.</summary>
    public IEnumerator Update()
    {
        yield return Wait.EndOfFrame;
        if (_actionQueue.TryDequeue(out var action))
            action();
    }
}
