using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Closes a window by its buttons and by the back key, in the way that the window's owner says.</summary>
public sealed class CloseButtonComponent : Behaviour, IOnShow, IOnHide
{
    public List<Button> CloseButtons = [];
    public bool ActiveWindow;
    private Routine? _updateLoop;

    public Action? OnClose { get; set; }

    public void OnShowWindow()
    {
        foreach (var button in CloseButtons)
        {
            // A window may be shown again while it is open: one click closes it once.
            button.OnClick.RemoveListener(CloseButtonOnClick);
            button.OnClick.AddListener(CloseButtonOnClick);
        }
        if (_updateLoop is { IsRunning: true })
        {
            StartRoutine(ActivateNextFrame());
            return;
        }
        ActiveWindow = true;
        _updateLoop = StartRoutine(WatchBackKey());
    }

    /// <summary>The buttons lose the listeners of all others too: owners add theirs when they show the window.</summary>
    public void OnHideWindow()
    {
        StopRoutine(_updateLoop);
        _updateLoop = null;
        ActiveWindow = false;
        foreach (var button in CloseButtons)
            button.OnClick.RemoveAllListeners();
    }

    public void CloseButtonOnClick() => OnClose?.Invoke();

    private IEnumerator ActivateNextFrame()
    {
        yield return null;
        ActiveWindow = true;
    }

    private IEnumerator WatchBackKey()
    {
        while (true)
        {
            if (Devices.KeyDown(Key.Escape) && ActiveWindow)
                OnClose?.Invoke();
            yield return null;
        }
    }
}
