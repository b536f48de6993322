using System.Diagnostics;
using Thornmaw.Client;
using Thornmaw.Client.Tests;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>The game against servers with threads of their own, in real time.</summary>
public sealed class RemoteSignInTests : OnlineGame
{
    private ServerProcess? _remote;

    public override void Dispose()
    {
        _remote?.Dispose();
        base.Dispose();
    }

    [Fact]
    public void AGuestKeepsItsAccountOnEachServerAndRefusesAnImpostor()
    {
        var local = SignInTo(null, null);

        _remote = new ServerProcess(Path.Combine(Folder, "host"));
        var guest = SignInTo($"localhost:{_remote.Port}", _remote.Fingerprint);
        Assert.NotEqual(local, guest);
        Assert.Equal(guest, SignInTo(null, null));

        // Killed and started again while the player sits in the menu.
        var gold = Account.BalanceOf("GO");
        Account.SetPendingUserCurrency("GO", -1);
        _remote.Dispose();
        _remote = new ServerProcess(Path.Combine(Folder, "host"), _remote.Port);
        Live(() => Account.BalanceOf("GO") == gold);

        _remote.Dispose();
        _remote = new ServerProcess(Path.Combine(Folder, "impostor"), _remote.Port);
        Start(null, null);
        Live(() => Popup is not null);
        Assert.Contains("certificate", Popup!.MessageBody!.Value);
        Assert.Null(Account.BackendId);

        Assert.Equal(local, SignInTo(ServerChoice.Local, null));
        // Whatever was under way when a server was killed has failed, and said so.
        Errors.RemoveAll(static error => error.Contains("The connection to the server", StringComparison.Ordinal));
    }

    private static void Live(Func<bool> condition)
    {
        for (var waited = Stopwatch.StartNew(); !condition(); Thread.Sleep(15))
        {
            Assert.True(waited.Elapsed < TimeSpan.FromSeconds(90), $"Nothing happened for 90 s. {Popup?.MessageBody!.Value}");
            Frames(1);
        }
    }

    private void Start(string? address, string? fingerprint)
    {
        Quit();
        ServerChoice.Override = null;
        ServerChoice.Choose(address, fingerprint);
        Boot();
    }

    private string SignInTo(string? address, string? fingerprint)
    {
        Start(address, fingerprint);
        Live(() => !BackendManager.Instance!.PromiseLoginSuccess.IsPending);
        return Account.BackendId!;
    }
}
