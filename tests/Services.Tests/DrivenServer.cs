using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>A server and its clients on one driven clock: nothing happens between two steps, and every run goes the same way.</summary>
internal sealed class DrivenServer : IDisposable
{
    private static readonly Lazy<ServerContent> Shipped = new(() => ServerContent.Read());

    private readonly DirectoryInfo? _folder;
    private readonly List<Player> _players = [];

    /// <param name="isStored">The store is a file, so that the server can be started again.</param>
    public DrivenServer(ServerContent? content = null, bool isStored = false)
    {
        Content = content ?? Shipped.Value;
        _folder = isStored ? Directory.CreateTempSubdirectory("thornmaw-store-") : null;
        Start();
    }

    public ServerContent Content { get; }
    public DrivenClock Clock { get; } = new();
    public ServiceCore? Core { get; private set; }
    public List<string> Logged { get; } = [];
    public List<string> Developers { get; } = [];

    /// <summary>What the host was told about players and matches.</summary>
    public List<string> News { get; } = [];

    public string? StorePath => _folder is null ? null : Path.Combine(_folder.FullName, "store.db");

    /// <summary>The random seed of every match.</summary>
    public int Seed { get; set; } = 7;

    public void Start() => Core = new(new()
    {
        Content = Content,
        Time = Clock,
        IsDriven = true,
        StorePath = StorePath,
        Log = Logged.Add,
        News = News.Add,
        Developers = Developers,
        DrawSeed = () => Seed,
    });

    public void Stop()
    {
        Core?.Dispose();
        Core = null;
    }

    public void Restart()
    {
        Stop();
        Start();
        Step();
        Until(() => _players.TrueForAll(player => player.Client.IsConnected || player.HasQuit));
    }

    public Player Connect(ServerRoute? route = null)
    {
        _players.Add(new Player(this, new ServiceClient(route ?? ServerRoute.InProcess(() => Core), Clock)));
        return _players[^1];
    }

    /// <summary>A player who has signed in as the game does, and is connected to the relay.</summary>
    public Player Join(string? secret = null, ServerRoute? route = null)
    {
        var player = Connect(route);
        Assert.Null(player.SignIn(new() { Credential = secret ?? Guid.NewGuid().ToString(), CreateAccount = true }));
        foreach (var script in (string[])["OnLogin_InitPlayerStatistics", "OnLogin_InitPlayerData", "OnLogin_InitPlayerInventory"])
            player.Run(script);
        player.Relay.Connect();
        Until(() => player.Relay.IsConnected);
        return player;
    }

    public void Step(double seconds = 0.02)
    {
        Clock.Advance(TimeSpan.FromSeconds(seconds));
        Core?.Step();
        foreach (var player in _players)
            player.Client.Dispatch();
    }

    public void Pass(double seconds)
    {
        for (var passed = 0.0; passed < seconds; passed += 0.05)
            Step(0.05);
    }

    public void Until(Func<bool> condition)
    {
        for (var step = 0; !condition(); step++)
        {
            Assert.True(step < 3000, "Nothing came of it within a minute on the server's clock.");
            Step();
        }
    }

    public void Dispose()
    {
        Stop();
        _folder?.Delete(recursive: true);
        Assert.DoesNotContain(Logged, line => line.Contains("failed") || line.Contains("could not"));
    }
}
