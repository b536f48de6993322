using System.Text.Json.Nodes;

namespace Thornmaw.Services.Tests;

/// <summary>Makes requests that are well formed enough to reach the server's code, with one odd, deep or large value in many of them.</summary>
internal sealed class HostileMessages(int seed, string self, string victim, string room)
{
    private static readonly string[] Scripts =
    [
        "OnLogin_InitPlayerData", "GetPlayerProfiles", "FetchUserInfoRequest", "UpdateIndividualRank", "PurchaseModUpgrade", "RequestBattleChest",
        "RequestMissionChest", "RequestDailyChest", "GrantTutorialReward", "SpendCurrency", "ParseEndGameStatsAndRewardSingle", "PostGameUpdatePlayerRank",
        "ProcessRealtimeDatabaseEvents", "CheckIfAllowedPromo",
    ];

    private readonly Random _random = new(seed);
    private int _accountCalls;

    public (string Name, object? Body) Next()
    {
        if (_random.Next(3) == 0)
            return ++_accountCalls % 4 > 0 ? AccountCall() : Once(AccountCall());
        var (_, name, body) = Envelope.Of(0, Record());
        if (_random.Next(5) == 0 && body is Dictionary<string, object?> { Count: > 0 } members)
            members[OneOf([.. members.Keys])] = Value();
        return (name, body);
    }

    private (string Name, object? Body) Once((string Name, object? Body) call) =>
        (nameof(OnceRequest), Records.ToValue(new OnceRequest(new string('k', _accountCalls % 160), call.Name, call.Body as string)));

    private IMessage Record() => _random.Next(20) switch
    {
        0 or 1 => new WriteNode(Path(), Value()),
        2 => new WriteNode($"Players/{self}/{OneOf("State", "Region")}", OneOf<object>(1, 2, "here")),
        3 => new WriteNode($"GameEvents/{self}/events", Value()),
        4 => new WriteNode($"Matches/group_entries/{_random.Next(3)}", OneOf(null, new Dictionary<string, object?> { ["backendId"] = self })),
        5 => OneOf<IMessage>(new ReadNode(Path()), new WatchNode(Path()), new UnwatchNode(Path())),
        6 => OneOf<IMessage>(new SetOnDisconnect(Path(), OneOf(0, null, Value())), new CancelOnDisconnect(Path())),
        7 or 8 => new EnterRoom(_random.Next(8) == 0 ? Text() : room, true, OneOf("", Text()), new() { PlayerTtl = 1000 }, [], Text(), Properties()),
        9 => OneOf<IMessage>(
            new LeaveRoom(false), new RejoinRoom(room), new FindSeat(room), new Ping(), new ListLobbies(), new ListRooms("", OneOf(null, Text()))),
        10 => new ChangeRoom(Properties(), OneOf<bool?>(null, false), OneOf<bool?>(null, false)),
        11 or 12 => new ChangePlayer(Properties(), Text()),
        13 => new ChangeTeam((RelayTeam)_random.Next(4)),
        14 or 15 or 16 => new RaiseEvent(_random.Next(-1, 210), Value(), true, _random.Next(2) == 0),
        17 or 18 => new CallMethod(Text(), "Fall", [Value(2)], true),
        _ => new StartMatch([1, _random.Next(9)], OneOf(null, Value())),
    };

    private (string Name, object? Body) AccountCall()
    {
        var (name, fields) = OneOf(
            ("GetCombinedInfo", "BackendId InfoRequestParameters"), ("GetUserData", "BackendId Keys"), ("UpdateUserData", "Data KeysToRemove"),
            ("PurchaseItem", "ItemId StoreId Price"), ("AddFriend", "FriendBackendId"), ("RemoveFriend", "FriendBackendId"), ("GetFriendsList", "Other"),
            ("UpdateUserTitleDisplayName", "DisplayName"), ("WritePlayerEvent", "EventName Body"), ("GetTitleData", "Keys"), ("Unlink", "Kind"),
            ("RegisterForPush", "DeviceToken"), ("", ""), ("", ""), ("", ""), ("", ""), ("", ""));
        if (name != "")
            return (name, Written(Fields(fields)));
        var parameter = Fields("BackendIds UserBackendId Keys Values GUID Amount VirtualCurrency Tier NewsId");
        return ("ExecuteCloudScript", Written(new JsonObject { ["FunctionName"] = OneOf(Scripts), ["FunctionParameter"] = parameter }));
    }

    /// <summary>Puts broken surrogate pairs into the text, which an ordinary writer can't produce.</summary>
    private static string Written(JsonObject request) => request.ToJsonString().Replace("half", @"\ud83d");

    private JsonObject Fields(string names) =>
        new(names.Split(' ').Where(_ => _random.Next(3) > 0).Select(name => KeyValuePair.Create(name, JsonNode.Parse(OneOf(
        $"\"{victim}\"", $"\"{victim}\"", "null", "1", "-2147483648", "1e99", "[null]", "[1]", "[\"\\ud83d\\ude00\"]",
        "\"half\"", """{"a":"half"}""", "\"GO\"", """{"GetUserData":true}""",
        """{"MissionsProgress":"{\"first-hunt\":null}"}""", """{"MissionsProgress":"{"}""", """{"LoadoutConfig":null}""")))));

    private string Path() => OneOf($"Players/{self}", $"Players/{victim}", $"GameEvents/{victim}", "Matches/groups/x", "Matchmaking/quiet", "Challenges", "")
        + OneOf("", "/State", "/matchId", "/SquadInvites", $"/SquadInvites/{_random.Next(99)}", "/Season/1/Rewards", "/BotPlayers", "/State/a/a/a/a/a/a/a/a/a");

    private PropertyTable Properties() => new() { [OneOf("Seed", "Spectator", $"key {_random.Next(50)}")] = OneOf(null, 1, true, Text(), Value(2)) };

    /// <param name="wrapping">How deep the value lies in its request.</param>
    private object? Value(int wrapping = 1)
    {
        var value = OneOf<object?>(null, true, -1, long.MinValue, 0.5f, double.NaN, Text(), Text(), new byte[] { 1 }, new[] { 1, 2 });
        for (var depth = OneOf(0, 0, 0, 1, Limits.ValueDepth - wrapping); depth > 0; depth--)
            value = _random.Next(2) == 0 ? new List<object?> { value } : new Dictionary<string, object?> { ["a"] = value };
        return value;
    }

    private string Text() => _random.Next(25) == 0 ? new string('x', OneOf(7_000, 15_000, 60_000)) : OneOf("", "word", victim, room, "a.b$", "\0");

    private T OneOf<T>(params T[] choices) => choices[_random.Next(choices.Length)];
}
