using System.Security.Cryptography;
using System.Text;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The run's one connection to its server.</summary>
public sealed class ServerConnection : IDisposable
{
    private readonly IChannel _serverEnd;
    private ServiceCore? _core;

    static ServerConnection() => GameLoop.WasReset += static () => Current = null;

    public ServerConnection()
    {
        var (client, server) = MemoryChannel.CreatePair();
        (Client, _serverEnd, Current) = (new ServiceClient(client), server, this);
    }

    /// <summary>For code that nobody injects; null before the program has booted.</summary>
    public static ServerConnection? Current { get; private set; }

    public ServiceClient Client { get; }

    public bool IsSignedIn => Client.Accounts.IsSignedIn;

    /// <summary>What this installation signs in with on this server.</summary>
    public string DeviceSecret => ForThisServer(SecretFile.ReadOrCreate(Path.Combine(Application.PersistentFolder, "device.secret")));

    public static ServerConnection Require() =>
        Current ?? throw new InvalidOperationException("There is no connection to a server before the program has booted.");

    public string ForThisServer(string secret) => Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), "local"u8));

    public string Explain(Exception failure) => failure.PlayerMessage();

    public void SignIn(SignInRequest request, Action<SignInResult> answered, Action<ServiceError> failed)
    {
        if (_core is null)
        {
            _core = new(new() { Content = ServerContent.Read(), IsAlone = true, StorePath = Path.Combine(Application.PersistentFolder, "store.db") });
            _core.Accept(_serverEnd);
        }
        Client.Accounts.SignIn(request, answered, failed);
    }

    public void Dispose()
    {
        Client.Disconnect();
        _core?.Dispose();
    }
}
