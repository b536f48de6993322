using System.Security.Cryptography;
using System.Text;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The run's one connection to its server. After a cut it finds the server again by itself.</summary>
public sealed class ServerConnection : IDisposable
{
    private readonly IGameServer _server;
    private bool _isDisposed;

    static ServerConnection() => GameLoop.WasReset += static () => Current = null;

    public ServerConnection(IGameServer server)
    {
        (_server, Client, Current) = (server, new ServiceClient(server.Route, server.Time), this);
        Client.Disconnected += OnDisconnected.Invoke;
        Client.Reconnected += OnReconnected.Invoke;
    }

    /// <summary>For code that nobody injects; null before the program has booted.</summary>
    public static ServerConnection? Current { get; private set; }

    public ServiceClient Client { get; }

    public BrakkaAction OnDisconnected { get; } = new();

    /// <summary>The player is signed in again, and database listeners are renewed.</summary>
    public BrakkaAction OnReconnected { get; } = new();

    /// <summary>The last moment to send something; no answer will come.</summary>
    public BrakkaAction OnClosing { get; } = new();

    public bool IsSignedIn => Client.Accounts.IsSignedIn;

    /// <summary>What this installation signs in with on this server.</summary>
    public string DeviceSecret => ForThisServer(SecretFile.ReadOrCreate(Path.Combine(Application.PersistentFolder, "device.secret")));

    public static ServerConnection Require() =>
        Current ?? throw new InvalidOperationException("There is no connection to a server before the program has booted.");

    /// <summary>Derives a secret that opens nothing on another server, so that no host can sign in there as its guest.</summary>
    public string ForThisServer(string secret) =>
        Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(_server.Identity)));

    /// <summary>A failure in the player's words, with what can be done about a server that does not answer.</summary>
    public string Explain(Exception failure) =>
        failure is BackendErrorException { backendError: { Code: ServiceError.ConnectionLost } error }
            ? $"{error.Message}\n{error.Details}".TrimEnd() + $"\n\n{_server.Advice}"
            : failure.PlayerMessage();

    /// <summary>Delivers what the server has said since the last frame.</summary>
    public void Dispatch()
    {
        if (_isDisposed)
            return;
        _server.Step();
        Client.Dispatch();
    }

    public void Dispose()
    {
        if (_isDisposed)
            return;
        _isDisposed = true;
        Log.Guard(OnClosing.Invoke);
        Client.Disconnect();
        _server.Dispose();
    }
}
