using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>How a match ended on one client.</summary>
internal sealed record SoakResult(int Tick, ulong Checksum)
{
    public override string ToString() => $"ended after {TimeSpan.FromSeconds(Tick / MatchRun.TicksPerSecond):m\\:ss} with checksum {Checksum:x16}";
}

/// <summary>The first tick for which the machines are known to differ.</summary>
/// <param name="Dump">What this machine had then; null if it no longer knows.</param>
internal sealed record SoakDesync(int Tick, string? Dump);

/// <summary>Hosts a session and plays its seat: runs about and presses everything, or stays away so long that a bot takes over.</summary>
internal sealed unsafe class SoakPlayer(RuntimeConfig config, Random random) : ISessionHost
{
    private const int Second = MatchRun.TicksPerSecond;

    private readonly SystemBase[] _systems = SystemSetup.CreateSystems();
    private readonly byte[] _encoded = new byte[Input.WireSize];
    private Session _session = null!;
    private Input _held;
    private int _ticksLeft;
    private int _played;
    private int _obeyed;

    public SoakResult? Result { get; private set; }
    public SoakDesync? Desync { get; private set; }

    /// <summary>The first minute says nothing: most of it may be the catching up.</summary>
    public int ObeyedPercent => _played < 60 * Second ? 100 : _obeyed * 100 / _played;

    public FrameBase CreateFrame() => new Frame(_systems, config, _session.DeltaTime);

    public void AssignSession(Session session) => _session = session;

    public void OnGameStart(FrameBase frame) => ((Frame)frame).Start();

    public ReadOnlySpan<byte> OnLocalInput(int player, out InputFlags flags)
    {
        var changes = --_ticksLeft < 0;
        if (changes)
            (_held, _ticksLeft) = random.Next(20) == 0 ? (default, random.Next(40, 120) * Second) : (Lively(), random.Next(Second / 4, Second * 2));
        var input = _held;
        var pressesOnce = changes && input.Movement != FPVector2.Zero && random.Next(4) == 0;
        if (pressesOnce)
        {
            input.UpgradeInput = new() { Upgrade = true, AbilityNum = random.Next(3) };
            input.killstreakInput.KillstreakButton = true;
        }
        flags = pressesOnce ? InputFlags.None : InputFlags.Repeatable;
        Input.Write(_encoded, input);
        return _encoded;
    }

    public void OnSimulate(FrameBase frame)
    {
        var match = (Frame)frame;
        if (match.IsVerified && !_session.IsFarBehind)
        {
            _played++;
            _obeyed += match.GetRawInput(_session.LocalPlayers[0]).IsEmpty ? 0 : 1;
        }
        match.ReadInputs();
        match.Simulate();
    }

    public void OnSimulateFinished(FrameBase frame)
    {
        if (frame.IsVerified && ((Frame)frame).Global->GameController.State == GameState.Ended)
            Result ??= new(frame.Number, frame.CalculateChecksum());
    }

    public void OnChecksumError(ChecksumError error, IReadOnlyList<FrameBase> frames) =>
        Desync ??= new(error.Tick, frames.OfType<Frame>().FirstOrDefault(frame => frame.Number == error.Tick)?.DumpFrame());

    public void OnUpdateDone() { }
    public void OnGameEnded() { }
    public void OnDestroy() { }

    private Input Lively()
    {
        var stick = new FPVector2(random.Next(-9, 10), random.Next(-9, 10)).Normalized;
        return new() { Movement = stick, AbilityAim = stick, Ability0 = random.Next(2) == 0, Ability1 = random.Next(4) == 0, Ability2 = random.Next(4) == 0 };
    }
}
