using System.Collections;

namespace Thornmaw.Engine;

/// <summary>A sequence of steps that the loop resumes once a frame, and the handle to stop it.</summary>
public sealed class Routine : Wait
{
    private readonly Stack<IEnumerator> _sequences = new();
    private readonly Behaviour? _host;
    private Wait? _wait;
    private double _waitEnd;
    private long _lastFrame;
    private bool _isStepping;

    internal Routine(Behaviour? host, IEnumerator steps)
    {
        _host = host;
        _sequences.Push(steps);
    }

    public bool IsRunning { get; private set; } = true;

    /// <summary>The exception that ended the routine early; it has been logged.</summary>
    public Exception? Fault { get; private set; }

    public override bool IsOver => !IsRunning;

    internal bool WaitsForFrameEnd => _wait is FrameEnd;

    /// <summary>Ends the routine and runs its open finally blocks. From inside, the current step finishes first.</summary>
    public void Stop()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        _host?.Forget(this);
        if (!_isStepping)
            Dispose();
    }

    /// <summary>Takes the next step if its wait is over; a second one in a frame only after a wait for the frame's end.</summary>
    internal void Resume()
    {
        if (!IsRunning || _isStepping)
            return;
        if (_wait is not FrameEnd && _lastFrame == Clock.FrameCount)
            return;
        if (_wait is { } wait && !IsWaitOver(wait))
            return;
        Step();
    }

    internal void Step()
    {
        _lastFrame = Clock.FrameCount;
        _wait = null;
        _isStepping = true;
        try
        {
            while (IsRunning && !Advance())
            { }
        }
        catch (Exception exception)
        {
            Fail(exception);
        }
        _isStepping = false;
        if (!IsRunning)
            Dispose();
    }

    private bool IsWaitOver(Wait wait)
    {
        try
        {
            return wait.IsOverSince(_waitEnd);
        }
        catch (Exception exception)
        {
            Fail(exception);
            return false;
        }
    }

    private void Fail(Exception fault)
    {
        Fault = fault;
        Log.Exception(fault, _host);
        Stop();
    }

    // True when the routine has something to wait for, or has ended.
    private bool Advance()
    {
        var steps = _sequences.Peek();
        if (!steps.MoveNext())
        {
            _sequences.Pop();
            (steps as IDisposable)?.Dispose();
            if (_sequences.Count == 0)
                Stop();
            return false;
        }
        switch (steps.Current)
        {
            case null:
                return true;
            case Wait wait:
                _wait = wait;
                _waitEnd = wait.Begin();
                return true;
            case IEnumerator inner:
                _sequences.Push(inner);
                return false;
            case var other:
                throw new InvalidOperationException($"A routine cannot wait for a {other.GetType().Name}.");
        }
    }

    private void Dispose()
    {
        while (_sequences.TryPop(out var steps))
        {
            try
            {
                (steps as IDisposable)?.Dispose();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, _host);
            }
        }
    }
}
