using System.Security.Cryptography;
using System.Text;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The program's only connection to its server. It reconnects by itself.</summary>
public sealed class ServerConnection : IDisposable
{
    private IGameServer _server;
    private bool _isDisposed;

    static ServerConnection() => GameLoop.WasReset += static () => Current = null;

    public ServerConnection(IGameServer server)
    {
        (_server, Client, Current) = (server, new ServiceClient(server.Route, server.Time), this);
        Client.Disconnected += OnDisconnected.Invoke;
        Client.Reconnected += OnReconnected.Invoke;
    }

    /// <summary>For code that can't have the connection injected; null before the program has booted.</summary>
    public static ServerConnection? Current { get; private set; }

    public ServiceClient Client { get; }

    public BrakkaAction OnDisconnected { get; } = new();

    /// <summary>The player is signed in again, and database listeners are renewed.</summary>
    public BrakkaAction OnReconnected { get; } = new();

    /// <summary>Raised before the connection closes. Requests can still be sent, but no answer will arrive.</summary>
    public BrakkaAction OnClosing { get; } = new();

    public bool IsSignedIn => Client.Accounts.IsSignedIn;

    /// <summary>The date in UTC by which the server opens chests, turns weeks and ends promotions.</summary>
    public DateTime UtcNow => Client.ServerNow.UtcDateTime;

    /// <summary>The server runs on another machine, so the player could play on this one instead.</summary>
    public bool IsRemote => _server is RemoteServer;

    /// <summary>What this installation signs in with; servers get only what <see cref="ForThisServer"/> derives from it.</summary>
    /// <exception cref="IOException">The file that holds it can't be read or made.</exception>
    public static string DeviceSecret => SecretFile.ReadOrCreate(Path.Combine(Application.PersistentFolder, "device.secret"));

    public static ServerConnection Require() =>
        Current ?? throw new InvalidOperationException("There is no connection to a server before the program has booted.");

    /// <summary>Calls back as soon as the server has proven who it is, which <see cref="ForThisServer"/> needs.</summary>
    public void Reach(Action reached, Action<ServiceError> failed)
    {
        if (_server.Names.Count > 0)
            reached();
        else
            Client.Reach(reached, failed);
    }

    /// <summary>Derives a secret for this server only, so that its host can't sign in elsewhere as the player.</summary>
    public string ForThisServer(string secret) => SecretsForThisServer(secret)[0];

    /// <summary>The same secret, followed by older ones under which the server may still know the player.</summary>
    public List<string> SecretsForThisServer(string secret) =>
        [.. _server.Names.Select(name => Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(name))))];

    /// <summary>Explains a failure to the player, with more on the server if it can't be reached or refuses the game.</summary>
    public string Explain(Exception failure) => failure.Code() is ServiceError.ConnectionLost or ServiceError.WrongVersion or ServiceError.UntrustedServer
        ? _server.Explain(((BackendErrorException)failure).backendError)
        : failure.PlayerMessage();

    /// <summary>Leaves a server on another machine for the built-in one, now and at later starts. The player has to sign in there.</summary>
    public void PlayHere()
    {
        ServerChoice.Choose(ServerChoice.Local, null);
        _server.Dispose();
        _server = new BuiltInServer();
        Client.MoveTo(_server.Route);
    }

    /// <summary>Delivers the server's messages that have arrived since the last frame.</summary>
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
