using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class ListeningTests : RunningGame
{
    [Theory]
    [InlineData(Engine.Until.Disabled, 1)]
    [InlineData(Engine.Until.Destroyed, 2)]
    public void ABehaviourHearsUntilItIsDisabledOrDestroyed(Until until, int expected)
    {
        var (bus, heard) = (new BrakkaAction(), 0);
        var listener = new SceneObject("Listener").AddComponent<Listener>();
        listener.Listen(bus, () => heard++, until);
        listener.Listen<EventOnGameEnded>(_ => { }, until);

        bus.Invoke();
        listener.SceneObject.SetActive(false);
        bus.Invoke();
        Assert.Equal(until == Engine.Until.Destroyed, EventOnGameEnded.OnRaised != null);
        listener.SceneObject.Destroy();
        Step();
        bus.Invoke();

        Assert.Equal(expected, heard);
        Assert.Null(EventOnGameEnded.OnRaised);
    }

    [Fact]
    public void AResetForgetsTheListenersOfTheMatch()
    {
        LockstepGame.IsSpectator = true;
        EventOnGameStart.OnRaised += _ => { };

        GameLoop.Reset();

        Assert.Null(EventOnGameStart.OnRaised);
        Assert.False(LockstepGame.IsSpectator);
    }

    [Fact]
    public void TheMenuHasAContextOfItsOwn()
    {
        OpenMenu();

        Assert.False(Objects.Find<ChildContext>()!.OnContextReady.IsPending);
    }

    private sealed class Listener : Behaviour;
}
