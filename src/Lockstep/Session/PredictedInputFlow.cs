namespace Thornmaw.Lockstep;

/// <summary>
/// Runs a match with others, whose inputs arrive late. The verified frame follows the confirmed inputs, each tick once;
/// the predicted frame runs ahead on guesses, and starts again from the verified one whenever a guess was wrong.
/// </summary>
internal sealed class PredictedInputFlow : ISessionFlow
{
    private static readonly long JumpFrom = TimeSpan.TicksPerSecond / 2;

    /// <summary>
    /// How far the player's input may run ahead of the last predicted tick. A machine that is farther behind is still
    /// catching up, and its player sees nothing yet to act on.
    /// </summary>
    private static readonly long MaxBeyondWindow = TimeSpan.TicksPerSecond / 4;

    private readonly Session _session;
    private readonly SessionSettings _settings;
    private readonly SessionFrames _frames;
    private readonly ISessionHost _host;
    private readonly ServerLink _link;
    private readonly int _player;
    private readonly int _inputDelay;

    private readonly InputSet _confirmed;
    private readonly InputSet _repeated;
    private readonly InputRing _guessed;

    private long _now;
    private long _timeError;
    private bool _hasTime;
    private long _sentAt = long.MinValue / 2;

    public PredictedInputFlow(Session session, SessionFrames frames, ISessionHost host, ICommunicator communicator, SessionConfig config)
    {
        (_session, _settings, _frames, _host) = (session, session.Settings, frames, host);
        var players = config.Actors.Length;
        _player = session.LocalPlayer;
        _inputDelay = config.Actors.Count(static actor => actor > 0) > 1 ? _settings.InputDelay : 0;
        _link = new(communicator, players, _player >= 0, _inputDelay, _settings)
        {
            OnChecksumError = (error, frame) =>
                _host.OnChecksumError(error, frame != null ? [frame] : [_frames.Verified, _frames.Predicted]),
            OnFrameReleased = _frames.Return,
        };
        _confirmed = new(players);
        _repeated = new(players);
        _guessed = new(players, _settings.RollbackWindow + 1);
    }

    public long Accumulated { get; private set; }

    public bool Finished => false;

    private FrameBase Verified => _frames.Verified;
    private FrameBase Predicted => _frames.Predicted;

    public void Update(long elapsed)
    {
        _now += elapsed;
        // The server has gone on while the program stood still. So has the game's clock, or inputs would come too late.
        var pause = long.Max(elapsed - Session.MaxElapsed, 0);
        _link.Receive(_now, Predicted.Number * _settings.TickLength + Accumulated + pause, pause > 0);
        if (_link.Started)
        {
            Accumulated += pause;
            PassTime(elapsed - pause);
            Confirm();
            Rush();
            Advance();
        }
        // New input is sent at once. Without any, a message now and then repeats what may have been lost.
        if (!_link.HasNewInput && _now - _sentAt < _settings.TickLength * 3 / 2)
            return;
        _sentAt = _now;
        _link.Send(_now);
    }

    /// <summary>Runs the session's clock a little faster or slower towards the server's. A large gap is closed at once.</summary>
    private void PassTime(long elapsed)
    {
        if (_link.TimeError is { } error)
        {
            if (!_hasTime || error > JumpFrom || error < -JumpFrom)
            {
                Accumulated += error;
                _timeError = 0;
                _hasTime = true;
            }
            else
            {
                _timeError += (error - _timeError) / 8;
            }
        }
        // Makes up for half of the error in a second, but never changes the pace so much that players could see it.
        Accumulated += elapsed + long.Clamp(elapsed * (_timeError / 1000) / (TimeSpan.TicksPerSecond * 2 / 1000), -elapsed / 10, elapsed / 10);
    }

    /// <summary>Advances the verified frame to the confirmed inputs, and repeats predicted ticks if a guess was wrong.</summary>
    private void Confirm()
    {
        var isWrong = false;
        while (Verified.Number < Predicted.Number && !_session.IsOverBudget && _link.Confirmed.TryReadNext(_confirmed))
        {
            isWrong |= !_guessed[Verified.Number + 1].Matches(_confirmed);
            if (Verified.Number + 1 == Predicted.Number)
                _frames.Previous.CopyFrom(Verified);
            SimulateConfirmed();
        }
        if (isWrong)
            Repeat();
    }

