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

    protected override ServerRoute Route => ServerRoute.InProcess(() => _core);
}
