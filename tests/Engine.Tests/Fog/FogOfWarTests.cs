using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class FogOfWarTests : EngineTest
{
    [Fact]
    public void OneFactionSeesWhereItsOwnAre()
    {
        new SceneObject("ground").AddComponent<Ground>();
        var (blue, red) = (Watch(1, -20), Watch(2, 20));
        Step();
        Assert.Equal(1, FogOfWar.SightAt(new(0, 0, 0)));

        FogOfWar.ShowTeam(1);
        Step(10);
        Assert.Equal((1, 0), (FogOfWar.SightAt(new(-20, 0, 0)), FogOfWar.SightAt(new(20, 0, 0))));

        FogOfWar.ShowTeam(2);
        Step(10);
        Assert.Equal((0, 1), (FogOfWar.SightAt(new(-20, 0, 0)), FogOfWar.SightAt(new(20, 0, 0))));

        red.Register();
        red.Unregister();
        red.Unregister();
        Step(10);
        Assert.Equal(0, FogOfWar.SightAt(new(20, 0, 0)));

        FogOfWar.Enabled = false;
        Assert.Equal(1, FogOfWar.SightAt(new(20, 0, 0)));
        blue.Followed.Destroy();
    }

    private static FogRevealer Watch(int faction, float x)
    {
        var watcher = new SceneObject("watcher");
        watcher.Transform.Position = new(x, 0, 0);
        var revealer = new FogRevealer(8, faction, 0, watcher);
        revealer.Register();
        return revealer;
    }
}
