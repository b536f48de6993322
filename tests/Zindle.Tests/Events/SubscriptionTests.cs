using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Thornmaw.Utilities;
using Xunit;

namespace Thornmaw.Zindle.Tests.Events;

public sealed class SubscriptionTests : EngineTest
{
    [Fact]
    public void ASubscriptionEndsWithItsHandleOrItsObject()
    {
        var (connected, clicked) = (new BrakkaAction(), new EngineEvent());
        var lobby = new SceneObject("lobby");
        connected.Subscribe(() => Trace.Add("lobby")).DisposeWith(lobby);
        clicked.Subscribe(() => Trace.Add("click")).DisposeWith(lobby);
        connected.SubscribeOnce(() => Trace.Add("once"));
        var handle = connected.Subscribe(() => Trace.Add("handle"));

        connected.Invoke();
        handle.Dispose();
        handle.Dispose();
        connected.Invoke();
        lobby.Destroy();
        connected.Invoke();
        clicked.Invoke();

        Assert.Equal(["lobby", "handle", "once", "lobby"], Trace);
    }
}
