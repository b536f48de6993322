using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The server inside the game's own process, with its store in the player's folder.</summary>
public sealed class BuiltInServer : IGameServer
{
    private readonly string _storePath = Path.Combine(Application.PersistentFolder, "store.db");
    private ServerContent? _content;
    private ServiceCore? _core;

    public IReadOnlyList<string> Names { get; } = ["local"];

    public ServerRoute Route => new(Open);

    public string Explain(ServiceError failure) => failure.Details.Length > 0 ? failure.Details : failure.Message;

    public void Dispose() => _core?.Dispose();

    // The server may fail to start, for example when the game already runs on the same folder. The client treats that like a
    // server that is down: it tells the player and tries again.
    private Task<IChannel> Open()
    {
        try
        {
            _content ??= ServerContent.Read();
            _core ??= new ServiceCore(new() { Content = _content, IsAlone = true, StorePath = _storePath });
        }
        catch (Exception fault) when (fault is IOException or FormatException or UnauthorizedAccessException)
        {
            // Without the inner exception, whose message the popup would show in place of this one.
            return Task.FromException<IChannel>(new IOException(fault.Message));
        }
        return ServerRoute.InProcess(() => _core).Open();
    }
}
