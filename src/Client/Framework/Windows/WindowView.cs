using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>
/// The root of a window: a screen, an overlay or a popup host. Its content is switched on and off; the root object stays
/// active. What the view itself does on showing and hiding waits until its data is ready.
/// </summary>
public class WindowView : View, IOnShow, IOnHide
{
    /// <summary>Windows with a higher value lie over those with a lower one.</summary>
    public int DrawOrder;

    /// <summary>The part that is switched on and off.</summary>
    public SceneObject? Content;

    public bool DestroyOnClose;

    /// <summary>Whether the window closes without being forced to.</summary>
    public bool HideOnHideAll = true;

    private readonly Promise _dataReady = new("Data of a window");

    /// <summary>Whether the window is to be visible once its data is ready; null until it is first shown or hidden.</summary>
    private bool? _awaited;

    /// <summary>Runs when the window is shown and its data is ready.</summary>
    public Action? OnShow { get; set; }

    public Action? OnHide { get; set; }

    public virtual void OnShowWindow() => ScheduleVisibility(true);

    public virtual void OnHideWindow() => ScheduleVisibility(false);

    /// <summary>Reports that the data is ready, and applies a showing or hiding that has waited for it.</summary>
    public void SetReady()
    {
        if (_dataReady.IsPending)
            _dataReady.Resolve();
    }

    // Only the first call waits on the promise: many windows never call SetReady, and their continuations would pile up.
    private void ScheduleVisibility(bool visible)
    {
        var isFirst = _awaited is null;
        _awaited = visible;
        if (!_dataReady.IsPending)
            Log.Guard(Apply, this);
        else if (isFirst)
            _dataReady.Done(() => Log.Guard(Apply, this));
    }

    private void Apply()
    {
        var visible = _awaited == true;
        (visible ? OnShow : OnHide)?.Invoke();
        Content.OrNothing()?.SetActive(visible);
    }
}

/// <summary>Base of the mediators of windows.</summary>
public class WindowMediator : Mediator;
