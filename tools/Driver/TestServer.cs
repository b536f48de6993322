using System.Text;
using System.Text.Json.Nodes;
using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Driver;

/// <summary>The real server without its thread: it works only in the game's frames.</summary>
public sealed class TestServer : IGameServer
{
    private readonly string _storePath;
    private readonly ServerRoute _directRoute;
    private readonly List<ServiceClient> _others = [];
    private readonly List<byte[]> _requests = [];
    private readonly Queue<(DateTimeOffset Time, Action Deliver)> _answers = [];
    private ServerContent? _content;
    private ServiceCore? _core;
    private bool _isStopped;

    public TestServer(string folder)
    {
        _storePath = Path.Combine(folder, "store.db");
        _directRoute = ServerRoute.InProcess(() => _isStopped ? null : Core);
        Route = new(() => IsOutOfReach ? Task.FromException<IChannel>(new IOException("The network is down."))
            : _directRoute.Open() is var line && line.IsCompletedSuccessfully ? Task.FromResult<IChannel>(new Line(this, line.Result)) : line);
    }

    /// <summary>What the server sells and tells. Changes hold from the next request on.</summary>
    public ServerContent Content => _content ??= ReadContent();

    /// <summary>Move it to let days pass.</summary>
    public DrivenClock Clock { get; } = new();

    /// <summary>How far the server's date is ahead of the game's. To be set before the game boots.</summary>
    public TimeSpan Lead { get; set; }

    /// <summary>As on the built-in server, matchmaking waits for nobody. To be set before the game boots.</summary>
    public bool IsAlone { get; set; } = true;

    /// <summary>While this is set the server works, but the game hears nothing of it.</summary>
    public bool IsSilent { get; set; }

    /// <summary>While this is set the game gets no new line to the server.</summary>
    public bool IsOutOfReach { get; set; }

    /// <summary>How much later the game hears what the server says.</summary>
    public TimeSpan Delay { get; set; }

    /// <summary>Names of requests and scripts that the server refuses to the game, such as "RequestDailyChest".</summary>
    public HashSet<string> Refused { get; } = [];

    public IReadOnlyList<string> Names { get; set; } = ["test"];
    public ServerRoute Route { get; }

    string IGameServer.Explain(ServiceError failure) => failure.Message;

    TimeProvider IGameServer.Time => Clock;

    private ServiceCore Core => _core ??= new(new()
    {
        Content = Content,
        StorePath = _storePath,
        IsAlone = IsAlone,
        IsDriven = true,
        Time = new LeadingClock(Clock, Lead),
        Log = Fail,
        DrawSeed = () => 7,
    });

    /// <summary>How many of the game's messages have held this text: a request's or a script's name, or a piece of its JSON.</summary>
    public int CountRequests(string text) => _requests.Count(request => request.AsSpan().IndexOf(Encoding.UTF8.GetBytes(text)) >= 0);

    /// <summary>Lets every structure fall to one blow. Through the catalogue, so that the server's own run of a match ends as early.</summary>
    public static void WeakenTheBases(ServerContent content)
    {
        foreach (var item in content.Catalogue("Characters").Where(static item => item.ItemId is "nexus" or "gate"))
        {
            var data = JsonNode.Parse(item.CustomData!)!;
            (data["defaultStats"]!["MaxHealth"], data["defaultStats"]!["Armor"]) = (1, 0);
            item.CustomData = data.ToJsonString();
        }
    }

    /// <summary>Puts back the game's own promotions, which would otherwise be in the way of most tests.</summary>
    public void AddTheNews() => Content.News.AddRange(ServerContent.ReadFile<List<TitleNewsItem>>(Engine.Content.PathOf("server"), "news.json"));

    /// <summary>Cuts every line; the store stays.</summary>
    public void Stop()
    {
        _isStopped = true;
        _core?.Dispose();
        _core = null;
    }

    public void Start() => _isStopped = false;

    /// <summary>Another player with a complete account, as a bare client whose answers arrive with the game's frames.</summary>
    /// <param name="name">The nickname; the server adds five digits.</param>
    public ServiceClient AddPlayer(string name)
    {
        var client = new ServiceClient(_directRoute, Clock);
        _others.Add(client);
        client.Accounts.SignIn(new() { Credential = $"the installation of {name}", CreateAccount = true }, _ => { }, Fail);
        Settle(client);
        foreach (var script in new[] { "OnLogin_InitPlayerStatistics", "OnLogin_InitPlayerData", "OnLogin_InitPlayerInventory" })
            client.Accounts.RunScript(script, null, _ => { }, Fail);
        client.Accounts.Call<object>("UpdateUserTitleDisplayName", new DisplayNameRequest { DisplayName = name }, _ => { }, Fail);
        Settle(client);
        return client;
    }

    public void Step()
    {
        _core?.Step();
        while (!IsSilent && _answers.TryPeek(out var answer) && answer.Time + Delay <= Clock.GetUtcNow())
            _answers.Dequeue().Deliver();
        foreach (var client in _others)
            client.Dispatch();
    }

    // The server outlives a game that ends, so that the game can be started again.
    void IDisposable.Dispose() { }

    // Without the news, whose promotion would cover the menu of every test that plays a veteran.
    private static ServerContent ReadContent()
    {
        var content = ServerContent.Read();
        content.News.Clear();
        return content;
    }

    private static void Fail(string fault) => Log.Error($"Server: {fault}");

    private static void Fail(ServiceError error) => Fail(error.Report);

    private void Settle(ServiceClient client)
    {
        for (var round = 0; round < 3; round++)
        {
            Core.Step();
            client.Dispatch();
        }
    }

    private sealed class LeadingClock(DrivenClock clock, TimeSpan lead) : TimeProvider
    {
        public override long TimestampFrequency => clock.TimestampFrequency;

        public override long GetTimestamp() => clock.GetTimestamp();

        public override DateTimeOffset GetUtcNow() => clock.GetUtcNow() + lead;
    }

    /// <summary>The game's end of its connection, where requests are noted and answers held back.</summary>
    private sealed class Line(TestServer server, IChannel inner) : IChannel
    {
        public Action<byte[]>? Received
        {
            get => inner.Received;
            set => inner.Received = message => server._answers.Enqueue((server.Clock.GetUtcNow(), () => value?.Invoke(message)));
        }

        public Action? Closed { get => inner.Closed; set => inner.Closed = value; }

        public void Send(byte[] message)
        {
            server._requests.Add([.. message]);
            // Misspells the name, so that the server itself refuses the request.
            foreach (var name in server.Refused)
            {
                if (message.AsSpan().IndexOf(Encoding.UTF8.GetBytes(name)) is >= 0 and var start)
                    message[start] = (byte)'_';
            }
            inner.Send(message);
        }

        public void Start() => inner.Start();

        public void Close() => inner.Close();
    }
}