    /// <summary>Simulates the predicted ticks again, starting from the verified frame.</summary>
    private void Repeat()
    {
        var newest = Predicted.Number;
        Predicted.CopyFrom(Verified);
        while (Predicted.Number < newest)
        {
            if (Predicted.Number == newest - 1)
                _frames.Previous.CopyFrom(Predicted);
            _frames.Simulate(Predicted, Guess(Predicted.Number + 1), verified: false);
        }
    }

    /// <summary>Far behind, only the verified frame is simulated: copying it in every tick takes longer than the tick.</summary>
    private void Rush()
    {
        if (Verified.Number != Predicted.Number)
            return;
        while (Accumulated > JumpFrom && !_session.IsOverBudget && _link.Confirmed.TryReadNext(_confirmed))
        {
            SimulateConfirmed();
            Accumulated -= _settings.TickLength;
        }
        if (Verified.Number == Predicted.Number)
            return;
        Predicted.CopyFrom(Verified);
        _frames.Previous.CopyFrom(Verified);
    }

    /// <summary>Simulates the ticks that are due: as verified if their inputs are confirmed already, else as predicted.</summary>
    private void Advance()
    {
        while (Accumulated >= _settings.TickLength && !_session.IsOverBudget)
        {
            var tick = Predicted.Number + 1;
            var isConfirmed = Verified.Number == Predicted.Number && _link.Confirmed.LastTick >= tick;
            var isBehind = Accumulated > _settings.RollbackWindow * _settings.TickLength + MaxBeyondWindow;
            if (!isConfirmed && isBehind)
                return;
            if (!isConfirmed && (_player < 0 || tick - Verified.Number > _settings.RollbackWindow))
            {
                WaitForOthers();
                return;
            }
            if (!isBehind)
                AskHand(tick);
            _frames.Previous.CopyFrom(Predicted);
            if (isConfirmed && _link.Confirmed.TryReadNext(_confirmed))
            {
                SimulateConfirmed();
                Predicted.CopyFrom(Verified);
            }
            else
            {
                _frames.Simulate(Predicted, Guess(tick), verified: false);
            }
            Accumulated -= _settings.TickLength;
        }
    }

    /// <summary>
    /// No further tick may be predicted until more inputs are confirmed. On the slowest connections that is always so,
    /// and the player's input is still read meanwhile.
    /// </summary>
    private void WaitForOthers()
    {
        // A player's clock that has to stand still is set anew with the next message: catching up at the usual pace takes seconds, in which
        // all inputs come too late.
        if (_player >= 0 && Accumulated > MaxBeyondWindow)
            _hasTime = false;
        Accumulated = long.Min(Accumulated, _player < 0 ? _settings.TickLength : MaxBeyondWindow);
        for (var ahead = 1; ahead <= Accumulated / _settings.TickLength; ahead++)
            AskHand(Predicted.Number + ahead);
    }

    /// <summary>Not for ticks that the server has decided already, as after a long picture: a press would be lost in them.</summary>
    private void AskHand(int tick)
    {
        if (_player >= 0 && tick + _inputDelay > int.Max(_link.LastInput, _link.Confirmed.LastTick))
            _link.AddInput(tick + _inputDelay, _host.OnLocalInput(_player, out var flags), flags);
    }

    private void SimulateConfirmed()
    {
        _frames.Simulate(Verified, _confirmed, verified: true);
        Remember();
        var isCurrent = _link.Confirmed.LastTick - Verified.Number < _settings.ChecksumInterval;
        if (_player < 0 || !isCurrent || Verified.Number % _settings.ChecksumInterval != 0)
            return;
        var copy = _frames.Rent();
        copy.CopyFrom(Verified);
        _link.AddChecksum(Verified.Number, Verified.CalculateChecksum(), copy);
    }

    private InputSet Guess(int tick)
    {
        var guess = _guessed.Renew(tick);
        guess.CopyFrom(_repeated);
        var own = _link.OwnInput(tick);
        guess.Set(_player, own[0], own.Flags(0));
        return guess;
    }

    /// <summary>
    /// Keeps the input that each player is assumed to repeat in predicted ticks. An empty one is kept too, as the
    /// player may have gone silent; a button that was pressed once isn't pressed again.
    /// </summary>
    private void Remember()
    {
        for (var player = 0; player < _confirmed.Players; player++)
        {
            if (_confirmed[player].IsEmpty || (_confirmed.Flags(player) & InputFlags.Repeatable) != 0)
                _repeated.Set(player, _confirmed[player], _confirmed.Flags(player));
        }
    }
}
