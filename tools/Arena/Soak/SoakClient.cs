using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>A game without screens: signs in, takes a seat and plays; after a drop it comes back and starts from the first tick again.</summary>
internal sealed class SoakClient
{
    private const string RoomName = "Soak";

    private readonly ServiceCore _server;
    private readonly DrivenClock _clock;
    private readonly LinkQuality _quality;
    private readonly Random _random;
    private readonly Action<string> _fault;
    private readonly ServiceClient _client;
    private BadLine? _line;
    private SoakPlayer? _player;
    private Session? _session;
    private DateTimeOffset _offlineUntil;

    public SoakClient(int index, ServiceCore server, LinkQuality quality, DrivenClock clock, Random random, Action<string> fault)
    {
        (_server, _quality, _clock, _random, _fault) = (server, quality, clock, random, fault);
        _client = new(new ServerRoute(Dial), clock);
        _client.Accounts.SignIn(new() { Credential = $"the installation of soak client {index}", CreateAccount = true }, _ => Relay.Connect(), Fail);
        _client.Accounts.RunScript("OnLogin_InitPlayerInventory", null, _ => { }, Fail);
        _client.Reconnected += Relay.Connect;
        Relay.ConnectedToMaster += () => Enter(index % 2 == 0 ? RelayTeam.Blue : RelayTeam.Red);
        Relay.JoinRoomFailed += (_, reason) => fault($"Client {index} was refused its seat: {reason}");
        Relay.MatchOpened += Open;
    }

    public RelayClient Relay => _client.Relay;
    public bool IsPlaying => _session != null;
    public int Rejoins { get; private set; }
    public SoakDesync? Desync { get; private set; }
    public SoakResult? Result { get; private set; }

    /// <summary>In how many of a hundred ticks the hero has done what its player wanted, since the last rejoin.</summary>
    public int ObeyedPercent => _player?.ObeyedPercent ?? 0;

    public void Publish(RuntimeConfig config) => Relay.StartMatch(config.GetActors(), PublishedConfiguration.Write(config), Fail);

    public void Drop(TimeSpan time)
    {
        _offlineUntil = _clock.GetUtcNow() + time;
        _session = null;
        _client.CutLine();
    }

    public void Update()
    {
        _line?.Carry();
        _client.Dispatch();
        _session?.Update();
        Desync ??= _player?.Desync;
        Result ??= _player?.Result;
    }

    private Task<IChannel> Dial()
    {
        if (_clock.GetUtcNow() < _offlineUntil)
            return Task.FromException<IChannel>(new IOException("The network is down."));
        var (clientEnd, serverEnd) = MemoryChannel.CreatePair();
        _server.Accept(serverEnd);
        return Task.FromResult<IChannel>(_line = new BadLine(clientEnd, _quality, _clock, _random));
    }

    private void Enter(RelayTeam team)
    {
        if (_player != null)
        {
            Rejoins++;
            Relay.RejoinRoom(RoomName);
            return;
        }
        Relay.SetTeam(team);
        Relay.JoinOrCreateRoom(RoomName, new() { MaxPlayers = Globals.inputSize, PlayerTtl = 120_000 });
    }

    private void Open(RelayMatch match)
    {
        var config = PublishedConfiguration.Read(match.Configuration, new() { GameMode = GameMode.Multiplayer });
        _player = new(config, _random);
        _session = new(new() { Time = _clock }, _player, match.Inputs, new() { Actors = match.Actors, LocalActor = Relay.LocalPlayer.ActorNumber });
    }

    private void Fail(ServiceError error) => _fault(error.Report);
}
