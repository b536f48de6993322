using System.Runtime.InteropServices;

namespace Thornmaw.Lockstep.Tests.Session;

/// <summary>
/// The smallest game that a wrong input, a repeated button or a lost tick would ruin: every seat walks by its stick and
/// counts its presses, and all of it feeds the random numbers.
/// </summary>
internal sealed unsafe class CounterGame(int seats, int seed) : ISessionHost
{
    private readonly Random _hand = new(seed);
    private readonly HashSet<(int, int)> _raised = [];
    private byte _stick;

    public Lockstep.Session Session { get; private set; } = null!;
    public CounterFrame Verified => (CounterFrame)Session.FrameVerified;

    /// <summary>How often each tick was verified, and the checksum that it had.</summary>
    public Dictionary<int, (int Times, ulong Checksum)> Certain { get; } = [];

    /// <summary>Each event as often as it arrived: tick and seat of a press.</summary>
    public List<(int Tick, int Seat)> Presses { get; } = [];

    public List<(ChecksumError Error, int[] Frames)> Errors { get; } = [];
    public List<string> Calls { get; } = [];
    public int Simulated { get; private set; }
    public int PressedHere { get; private set; }
    public int Inputs { get; private set; }
    public Action<CounterFrame>? Tamper { get; set; }

    public FrameBase CreateFrame() => new CounterFrame(seats);
    public void AssignSession(Lockstep.Session session) => Session = session;

    public void OnGameStart(FrameBase frame)
    {
        Calls.Add($"start {frame.Number}");
        ((CounterFrame)frame).State->Random = RngSession.FromSeed(5);
    }

    /// <summary>The stick moves now and then; the button is pressed for single ticks, which must never be repeated.</summary>
    public ReadOnlySpan<byte> OnLocalInput(int player, out InputFlags flags)
    {
        Inputs++;
        if (_hand.Next(10) == 0)
            _stick = (byte)_hand.Next(1, 200);
        var pressed = _hand.Next(40) == 0;
        PressedHere += pressed ? 1 : 0;
        flags = pressed ? InputFlags.None : InputFlags.Repeatable;
        return new byte[] { _stick, (byte)(pressed ? 1 : 0), 7 };
    }

    public void OnSimulate(FrameBase frame)
    {
        Simulated++;
        var state = ((CounterFrame)frame).State;
        for (var seat = 0; seat < seats; seat++)
        {
            var input = frame.GetRawInput(seat);
            if (input.Length != 3)
                continue;
            state->Walked[seat] += FPMath.Sin(input[0]) * (1 + seat);
            state->Pressed[seat] += input[1];
            if (input[1] != 0)
                frame.AddEvent(new Press(frame.Number, seat));
        }
        state->Luck += state->Random.Next(0, 1000) + state->Walked[0].RawValue;
        if (frame.IsVerified)
            Tamper?.Invoke((CounterFrame)frame);
    }

    public void OnSimulateFinished(FrameBase frame)
    {
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
        {
            var press = (Press)raised;
            if (frame.IsVerified && _raised.Add((press.Tick, press.Seat)))
                Presses.Add((press.Tick, press.Seat));
        }
        if (frame.IsVerified)
            Certain[frame.Number] = (Certain.GetValueOrDefault(frame.Number).Times + 1, frame.CalculateChecksum());
    }

    public void OnUpdateDone() { }

    public void OnChecksumError(ChecksumError error, IReadOnlyList<FrameBase> frames) =>
        Errors.Add((error, [.. frames.Select(frame => frame.Number)]));

    public void OnGameEnded() => Calls.Add("ended");
    public void OnDestroy() => Calls.Add("destroyed");

    private sealed class Press(int tick, int seat) : SimulationEvent
    {
        public int Tick => tick;
        public int Seat => seat;
        public override int Id => 1;
        public override bool Synced => false;
        public override void Release() { }
        public override int GetHashCode() => seat;
    }
}

internal sealed unsafe class CounterFrame(int seats) : FrameBase(sizeof(CounterState), 64, seats)
{
    public CounterState* State => (CounterState*)GlobalsBlock;
    public long* Entity => (long*)EntitiesBlock;
}

[StructLayout(LayoutKind.Sequential)]
internal struct CounterState
{
    public RngSession Random;
    public long Luck;
    public Seven<FP> Walked;
    public Seven<long> Pressed;
}

[System.Runtime.CompilerServices.InlineArray(7)]
internal struct Seven<T>
{
    private T _item;
}
