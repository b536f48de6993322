using System.Collections;

namespace Thornmaw.Engine;

/// <summary>A sequence of steps that the loop resumes once a frame, and the handle to stop it.</summary>
public sealed class Routine : Wait
{
    private readonly Stack<IEnumerator> _sequences = new();
    private readonly Behaviour _host;
    private Wait? _wait;

    internal Routine(Behaviour host, IEnumerator steps)
    {
        _host = host;
        _sequences.Push(steps);
    }

    public bool IsRunning { get; private set; } = true;

    public override bool IsOver => !IsRunning;

    internal bool WaitsForFrameEnd => _wait is FrameEnd;

    /// <summary>Ends the routine. From inside, the current step still finishes.</summary>
    public void Stop()
    {
        if (!IsRunning) return;
        IsRunning = false;
        _host.Forget(this);
    }

    internal void Resume()
    {
        if (!IsRunning || _wait is { IsOver: false }) return;
        _wait = null;
        try
        {
            while (IsRunning && _wait is null)
            {
                if (!_sequences.Peek().MoveNext())
                {
                    _sequences.Pop();
                    if (_sequences.Count > 0) continue;
                    Stop();
                    return;
                }
                switch (_sequences.Peek().Current)
                {
                    case null: return;
                    case Wait wait: _wait = wait; break;
                    case IEnumerator inner: _sequences.Push(inner); break;
                    case var other:
                        throw new InvalidOperationException($"A routine cannot wait for a {other.GetType().Name}.");
                }
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, _host);
            Stop();
        }
    }
}
