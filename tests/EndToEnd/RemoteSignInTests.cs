using Thornmaw.Client;
using Thornmaw.Client.Tests;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>The game against servers with threads of their own, in real time.</summary>
public sealed class RemoteSignInTests : OnlineGame
{
    private const float PatienceSeconds = 90;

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

        // Killed, and started again with another certificate, while the player sits in the menu.
        var gold = Account.BalanceOf("GO");
        Account.SetPendingUserCurrency("GO", -1);
        _remote.Dispose();
        File.Delete(Path.Combine(Folder, "host", "certificate.pfx"));
        _remote = new ServerProcess(Path.Combine(Folder, "host"), _remote.Port);
        Until(() => Account.BalanceOf("GO") == gold, PatienceSeconds);
        Assert.Equal(guest, SignInTo(null, null));

        _remote.Dispose();
        _remote = new ServerProcess(Path.Combine(Folder, "impostor"), _remote.Port);
        BootOn(null, null);
        Until(() => Popup is not null, PatienceSeconds);
        Assert.Contains("certificate", Popup!.MessageBody!.Value);
        Assert.Null(Account.BackendId);

        Click("Buttons/Other");
        Until(() => Account.BackendId == local, PatienceSeconds);
        Assert.Equal(local, SignInTo(null, null));
        // Requests that were under way when a server was killed have failed with this message.
        Errors.RemoveAll(static error => error.Contains("The connection to the server", StringComparison.Ordinal));
    }

    private string SignInTo(string? address, string? fingerprint)
    {
        BootOn(address, fingerprint);
        Until(() => !BackendManager.Instance!.PromiseLoginSuccess.IsPending, PatienceSeconds);
        return Account.BackendId!;
    }
}
