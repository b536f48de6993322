using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Backend;

public sealed class SignInTests : OnlineGame
{
    private static BackendAuthService Auth => Get<BackendAuthService>();

    private static BackendManager Manager => Get<BackendManager>();

    [Fact]
    public void AFirstStartSignsInUnaidedAndASecondShowsTheSameAccount()
    {
        SignIn();
        var (id, name) = (Account.BackendId, Account.DisplayName);
        Assert.Equal(("Guest", 5), (Account.Nickname, Account.NameIDSuffix.Length));
        Assert.Equal(Server.Content.Start.Currencies["GO"], Account.BalanceOf("GO"));
        Assert.Equal(Account.DefaultLoadoutItems.Select(item => item.ItemId), Account.LoadoutConfig.ConfigItems.Select(item => item.ItemId));
        Assert.Null(Account.MatchHistory);
        Assert.True(Get<TitleData>().IsAIEnabled);
        Assert.Null(Popup);

        Restart();
        Assert.Equal((id, name), (Account.BackendId, Account.DisplayName));
        var devices = Await(PromiseCloudScript.GetUserData()).Data["DevicesInfo"].Value;
        Assert.Equal([DeviceInfo.ThisDevice], Json.Read<List<DeviceInfo>>(devices)!);

        Restart("another player");
        Assert.NotEqual(id, Account.BackendId);
    }

    [Fact]
    public void NoHostLearnsWhatOpensAnAccountElsewhere()
    {
        SignIn();
        var secrets = new HashSet<string> { ServerConnection.DeviceSecret };
        foreach (var name in (string[])["one house", "another"])
        {
            Server.Names = [name];
            Assert.True(secrets.Add(Get<ServerConnection>().ForThisServer(ServerConnection.DeviceSecret)));
        }
    }

    [Theory]
    [InlineData("stopped before")]
    [InlineData("stopped meanwhile")]
    [InlineData("silent")]
    [InlineData("OnLogin_InitPlayerData")]
    [InlineData("GetCatalogItems")]
    [InlineData("GetCombinedInfo")]
    public void ASignInThatFailsOffersAnotherTry(string fault)
    {
        Server.Delay = TimeSpan.FromSeconds(0.1);
        Server.IsSilent = fault == "silent";
        Server.Refused.Add(fault);
        if (fault == "stopped before")
            Server.Stop();
        Boot();
        var (success, completions) = (Manager.PromiseLoginSuccess, 0);
        Manager.OnLoggedIn.AddListener(() => completions++);
        if (fault == "stopped meanwhile")
        {
            Until(() => Auth.IsLoggedIn);
            Server.Stop();
        }
        Until(() => Popup is not null, 40);
        Assert.Equal(("Can't sign in", "Try again"), (Popup!.MessageTitle!.Value, Popup.CloseButton!.Label));
        Assert.True(Account.PromiseLoaded.IsPending);

        Server.Start();
        Server.Refused.Clear();
        Server.IsSilent = false;
        // If only the connection was missing, the game tries again by itself; otherwise the player has to press the button.
        if (Server.CountRequests(fault) > 0)
            Click(Popup.CloseButton);
        Await(success);
        Seconds(1);
        Assert.Equal((1, null, 1), (completions, Popup, Account.Level));
    }

    [Fact]
    public void ARestartedServerIsFoundAgainAndBalancesAreRight()
    {
        SignIn();
        var gold = Account.BalanceOf("GO");
        var watcher = Server.AddPlayer("Watcher");
        // The purchase is made, but its answer dies with the server.
        Server.IsSilent = true;
        Account.SetPendingUserCurrency("GO", -40);
        var spending = PromiseCloudScript.RunScript("SpendCurrency", new { VirtualCurrency = "GO", Amount = 100 });
        Frames(2);
        Server.Stop();
        Seconds(3);
        Assert.Equal(ServiceError.ConnectionLost, spending.Error?.Code());

        Server.IsSilent = false;
        Server.Start();
        Until(() => Account.BalanceOf("GO") == gold - 100 && watcher.Accounts.IsSignedIn);
        object? state = null;
        watcher.Database.Root.Child($"Players/{Account.BackendId}/State").ValueChanged += snapshot => state = snapshot.Value;
        Until(() => state is 1L, 1);
    }

    [Fact]
    public void AServerThatHasForgottenTheSessionIsSignedInToAgain()
    {
        SignIn();
        var forgotten = Account.BackendId;
        Server.Stop();
        Directory.Delete(Path.Combine(Folder, "server"), recursive: true);
        Server.Start();
        Until(() => Account.BackendId != forgotten);
        Seconds(0.5f);
        Assert.Equal((Account.BackendId, PlayerOnlineState.Online), (Get<IRealtimeDatabaseService>().LocalPlayerReference!.BackendId, Account.PlayerState));
    }

