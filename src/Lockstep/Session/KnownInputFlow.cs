namespace Thornmaw.Lockstep;

/// <summary>All inputs are at hand, the player's own or recorded ones: each tick is simulated once and final at once.</summary>
internal sealed class KnownInputFlow(Session session, SessionFrames frames, ISessionHost host, SessionConfig config) : ISessionFlow
{
    private readonly InputSet _inputs = new(config.Actors.Length);
    private readonly IReplayProvider? _replay = config.Replay;

    public long Accumulated { get; private set; }

    public bool Finished { get; private set; }

    public void Update(long elapsed)
    {
        var length = session.Settings.TickLength;
        Accumulated += long.Min(elapsed, Session.MaxElapsed);
        while (Accumulated >= length)
        {
            if (session.IsOverBudget || !ReadInputs(frames.Predicted.Number + 1))
            {
                // The time that is left is dropped: the match runs a little late instead of chasing the clock.
                Accumulated = length;
                return;
            }
            frames.Previous.CopyFrom(frames.Predicted);
            frames.Simulate(frames.Predicted, _inputs, verified: true);
            _replay?.FrameIsDone(frames.Predicted.Number);
            Accumulated -= length;
        }
    }

    private bool ReadInputs(int tick)
    {
        _inputs.Clear();
        if (config.Mode != GameMode.Replay)
        {
            if (session.LocalPlayer >= 0)
                _inputs.Set(session.LocalPlayer, host.OnLocalInput(session.LocalPlayer, out var flags), flags);
            return true;
        }
        Finished |= _replay?.Finished ?? true;
        if (Finished || !_replay!.HasAllInputForFrame(tick, _inputs.Players))
            return false;
        for (var player = 0; player < _inputs.Players; player++)
        {
            var (bytes, flags) = _replay.GetInputForFrame(tick, player);
            _inputs.Set(player, bytes, flags);
        }
        return true;
    }
}
