using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services.Tests;

/// <summary>Sends a player's input into a match without simulating it, as fast as the server's clock runs.</summary>
internal sealed class DistantPlayer : ISessionHost
{
    private readonly Session _session;
    private readonly byte[] _input = new byte[Input.WireSize];
    private int _polls;

    public DistantPlayer(DrivenServer server, Player player)
    {
        Owner = player;
        var match = player.Relay.Match!;
        _session = new(new() { Time = server.Clock }, this, match.Inputs, new()
        {
            Mode = GameMode.Multiplayer,
            Actors = match.Actors,
            LocalActor = player.Relay.LocalPlayer.ActorNumber,
        });
    }

    public Player Owner { get; }

    /// <summary>Makes the input for the tick of the given number.</summary>
    public Func<int, Input> Hand { get; set; } = Walk;

    /// <summary>Up and down, with an ability raised and used now and then.</summary>
    public static Input Walk(int polls) => new()
    {
        Movement = new(0, polls / 200 % 2 * 2 - 1),
        AbilityAim = new(1, 0),
        Ability1 = polls % 90 < 10,
        UpgradeInput = new() { Upgrade = polls % 90 == 45, AbilityNum = 1 },
    };

    public void Update() => _session.Update();

    public FrameBase CreateFrame() => new EmptyFrame();

    public ReadOnlySpan<byte> OnLocalInput(int player, out InputFlags flags)
    {
        flags = InputFlags.Repeatable;
        Input.Write(_input, Hand(++_polls));
        return _input;
    }

    public void AssignSession(Session session) { }
    public void OnGameStart(FrameBase frame) { }
    public void OnSimulate(FrameBase frame) { }
    public void OnSimulateFinished(FrameBase frame) { }
    public void OnUpdateDone() { }
    public void OnChecksumError(ChecksumError error, IReadOnlyList<FrameBase> frames) { }
    public void OnGameEnded() { }
    public void OnDestroy() { }

    private sealed class EmptyFrame() : FrameBase(8, 8, RoomOptions.MatchSize);
}
