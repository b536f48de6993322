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

    /// <summary>Whether it closes without being forced to.</summary>
    public bool HideOnHideAll = true;

    private readonly Promise _dataReady = new("Data of a window");

    /// <summary>What the window is to be once its data is there; nothing before it was first shown or hidden.</summary>
    private bool? _awaited;

    /// <summary>Runs when the view has taken note of being shown.</summary>
    public Action? OnShow { get; set; }

    public Action? OnHide { get; set; }

    public virtual void OnShowWindow() => ScheduleVisibility(true);

    public virtual void OnHideWindow() => ScheduleVisibility(false);

    /// <summary>What waited for the data runs now.</summary>
    public void SetReady()
    {
        if (_dataReady.IsPending)
            _dataReady.Resolve();
    }

    // Many windows have no data to wait for, and a promise for each visit would never settle.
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
