using System.Diagnostics;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Runs a whole match and measures its ticks. Allocations are counted only while the match is in play.</summary>
internal sealed unsafe class MatchRun
{
    public const int TicksPerSecond = 60;

    private const int MaxTicks = 60 * 60 * TicksPerSecond;

    private readonly int _rollback;
    private readonly Input[] _inputs = new Input[Globals.inputSize];
    private readonly Frame _start;
    private Frame _frame;

    /// <summary>The state some ticks ago, from which those ticks are played again.</summary>
    private readonly Frame _earlier;

    /// <summary>The frame in which those ticks are played again. The match then goes on with this one.</summary>
    private Frame _again;

    private bool _hasDiffered;

    public MatchRun(RuntimeConfig config, int rollback)
    {
        _rollback = rollback;
        var systems = SystemSetup.CreateSystems();
        _start = new Frame(systems, config, FP.One / TicksPerSecond);
        _frame = new Frame(systems, config, FP.One / TicksPerSecond);
        _earlier = new Frame(systems, config, FP.One / TicksPerSecond);
        _again = new Frame(systems, config, FP.One / TicksPerSecond);
        _start.Start();
    }

    /// <summary>Who steers some of the seats; only for a match that is played once and without rollback.</summary>
    public ScriptedPlayer[] Players { get; init; } = [];

    /// <summary>Called after every tick, while its events are there.</summary>
    public Action<Frame>? Watcher { get; init; }

    public Team? Winner { get; private set; }
    public Frame Frame => _frame;
    public int Ticks => _frame.Number;
    public ulong Checksum => _frame.CalculateChecksum();
    public double Speed { get; private set; }
    public double SlowestTickMs { get; private set; }
    public long AllocatedBytes { get; private set; }

    /// <summary>
    /// Plays the match, each time the same one. Only the second time its figures mean something: the first one also
    /// compiles the code and fills the pools.
    /// </summary>
    public void Play(Action<int, GameState>? onState = null, MatchStory? story = null)
    {
        _frame.CopyFrom(_start);
        _earlier.CopyFrom(_start);
        (Winner, SlowestTickMs, AllocatedBytes, _hasDiffered) = (null, 0, 0, false);
        var ticks = new Stopwatch();
        var state = _frame.Global->GameController.State;
        while (state != GameState.Ended && _frame.Number < MaxTicks)
        {
            foreach (var player in Players)
                _inputs[player.Seat] = player.Act(_frame);
            var before = ticks.Elapsed;
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            ticks.Start();
            Tick(_frame, _inputs);
            ticks.Stop();
            if (state == GameState.Running)
                AllocatedBytes += GC.GetAllocatedBytesForCurrentThread() - allocated;
            SlowestTickMs = Math.Max(SlowestTickMs, (ticks.Elapsed - before).TotalMilliseconds);

            if (_frame.Global->GameController.State != state)
                onState?.Invoke(_frame.Number, _frame.Global->GameController.State);
            state = _frame.Global->GameController.State;
            for (var raised = _frame.EventsHead; raised != null; raised = raised.Next)
                if (raised is EventOnGameEnded end)
                    Winner = end.WinningTeam;
            story?.Watch(_frame);
            Watcher?.Invoke(_frame);
            if (_rollback > 0 && _frame.Number % _rollback == 0)
                PlayAgain();
        }
        story?.Summarise(_frame);
        Speed = _frame.Number / (double)TicksPerSecond / ticks.Elapsed.TotalSeconds;
    }

    private void PlayAgain()
    {
        var muted = SimulationLog.Muted;
        SimulationLog.Muted = true;
        _again.CopyFrom(_earlier);
        while (_again.Number < _frame.Number)
            Tick(_again, _inputs);
        SimulationLog.Muted = muted;
        if (_again.CalculateChecksum() != _frame.CalculateChecksum())
        {
            SimulationLog.Error($"Ticks {_earlier.Number + 1} to {_frame.Number} came out differently when played again.");
            // Later differences may only follow from the first one.
            if (!_hasDiffered)
            {
                var (first, again) = (_frame.DumpFrame(), _again.DumpFrame());
                SimulationLog.Error($"At first:{FrameDifference.FirstValues(first, again)}\nAgain:{FrameDifference.FirstValues(again, first)}");
            }
            _hasDiffered = true;
        }
        (_frame, _again) = (_again, _frame);
        _earlier.CopyFrom(_frame);
    }

    private static void Tick(Frame frame, Input[] inputs)
    {
        frame.ReleaseEvents();
        frame.Number++;
        for (var seat = 0; seat < Globals.inputSize; seat++)
            frame.SetPlayerInput(seat, inputs[seat]);
        frame.Simulate();
    }
}
