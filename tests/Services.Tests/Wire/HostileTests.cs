using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>A client that sends anything at all hurts nobody but itself.</summary>
public sealed class HostileTests(ITestOutputHelper output) : IDisposable
{
    private const int Messages = 12_000;
    private const string Room = "Casual Game quiet";

    private readonly DrivenServer _server = new(isStored: true);

    public void Dispose() => _server.Dispose();

    [Fact]
    public void RandomRequestsFromInsideTheRoomLeaveABystanderAsBefore()
    {
        var bystander = _server.Join().Enter(Room, new() { ["Skin"] = "pyro" });
        var cuts = 0;
        bystander.Client.Disconnected += () => cuts++;
        bystander.Node($"Players/{bystander.Id}").ValueChanged += _ => { };
        bystander.Relay.CurrentRoom!.SetCustomProperties(new() { ["Seed"] = 7 });
        bystander.TryWrite($"Players/{bystander.Id}/State", 1);
        bystander.TryWrite("Matchmaking/quiet/BotPlayers", "bots");
        var (account, room) = (AccountOf(bystander), RoomOf(bystander));

        var attacker = _server.Join().Enter(Room);
        var messages = new HostileMessages(seed: 11, attacker.Id, bystander.Id, Room);
        var (carriedOut, answered) = (new Dictionary<string, int>(), 0);
        for (var sent = 0; sent < Messages; sent++)
        {
            var (name, body) = messages.Next();
            attacker.Client.Request(name, body,
                _ => (carriedOut[name], answered) = (carriedOut.GetValueOrDefault(name) + 1, answered + 1),
                error => answered += error.Code == ServiceError.ConnectionLost ? 0 : 1);
            if (sent % 10 == 9)
                _server.Step(0.1);
        }
        attacker.Quit();
        _server.Step(121);
        output.WriteLine($"{answered} of {Messages} answered, {carriedOut.Values.Sum()} carried out: {string.Join(", ", carriedOut)}");
        Assert.InRange(answered, Messages * 9 / 10, Messages);
        Assert.All([nameof(WriteNode), nameof(RaiseEvent), nameof(ChangePlayer), nameof(EnterRoom)], name => Assert.InRange(carriedOut[name], 50, Messages));
        Assert.Equal((account, room, 0), (AccountOf(bystander), RoomOf(bystander), cuts));

        _server.Restart();
        Assert.Equal(account, AccountOf(bystander));
    }

    [Fact]
    public void DamagedBytesAndFloodsEndOnlyTheSendersLine()
    {
        var bystander = _server.Join().Enter(Room);
        var (random, messages) = (new Random(5), new HostileMessages(seed: 5, "self", bystander.Id, Room));
        for (var line = 0; line < 300; line++)
        {
            var (own, serverEnd) = MemoryChannel.CreatePair();
            _server.Core!.Accept(serverEnd);
            own.Send(Envelope.Of(1, new Greeting(Greeting.OwnVersion, ContentFingerprint.Current)).ToBytes());
            own.Send(new Envelope(2, "SignIn", """{"Credential":"the attacker's own secret","CreateAccount":true}""").ToBytes());
            for (var sent = 0; sent < 10; sent++)
            {
                var (name, body) = messages.Next();
                var message = new Envelope(3, name, body).ToBytes();
                message[random.Next(message.Length)] = (byte)random.Next(256);
                own.Send(random.Next(8) == 0 ? message[..random.Next(message.Length)] : message);
            }
            own.Close();
            _server.Step();
        }

        var flooder = _server.Join();
        for (var sent = 0; sent < 3000; sent++)
            flooder.Client.Request(new Ping());
        _server.Step();
        Assert.Equal((false, true), (flooder.Client.IsConnected, bystander.Relay.InRoom));
    }

    [Fact]
    public void ALineThatSaysNothingEnds()
    {
        var (own, serverEnd) = MemoryChannel.CreatePair();
        var hasEnded = false;
        own.Closed = () => hasEnded = true;
        own.Start();
        _server.Core!.Accept(serverEnd);
        _server.Pass(20);
        Assert.False(hasEnded);
        _server.Pass(11);
        Assert.True(hasEnded);
    }

    /// <summary>Invitations are left out: anybody may send those.</summary>
    private static string AccountOf(Player player) => Json.Write(player.Info)
        + string.Concat(player.Read($"Players/{player.Id}").Children.Where(field => field.Key != "SquadInvites").Select(field => field.GetRawJsonValue()));

    private static string RoomOf(Player player) => Json.Write(new
    {
        player.Relay.CurrentRoom,
        player.Relay.IsMasterClient,
        player.Relay.Match?.Id,
        Bots = player.Read("Matchmaking/quiet/BotPlayers").Value,
    });
}
