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
            // A window may be shown again while it is open, and must not get a second listener.
            button.OnClick.RemoveListener(CloseButtonOnClick);
            button.OnClick.AddListener(CloseButtonOnClick);
        }
        if (_updateLoop is { IsRunning: true })
        {
            StartRoutine(ActivateNextFrame());
            return;
        }
        _updateLoop = StartRoutine(WatchBackKey());
        ActiveWindow = true;
    }

    /// <summary>Removes all listeners of the buttons. The window's owner adds its own each time it shows the window.</summary>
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
            // Not in the frame of opening: the key that led back to this window must not close it too.
            yield return null;
            if (Devices.ButtonDown("Cancel") && ActiveWindow && !MessageManager.IsAnyOpen)
                OnClose?.Invoke();
        }
    }
}