    [Theory]
    [InlineData(Authtypes.Facebook)]
    [InlineData(Authtypes.Google)]
    [InlineData(Authtypes.AppleSignIn)]
    public void ALinkThatFailsLeavesTheOldWayIn(Authtypes kind)
    {
        SignIn();
        var owner = Account.BackendId;
        Assert.Null(Link(kind));
        Assert.Equal(kind, Auth.AuthType);

        Restart("another player");
        Assert.Equal(ServiceError.CredentialTaken, Link(kind)?.Code);
        Assert.Equal(Authtypes.Silent, Auth.AuthType);
        if (kind != Authtypes.AppleSignIn)
            return;
        Auth.AuthType = kind;
        Await(Manager.Login(null, "one person's token"));
        Assert.Equal(owner, Account.BackendId);
        Assert.Equal(owner, Get<IRealtimeDatabaseService>().LocalPlayerReference!.BackendId);

        static ServiceError? Link(Authtypes kind)
        {
            var linked = new Promise<ServiceError?>();
            BackendAuthService.OnBackendLink.AddOnce((_, error) => linked.Resolve(error));
            Auth.AuthTicket = "one person's token";
            Auth.Link(kind);
            return Await(linked);
        }
    }

    [Theory]
    [InlineData(IdentityOutcome.SignedIn, Authtypes.Facebook, null)]
    [InlineData(IdentityOutcome.Cancelled, Authtypes.Silent, "Facebook Login Cancelled")]
    [InlineData(IdentityOutcome.Failed, Authtypes.Silent, "Facebook Login Error")]
    public void TheSocialSignInEndsWithALoadedAccountHoweverItGoes(IdentityOutcome outcome, Authtypes kind, string? popup)
    {
        BackendAuthService.Instance.AuthType = Authtypes.Facebook;
        BackendAuthService.Instance.SocialNetwork.Identity.NextOutcome = outcome;
        SignIn();
        Assert.Equal((1, kind, popup), (Account.Level, Auth.AuthType, Popup?.MessageTitle!.Value));
    }

    [Fact]
    public void AnEmailAccountIsOpenedByPasswordAndThenRemembered()
    {
        SignIn();
        var id = Account.BackendId;
        (Auth.Email, Auth.Password) = ("rex@example.org", "a long password");
        Assert.Null(Authenticate(Authtypes.RegisterBackendAccount));

        Restart("another machine");
        (Auth.Email, Auth.Password, Auth.RememberMe) = ("rex@example.org", "a wrong password", true);
        Assert.Equal(ServiceError.WrongCredentials, Authenticate(Authtypes.EmailAndPassword)?.Code);
        Auth.Password = "a long password";
        Assert.Null(Authenticate(Authtypes.EmailAndPassword));
        Auth.Password = "";
        Assert.Null(Authenticate(Authtypes.EmailAndPassword));
        Assert.Equal(id, BackendAuthService.BackendId);

        static ServiceError? Authenticate(Authtypes kind)
        {
            var (hasEnded, failure) = (false, (ServiceError?)null);
            BackendAuthService.OnLoginSuccess.AddOnce(_ => hasEnded = true);
            BackendAuthService.OnBackendError.AddOnce(error => (hasEnded, failure) = (true, error));
            Auth.Authenticate(kind);
            Until(() => hasEnded);
            return failure;
        }
    }

    [Fact]
    public void ARegistrationNamesTheAccountAndOnlyOneLoginRunsAtATime()
    {
        SignIn();
        var login = Manager.RegisterBackendAccount("Rex");
        Assert.Same(login, Manager.Login(Auth.InfoRequestParams));
        Assert.Contains("multiple accounts", Manager.Login(new()).Error!.Message);
        Until(() => Account.Nickname == "Rex");
        Assert.Equal(Clock.UtcNow.Date, Account.EULA_Date);

        Auth.AuthType = Authtypes.Steam;
        Assert.EndsWith("does not handle AuthType: Steam", Manager.Login(null).Error!.Message);
    }

    [Fact]
    public void TermsAreAskedForOnceAHostHasSetThem()
    {
        SignIn();
        Manager.EnforceEULAAgreement();
        Assert.Null(Popup);

        Server.Content.TitleData["EULA_Date"] = "2031-05-06T18:00:00Z";
        Server.Content.TitleData["EULA_Url"] = "https://example.org/terms";
        Await(Manager.FetchOutdatedData());
        Manager.EnforceEULAAgreement();
        // Keys that are pressed too often must not cancel, which would end the game.
        Tap(Key.Escape);
        Tap(Key.Return);
        Assert.Equal("Action Needed", Popup!.MessageTitle!.Value);
        Tap(Key.Return);
        Click(Popup!.SceneObject.GetComponentInChildren<Toggle>()!);
        Click("Accept");
        Seconds(0.5f);
        Manager.EnforceEULAAgreement();
        Assert.Null(Popup);
    }
}
