using System.Collections;

namespace Thornmaw.Engine;

/// <summary>
/// A component with a life cycle. Hooks run in this order: created (once, on first activation), enabled, first frame,
/// then every frame and late frame, disabled, destroyed. Override only what is needed: the loop never visits a
/// behaviour whose class leaves the frame hooks alone.
/// </summary>
public abstract class Behaviour : Component
{
    internal int FrameIndex = -1;
    internal int LateFrameIndex = -1;
    private bool _enabled = true;
    private bool _created;
    private bool _running;
    private bool _pausing;
    private bool _hadFirstFrame;
    private List<Routine>? _routines;
    private List<(object Source, Delegate Listener, Action<object, Delegate> Remove, Until Until)>? _listening;

    /// <summary>The component's own switch; it runs only while its object is active too.</summary>
    [Stored]
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled == value)
                return;
            if (value)
            {
                _enabled = true;
                if (SceneObject.ActiveInHierarchy)
                    Run();
            }
            else
            {
                Pause();
                _enabled = false;
            }
        }
    }

    public bool IsActiveAndEnabled => !IsDestroyed && _running;

    protected virtual void OnCreated() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnFirstFrame() { }
    protected virtual void OnFrame() { }
    protected virtual void OnLateFrame() { }
    protected virtual void OnDisabled() { }
    protected virtual void OnDestroyed() { }

    /// <summary>The window gained or lost the focus.</summary>
    protected virtual void OnFocus(bool focused) { }

    /// <summary>The object's rectangle has another size. Runs once a frame, before drawing.</summary>
    protected virtual void OnSizeChanged() { }

    /// <summary>A rectangle is about to move to another place in the tree, or something above it is.</summary>
    protected virtual void OnParentChanging() { }

    protected virtual void OnParentChanged() { }

    /// <summary>A canvas group above may have changed. Also runs after enabling, so that nobody starts with a stale state.</summary>
    protected virtual void OnCanvasGroupChanged() { }

    /// <summary>Adds a listener to an event, and removes it again when this behaviour is disabled or destroyed.</summary>
    public void Listen<TListener>(IListenable<TListener> source, TListener listener, Until until = Until.Disabled) where TListener : Delegate
    {
        source.AddListener(listener);
        (_listening ??= []).Add((source, listener, static (from, added) => ((IListenable<TListener>)from).RemoveListener((TListener)added), until));
    }

    /// <summary>
    /// Starts a routine and runs it to its first wait before returning. It ends when it is stopped or when the object is
    /// deactivated or destroyed; switching off only this component leaves it running.
    /// </summary>
    public Routine StartRoutine(IEnumerator steps)
    {
        StartRoutine(steps, out var routine);
        return routine;
    }

    /// <summary>The handle is in place before the first step runs, so that the routine can stop itself by it.</summary>
    public void StartRoutine(IEnumerator steps, out Routine handle)
    {
        if (!SceneObject.ActiveInHierarchy)
            throw new InvalidOperationException($"'{Name}' is not active, so {GetType().Name} cannot start a routine on it.");
        handle = new Routine(this, steps);
        (_routines ??= []).Add(handle);
        GameLoop.Start(handle);
    }

    /// <summary>Runs an action after so many scaled seconds; it is dropped when the object is deactivated before.</summary>
    public Routine Delay(float seconds, Action action)
    {
        return StartRoutine(Steps());

        IEnumerator Steps()
        {
            yield return Wait.Seconds(seconds);
            action();
        }
    }

    /// <summary>Runs an action again and again, first after so many scaled seconds, until the routine is stopped.</summary>
    public Routine Repeat(float seconds, Action action)
    {
        return StartRoutine(Steps());

        IEnumerator Steps()
        {
            var wait = Wait.Seconds(seconds);
            while (true)
            {
                yield return wait;
                Guard(action);
            }
        }
    }

    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopAllRoutines()
    {
        if (_routines is null)
            return;
        foreach (var routine in _routines.ToArray())
            routine.Stop();
    }

    internal void Forget(Routine routine) => _routines?.Remove(routine);

    internal override void Activate()
    {
        if (!_created)
        {
            _created = true;
            Guard(OnCreated);
        }
        if (_enabled && SceneObject.ActiveInHierarchy)
            Run();
    }

    internal override void Deactivate()
    {
        Pause();
        StopAllRoutines();
    }

    internal override void Finish()
    {
        StopListening(Until.Destroyed);
        if (!_created)
            return;
        _created = false;
        Guard(OnDestroyed);
    }

    internal void RunFirstFrame()
    {
        if (_hadFirstFrame || !_running)
            return;
        _hadFirstFrame = true;
        Guard(OnFirstFrame);
    }

    // Doesn't use Guard, which would need a new delegate for every behaviour in every frame.
    internal void RunFrame()
    {
        try
        {
            OnFrame();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }

    internal void RunLateFrame()
    {
        try
        {
            OnLateFrame();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }

    internal void Tell(RectangleChange change)
    {
        if (!_running)
            return;
        try
        {
            switch (change)
            {
                case RectangleChange.Size:
                    OnSizeChanged();
                    break;
                case RectangleChange.ParentChanging:
                    OnParentChanging();
                    break;
                case RectangleChange.ParentChanged:
                    OnParentChanged();
                    break;
                default:
                    OnCanvasGroupChanged();
                    break;
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }

    internal void RunFocus(bool focused) => Guard(() => OnFocus(focused));

    private void Run()
    {
        if (_running || IsDestroyed)
            return;
        _running = true;
        GameLoop.Add(this, !_hadFirstFrame);
        try
        {
            OnEnabled();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
        if (Transform is RectTransform)
            Tell(RectangleChange.CanvasGroup);
    }

    // The component still counts as active inside OnDisabled, so that it can ask for a last layout rebuild there.
    private void Pause()
    {
        if (!_running || _pausing)
            return;
        _pausing = true;
        StopListening(Until.Disabled);
        try
        {
            OnDisabled();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
        _pausing = false;
        _running = false;
        GameLoop.Remove(this);
    }

    private void StopListening(Until reached)
    {
        for (var i = (_listening?.Count ?? 0) - 1; i >= 0; i--)
        {
            var (source, listener, remove, until) = _listening![i];
            if (until > reached)
                continue;
            _listening.RemoveAt(i);
            remove(source, listener);
        }
    }

    // One faulty hook must not stop the others. Methods that call hooks often catch exceptions themselves, to save the delegate.
    private void Guard(Action hook) => Log.Guard(hook, this);
}
