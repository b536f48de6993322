namespace Thornmaw.Lockstep;

/// <summary>The frames of a session and the one way in which a tick is simulated.</summary>
internal sealed class SessionFrames
{
    private readonly ISessionHost _host;
    private readonly Stack<FrameBase> _spare = new();
    private int _newestTick;

    public SessionFrames(ISessionHost host)
    {
        _host = host;
        Verified = Rent();
        Predicted = Rent();
        Previous = Rent();
    }

    /// <summary>The newest frame that is final.</summary>
    public FrameBase Verified { get; }

    /// <summary>The newest frame, partly made from guessed inputs.</summary>
    public FrameBase Predicted { get; }

    /// <summary>The frame one tick before <see cref="Predicted"/>.</summary>
    public FrameBase Previous { get; }

    /// <summary>The session was destroyed, perhaps by a handler in the middle of a tick: the host isn't called again.</summary>
    public bool Ended { get; set; }

    public void Start()
    {
        Verified.IsVerified = true;
        _host.OnGameStart(Verified);
        Verified.ReleaseEvents();
        Predicted.CopyFrom(Verified);
        Previous.CopyFrom(Verified);
    }

    public void Simulate(FrameBase frame, InputSet inputs, bool verified)
    {
        frame.Number++;
        frame.IsVerified = verified;
        frame.Inputs.CopyFrom(inputs);
        if (Ended)
            return;
        // A repeated tick has logged its messages already, but with the confirmed inputs it may run into new errors.
        (SimulationLog.Muted, SimulationLog.KeepsFaults) = (frame.Number <= _newestTick, verified);
        try
        {
            _host.OnSimulate(frame);
            // The handlers of events may log: each event is delivered only once, and that is often in a repeated tick.
            SimulationLog.Muted = false;
            if (!Ended)
                _host.OnSimulateFinished(frame);
        }
        finally
        {
            (SimulationLog.Muted, SimulationLog.KeepsFaults) = (false, false);
            frame.ReleaseEvents();
        }
        _newestTick = int.Max(_newestTick, frame.Number);
    }

    public FrameBase Rent() => _spare.TryPop(out var frame) ? frame : _host.CreateFrame();

    public void Return(FrameBase frame) => _spare.Push(frame);
}
