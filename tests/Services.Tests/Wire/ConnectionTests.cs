using Xunit;

namespace Thornmaw.Services.Tests;

/// <summary>Who is let in, and how a client comes back.</summary>
public sealed class ConnectionTests : IDisposable
{
    private readonly DrivenServer _server = new(isStored: true);

    public void Dispose() => _server.Dispose();

    [Fact]
    public void AfterARestartAClientHasItsAccountListenersAndOnDisconnectWritesAgain()
    {
        const string Secret = "the secret of somebody who plays every day";
        for (var day = 0; day < 10; day++)
            _server.Join(Secret).Quit();
        var (player, friend) = (_server.Join(Secret), _server.Join());
        var (state, seen, events) = ($"Players/{player.Id}/State", new List<object?>(), new List<string>());
        friend.Node(state).ValueChanged += snapshot => seen.Add(snapshot.Value);
        player.Client.Disconnected += () => events.Add($"gone, signed in: {player.Client.Accounts.IsSignedIn}");
        player.Client.Reconnected += () => events.Add($"back, signed in: {player.Client.Accounts.IsSignedIn}");
        player.Node(state).SetOnDisconnect(0);
        _server.Step();
        player.TryWrite(state, 1);

        _server.Restart();
        Assert.Null(player.TryWrite(state, 3));
        player.Quit();
        Assert.Equal([null, 1L, 0L, 3L, 0L], seen);
        Assert.Equal(["gone, signed in: False", "back, signed in: True"], events[..2]);
    }

    [Fact]
    public void PausesGrowAndNoCallWaitsForThem()
    {
        _server.Stop();
        var (attempts, route) = (0, ServerRoute.InProcess(() => _server.Core));
        var player = _server.Connect(new(() =>
        {
            attempts++;
            return route.Open();
        }));
        var request = new SignInRequest { Credential = "a secret that is long enough", CreateAccount = true };
        Assert.Equal(ServiceError.ConnectionLost, player.SignIn(request)?.Code);
        _server.Pass(18);
        Assert.Equal(7, attempts);
        Assert.Equal(ServiceError.ConnectionLost, player.Try("GetUserInventory", null)?.Code);

        foreach (var call in (Func<ServiceError?>[])[() => player.SignIn(request), () => player.Try("GetUserInventory", null)])
        {
            _server.Start();
            var asked = _server.Clock.GetTimestamp();
            Assert.Null(call());
            Assert.InRange(_server.Clock.GetElapsedTime(asked).TotalSeconds, 0, 0.1);
            _server.Stop();
            _server.Pass(18);
        }
    }

    [Fact]
    public void ALineThatTimesOutLateDoesNotMarkItsReturnedPlayerOffline()
    {
        var lines = new List<IChannel>();
        var route = ServerRoute.InProcess(() => _server.Core);
        var player = _server.Connect(new(async () =>
        {
            lines.Add(await route.Open());
            return lines[^1];
        }));
        player.SignIn(new() { Credential = "a secret that is long enough", CreateAccount = true });
        var state = $"Players/{player.Id}/State";
        player.Node(state).SetOnDisconnect(0);
        player.Client.Reconnected += () => player.Node(state).SetValue(1);
        _server.Step();

        // The server doesn't hear of the cut.
        var serverSide = _server.Core!.Visitors.Single();
        lines[0].Close();
        serverSide.HasHungUp = false;
        _server.Pass(1);
        _server.Core.Post(() => _server.Core.SignOut(serverSide));
        Assert.Equal(1L, player.Read(state).Value);
    }

