namespace Thornmaw.Lockstep;

/// <summary>The frames of a session and the one way in which a tick is simulated.</summary>
internal sealed class SessionFrames : IDisposable
{
    private readonly ISessionHost _host;
    private readonly Stack<FrameBase> _spare = new();
    private readonly List<FrameBase> _all = [];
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

    /// <summary>The one before it.</summary>
    public FrameBase Previous { get; }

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
        // What a tick has to say was said when it was simulated for the first time.
        SimulationLog.Muted = frame.Number <= _newestTick;
        try
        {
            _host.OnSimulate(frame);
            _host.OnSimulateFinished(frame);
        }
        finally
        {
            SimulationLog.Muted = false;
            frame.ReleaseEvents();
        }
        _newestTick = int.Max(_newestTick, frame.Number);
    }

    public FrameBase Rent()
    {
        if (_spare.TryPop(out var frame))
            return frame;
        frame = _host.CreateFrame();
        _all.Add(frame);
        return frame;
    }

    public void Return(FrameBase frame) => _spare.Push(frame);

    public void Dispose()
    {
        foreach (var frame in _all)
            frame.Dispose();
    }
}
