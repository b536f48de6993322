using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Tells the owner of a window that it has been open for long enough.</summary>
public sealed class TimedCloseComponent : Behaviour, IOnShow, IOnHide
{
    /// <summary>Seconds.</summary>
    public float CloseAfter;

    private Routine? _updateLoop;

    public Action<object?>? OnClose { get; set; }

    /// <summary>Handed to <see cref="OnClose"/>.</summary>
    public object? Data { get; set; }

    public void OnShowWindow()
    {
        if (_updateLoop is null)
            StartRoutine(CountDown(), out _updateLoop);
    }

    public void OnHideWindow()
    {
        StopRoutine(_updateLoop);
        _updateLoop = null;
    }

    private IEnumerator CountDown()
    {
        for (var elapsed = 0f; elapsed < CloseAfter; elapsed += Clock.FrameTime)
            yield return null;
        _updateLoop = null;
        OnClose?.Invoke(Data);
    }
}
