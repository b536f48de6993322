using System.Text.Json.Nodes;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>
/// A real match through the relay, as the first player's machine simulates it. The server's catalogue makes every structure
/// fall to one blow, so it is over soon, and only a server that plays with its catalogue sees the same end.
/// </summary>
internal sealed unsafe class ShortMatch : ISessionHost
{
    private static readonly Lazy<ServerContent> Fragile = new(ReadContent);
    private static readonly Lazy<AssetDatabase> Assets = new(() => GameCatalogues.Merge(Content, Content.MatchAssets));

    private readonly DrivenServer _server;
    private readonly RuntimeConfig _config;
    private readonly SystemBase[] _systems = SystemSetup.CreateSystems();
    private readonly byte[] _input = new byte[Input.WireSize];
    private readonly Session _session;
    private readonly List<DistantPlayer> _others;
    private int _polls;

    /// <summary>Starts the match in the room that the players are in; they take the seats in their order, Blue and Red by turns.</summary>
    public ShortMatch(DrivenServer server, Player[] players, Action<RuntimeConfig>? change = null)
    {
        (_server, _config) = (server, Configuration(players));
        change?.Invoke(_config);
        Assert.Null(players[0].Try(new StartMatch(_config.GetActors(), PublishedConfiguration.Write(_config))));
        _config = PublishedConfiguration.Read(players[0].Relay.Match!.Configuration, _config);
        using var scope = AssetDatabase.UseOnThisThread(Assets.Value);
        _session = new(new() { Time = server.Clock }, this, players[0].Relay.Match!.Inputs, new()
        {
            Mode = GameMode.Multiplayer,
            Actors = _config.GetActors(),
            LocalActor = players[0].Relay.LocalPlayer.ActorNumber,
        });
        _others = [.. players[1..].Select(player => new DistantPlayer(server, player))];
    }

    public static ServerContent Content => Fragile.Value;

    /// <summary>What the first player does in place of walking about.</summary>
    public Func<Input>? Hand { get; init; }

    public DistantPlayer this[Player player] => _others.Single(other => other.Owner == player);

    public Team? Winner { get; private set; }

    /// <summary>Each seat's figures in the tick of the end.</summary>
    public InGameStats[] Stats { get; } = new InGameStats[6];

    public static RuntimeConfig Configuration(Player[] players)
    {
        string[] heroes = ["pyro", "carnotaurus", "duskraptor", "tracker", "scientist", "dilophosaurus"];
        foreach (var (seat, player) in players.Index())
            player.PlayFor(seat % 2 == 0 ? RelayTeam.Blue : RelayTeam.Red);
        var roster = heroes.Select((hero, seat) => new RuntimePlayer
        {
            CharacterData = new() { Guid = hero },
            Team = seat % 2 == 0 ? Team.Blue : Team.Red,
            Username = $"Seat {seat}",
            actorID = seat < players.Length ? players[seat].Relay.LocalPlayer.ActorNumber : -1,
        }).ToArray();
        return new()
        {
            GameConfigData = new() { Guid = "match-rules" },
            Map = new() { Guid = "broken-canopy" },
            MapObjectivePointsData = new() { Guid = "broken-canopy-beginner-layout" },
            isAIEnabled = true,
            SkipIntro = true,
            aiPlayers = [.. roster, null!],
            Players = [.. roster.Select(seat => seat.actorID > 0 ? seat : new RuntimePlayer()), new()],
        };
    }

    /// <summary>Stops in the very frame in which the player sees the end.</summary>
    public ShortMatch Play(double seconds = 1200)
    {
        for (var played = 0.0; played < seconds && Winner is null; played += 0.03)
        {
            _server.Step(0.03);
            _others.ForEach(other => other.Update());
            using var scope = AssetDatabase.UseOnThisThread(Assets.Value);
            _session.Update();
        }
        return this;
    }

    public FrameBase CreateFrame() => new Frame(_systems, _config, FP.One / 60);

    public void OnGameStart(FrameBase frame) => ((Frame)frame).Start();

    public ReadOnlySpan<byte> OnLocalInput(int player, out InputFlags flags)
    {
        flags = InputFlags.Repeatable;
        Input.Write(_input, Hand?.Invoke() ?? DistantPlayer.Walk(++_polls));
        return _input;
    }

    public void OnSimulate(FrameBase frame)
    {
        if (!frame.IsVerified)
            return;
        var match = (Frame)frame;
        match.ReadInputs();
        match.Simulate();
        for (var raised = match.EventsHead; raised is not null; raised = raised.Next)
            if (raised is EventOnGameEnded end)
                NoteEnd(match, end.WinningTeam);
    }

    public void AssignSession(Session session) { }
    public void OnSimulateFinished(FrameBase frame) { }
    public void OnUpdateDone() { }
    public void OnChecksumError(ChecksumError error, IReadOnlyList<FrameBase> frames) { }
    public void OnGameEnded() { }
    public void OnDestroy() { }

    private void NoteEnd(Frame frame, Team winner)
    {
        Winner = winner;
        for (var seat = 0; seat < Stats.Length; seat++)
            if (frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]) is var hero && hero is not null)
                Stats[seat] = hero->CharacterStatus.Stats;
    }

    private static ServerContent ReadContent()
    {
        var content = ServerContent.Read();
        foreach (var item in content.Catalogue("Characters").Where(item => item.ItemId is "nexus" or "gate"))
        {
            var data = JsonNode.Parse(item.CustomData!)!;
            (data["defaultStats"]!["MaxHealth"], data["defaultStats"]!["Armor"]) = (1, 0);
            item.CustomData = data.ToJsonString();
        }
        foreach (var item in content.Catalogue("Killstreaks"))
            item.CustomData = """{ "requirement": 0 }""";
        content.Start.Items.AddRange(content.Catalogue("VirtualGoods").Where(good => good.ItemClass is "Skin" or "Killstreak").Select(good => good.ItemId));
        content.Challenges.Clear();
        content.Challenges.Add(new() { Key = Deed.AbilityUsed, KeyMax = 1000, RewardAmount = 1, Season = 1, Week = 1 });
        content.Challenges.Add(new() { Key = Deed.AbilityUsed, KeyMax = 1000, RewardAmount = 1, Season = 1, Week = 2 });
        content.Challenges.Add(new() { Key = $"{Deed.CharacterUsed}:pyro", KeyMax = 1, RewardAmount = 10, Season = 1, Week = 1 });
        content.Challenges.Add(new() { Key = Deed.CharacterUsed, KeyMax = 2, SingleMatch = true, RewardAmount = 1, Season = 1, Week = 1 });
        content.PassRewards.Clear();
        content.PassRewards.Add(new() { ItemID = "GO", Quantity = 100, PassLevel = 1, Season = 1 });
        content.PassRewards.Add(new() { ItemID = "BT", Quantity = 7, PassLevel = 1, Season = 1, Type = "battle" });
        (content.Start.Currencies["GE"], content.Start.Currencies["GO"]) = (100_000, 100_000);
        return content;
    }
}
