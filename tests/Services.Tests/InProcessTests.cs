namespace Thornmaw.Services.Tests;

public sealed class InProcessTests : ServiceTests
{
    private ServiceCore _core = null!;

    protected override ValueTask Start()
    {
        _core = new ServiceCore(new ServiceOptions { Content = ServerContent.Read() });
        return ValueTask.CompletedTask;
    }

    protected override ValueTask Stop()
    {
        _core.Dispose();
        return ValueTask.CompletedTask;
    }

    protected override Task<ServiceClient> Connect()
    {
        var (client, server) = MemoryChannel.CreatePair();
        _core.Accept(server);
        return Task.FromResult(new ServiceClient(client));
    }
}
