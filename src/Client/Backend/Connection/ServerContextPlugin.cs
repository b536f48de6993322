using Corvane.Bloomet.Context;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Offers the connection to the server to all contexts, and delivers the server's answers once a frame.</summary>
public sealed class ServerContextPlugin : ContextPlugin
{
    private ServerConnection? _connection;

    public override Promise BindComponents(StandardContext context)
    {
        _connection = new ServerConnection(ServerChoice.Open());
        context.InjectionBinder.Bind<ServerConnection>().ToValue(_connection).CrossContext();
        MatchServices.Relay = _connection.Client.Relay;
        Application.Quitting += _connection.Dispose;
        return base.BindComponents(context);
    }

    public override void UnbindComponents(StandardContext context) => context.InjectionBinder.Unbind<ServerConnection>();

    protected override void OnFrame() => _connection?.Dispatch();

    protected override void OnDestroyed() => _connection?.Dispose();
}