    [Fact]
    public void APurchaseWhoseAnswerWasLostIsMadeOnceAndTold()
    {
        var (player, line) = JoinOnDeafLine();
        var (gems, told) = (player.Inventory.VirtualCurrency["GE"], new List<string>());
        var spending = new ScriptRequest { FunctionName = "SpendCurrency", FunctionParameter = new { VirtualCurrency = "GO", Amount = 1 } };
        for (var before = 0; before < Limits.ReceiptsPerAccount; before++)
            player.Client.Accounts.CallOnce<ScriptResult>("ExecuteCloudScript", spending, _ => { }, error => Assert.Fail(error.Report));
        _server.Step();
        Buy(player, line, told);
        _server.Step();
        player.Client.CutLine();
        _server.Restart();
        _server.Until(() => told.Count > 0);
        Assert.Equal(("done", gems - 40), (Assert.Single(told), player.Inventory.VirtualCurrency["GE"]));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void NobodyWaitsForALostAnswerOnceAnotherAccountPlays(bool isElsewhere)
    {
        var (player, line) = JoinOnDeafLine();
        var told = new List<string>();
        Buy(player, line, told);
        _server.Step();
        if (isElsewhere)
        {
            player.Client.MoveTo(ServerRoute.InProcess(() => _server.Core));
        }
        else
        {
            // The server is away for so long that the client's session ticket expires.
            _server.Stop();
            _server.Step(TimeSpan.FromDays(31).TotalSeconds);
            _server.Start();
            Assert.Null(player.SignIn(new() { Credential = "the secret of somebody else", CreateAccount = true }));
        }
        Assert.Equal("failed", Assert.Single(told));
    }

    [Theory]
    [InlineData("0.0.1", null)]
    [InlineData(null, "other rules")]
    public void OtherContentIsRefusedWithAdvice(string? version, string? fingerprint)
    {
        var (line, serverEnd) = MemoryChannel.CreatePair();
        var answers = new List<ServiceError>();
        line.Received = message => answers.Add(Records.Read<ServiceError>(Envelope.FromServer(message).Body));
        line.Start();
        _server.Core!.Accept(serverEnd);
        line.Send(Envelope.Of(1, new Greeting(version ?? Greeting.OwnVersion, fingerprint ?? ContentFingerprint.Current)).ToBytes());
        line.Send(new Envelope(2, "SignIn", """{"Credential":"a secret that is long enough","CreateAccount":true}""").ToBytes());
        _server.Step();
        Assert.Equal([ServiceError.WrongVersion, ServiceError.WrongVersion], answers.Select(error => error.Code));
        Assert.EndsWith("Get the same version as its host, then try again.", answers[0].Message);
    }

    [Fact]
    public void AnAccountIsCarriedOverFromAFormerSecretToALastingOne()
    {
        var (former, lasting) = ("derived from a certificate", "derived from the server's identity");
        var id = _server.Join(former).Client.Accounts.BackendId;
        Assert.Equal(id, SignIn(new() { Credential = lasting, FormerCredentials = ["never heard of it", former], CreateAccount = true }));
        Assert.Equal(id, SignIn(new() { Credential = lasting, CreateAccount = true }));
        for (var more = 0; more < 2 * Limits.CredentialsPerAccount; more++)
            Assert.Equal(id, SignIn(new() { Credential = $"one of many secrets, number {more}", FormerCredentials = [former] }));
        var player = _server.Join(former);
        Assert.Equal(Limits.CredentialsPerAccount, player.Info.AccountInfo!.Linked.Count);
        // They are all of one kind, which goes as a whole.
        Assert.NotNull(player.Try("Unlink", new LinkRequest { Kind = CredentialKind.Device }));

        string SignIn(SignInRequest request)
        {
            var player = _server.Connect();
            Assert.Null(player.SignIn(request));
            return player.Client.Accounts.BackendId;
        }
    }

    [Fact]
    public void GuessesEndAtTheLimitForWhereTheyComeFromAndNotForTheOwner()
    {
        var owner = _server.Join();
        Assert.Null(owner.Try("AddCredentials", new AddCredentialsRequest { Email = "owner@example.org", Password = "the right one" }));
        var (thief, isIn) = (_server.Connect(), false);
        for (var guess = 0; guess < 30; guess++)
            thief.Client.Accounts.SignIn(Email(guess == 29 ? "the right one" : $"guess {guess}"), _ => isIn = true, _ => { });
        _server.Pass(1);
        Assert.False(isIn);
        Assert.Contains("A client was cut off: Too many wrong passwords.", _server.Logged);
        Assert.Equal(ServiceError.TooManyRequests, _server.Connect().SignIn(Email("the right one"))?.Code);
        Assert.Null(_server.Connect(RouteFrom("the owner's house")).SignIn(Email("the right one")));

        _server.Step(600);
        Assert.Null(thief.SignIn(Email("the right one")));

        static SignInRequest Email(string password) => new() { Kind = CredentialKind.Email, Credential = "Owner@example.org", Password = password };
    }

    [Fact]
    public void ANewPasswordShutsOutWhoeverKnewTheOldOne()
    {
        const string Secret = "the owner's own secret";
        var (owner, thief) = (_server.Join(Secret), _server.Connect());
        Assert.Null(owner.Try("AddCredentials", new AddCredentialsRequest { Email = "owner@example.org", Password = "the old one" }));
        var takeover = new AddCredentialsRequest { Email = "Owner@example.org", Password = "the thief's own" };
        Assert.Equal(ServiceError.CredentialTaken, _server.Join().Try("AddCredentials", takeover)?.Code);
        Assert.Null(thief.SignIn(new() { Kind = CredentialKind.Email, Credential = "owner@example.org", Password = "the old one" }));
        foreach (var kind in (CredentialKind[])[CredentialKind.Device, CredentialKind.Custom, CredentialKind.Google])
            Assert.Null(thief.Try("Link", new LinkRequest { Kind = kind, Credential = "a way in for later" }));
        Assert.Null(owner.Try("AddCredentials", new AddCredentialsRequest { Email = "owner@example.org", Password = "the new one" }));
        Assert.True(owner.Client.Accounts.IsSignedIn);
        _server.Until(() => !thief.Client.Accounts.IsSignedIn);
        _server.Pass(5);
        Assert.False(thief.Client.Accounts.IsSignedIn);
        foreach (var kind in (CredentialKind[])[CredentialKind.Device, CredentialKind.Custom, CredentialKind.Google])
            Assert.Equal(ServiceError.AccountNotFound, _server.Connect().SignIn(new() { Kind = kind, Credential = "a way in for later" })?.Code);
        Assert.Null(_server.Connect().SignIn(new() { Credential = Secret }));
        Assert.Null(_server.Connect().SignIn(new() { Kind = CredentialKind.Email, Credential = "owner@example.org", Password = "the new one" }));
    }

    [Fact]
    public void OneLineMakesOnlyAFewAccountsAndLeavesEachBehind()
    {
        var (player, other) = (_server.Join().Enter("room"), _server.Join().Enter("room"));
        var refusals = Enumerable.Range(0, 20)
            .Select(i => player.SignIn(new() { Credential = $"one of many secrets, number {i}", CreateAccount = true })).ToList();
        Assert.Equal(Limits.NewAccountsPerLine - 1, refusals.Count(refusal => refusal is null));
        Assert.Equal((false, 1), (player.Relay.InRoom, other.Relay.CurrentRoom!.PlayerCount));

        var made = Enumerable.Range(0, 80)
            .Select(i => _server.Connect(RouteFrom("one house")).SignIn(new() { Credential = $"a secret from one house, number {i}", CreateAccount = true }));
        Assert.Equal(Limits.NewAccountsPerAddressAndHour, made.Count(refusal => refusal is null));
    }

    [Fact]
    public void ANewAccountHasANameByWhichFriendsAndTheHostKnowIt()
    {
        var (player, friend) = (_server.Join("the secret of a developer"), _server.Join());
        var name = player.Info.PlayerProfile!.DisplayName!;
        Assert.Matches(@"^Guest\d{5}$", name);
        Assert.Null(friend.Try("AddFriend", new FriendRequest { FriendTitleDisplayName = name }));
        Assert.Matches(@"^X\d{5}$", friend.Call<DisplayNameResult>("UpdateUserTitleDisplayName", new DisplayNameRequest { DisplayName = "X" }).DisplayName);

        Assert.NotNull(player.Try("UpdateUserData", new UpdateUserDataRequest { Data = new() { ["DevTag"] = "Developer" } }));
        _server.Developers.Add(name);
        Assert.Equal("Developer", _server.Join("the secret of a developer").Data("DevTag"));
        _server.Developers.Clear();
        Assert.Null(_server.Join("the secret of a developer").Data("DevTag"));
    }

    [Fact]
    public void OthersReadNeitherAPlayersAddressNorDevicesNorTheBalance()
    {
        var (player, other) = (_server.Join(), _server.Join());
        Assert.Null(player.Try("AddCredentials", new AddCredentialsRequest { Email = "rex@example.org", Password = "a long password" }));
        Assert.Null(player.Try("UpdateUserData", new UpdateUserDataRequest { Data = new() { ["DevicesInfo"] = "a laptop" } }));
        foreach (var (ask, secrets) in new (Func<Player, string>, string[])[]
        {
            (reader => Json.Write(reader.InfoOf(player.Id)), ["rex@example.org", "a laptop", "\"GO\":"]),
            (reader => Json.Write(reader.Call<UserDataResult>("GetUserData", new UserDataRequest { BackendId = player.Id })), ["a laptop"]),
            (reader => reader.Run("FetchUserInfoRequest", new UserInfoRequest { UserBackendId = player.Id }).GetRawText(), ["rex@example.org", "a laptop"]),
        })
            Assert.All(secrets, secret => Assert.Equal((true, false), (ask(player).Contains(secret), ask(other).Contains(secret))));
    }

    private (Player Player, DeafChannel Line) JoinOnDeafLine()
    {
        var (lines, route) = (new List<DeafChannel>(), ServerRoute.InProcess(() => _server.Core));
        var player = _server.Join(route: new(async () =>
        {
            lines.Add(new(await route.Open()));
            return lines[^1];
        }));
        return (player, lines[0]);
    }

    private ServerRoute RouteFrom(string address) => new(() =>
    {
        var (clientEnd, serverEnd) = MemoryChannel.CreatePair();
        _server.Core!.Accept(serverEnd, address);
        return Task.FromResult<IChannel>(clientEnd);
    });

    private static void Buy(Player player, DeafChannel line, List<string> told)
    {
        line.IsDeaf = true;
        var purchase = new PurchaseRequest { StoreId = "currency", ItemId = "gold_pouch", VirtualCurrency = "GE", Price = 40 };
        player.Client.Accounts.CallOnce<PurchaseResult>("PurchaseItem", purchase, _ => told.Add("done"), _ => told.Add("failed"));
    }

    /// <summary>A line that still carries requests when no answer gets through any more.</summary>
    private sealed class DeafChannel(IChannel line) : IChannel
    {
        public bool IsDeaf { get; set; }

        public Action<byte[]>? Received
        {
            get => line.Received;
            set => line.Received = message =>
            {
                if (!IsDeaf)
                    value?.Invoke(message);
            };
        }

        public Action? Closed { get => line.Closed; set => line.Closed = value; }

        public void Start() => line.Start();

        public void Send(byte[] message) => line.Send(message);

        public void Close() => line.Close();
    }
}
