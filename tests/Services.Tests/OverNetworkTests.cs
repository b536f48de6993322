using Thornmaw.Server;

namespace Thornmaw.Services.Tests;

public sealed class OverNetworkTests : ServiceTests
{
    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("thornmaw-server-");
    private GameServer _server = null!;

    protected override async ValueTask Start() => _server = await GameServer.Start(new ServerOptions { Port = 0, DataFolder = _data.FullName });

    protected override async ValueTask Stop()
    {
        await _server.DisposeAsync();
        _data.Delete(recursive: true);
    }

    protected override async Task<ServiceClient> Connect()
    {
        var channel = await WebSocketChannel.Connect(new Uri($"wss://localhost:{_server.Port}"), _server.Fingerprint, CancellationToken.None);
        var client = new ServiceClient(channel, "localhost");
        _ = channel.Run();
        return client;
    }
}
