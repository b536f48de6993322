using Corvane.Bloomet;
using Thornmaw.Engine;
using Xunit;
using Scene = Corvane.Bloomet.Context.SceneService.Scene;

namespace Thornmaw.Client.Tests.Framework;

public sealed class SceneServiceTests : RunningGame
{
    [Fact]
    public void OpeningTheMenuBootsOnceAndWarmsItUp()
    {
        OpenMenu();
        var boot = Bloomet.Instance!;
        Assert.Equal("[Bloomet] Core", boot.Name);
        Assert.Equal(["Menu", "ProxyScene"], Scenes.All.Select(scene => scene.Name));
        Assert.False(Objects.Find<LobbyScene>()!.whenLoaded.IsPending);

        OpenMenu();
        Assert.Same(boot, Bloomet.Instance);
        Assert.Single(Objects.FindAll<Bloomet>());
        Assert.Equal(["Menu"], Scenes.All.Select(scene => scene.Name));
    }

    [Fact]
    public void ScenesComeAndGoWithoutATrace()
    {
        OpenMenu();
        Step(120);
        Change("GameplayScene", 2);
        var before = (Objects.FindAll<Component>(includeInactive: true).Count, Scenes.All.Count);
        Change("GameplayScene", 10);
        Assert.Equal(before, (Objects.FindAll<Component>(includeInactive: true).Count, Scenes.All.Count));

        static void Change(string name, int times)
        {
            for (var i = 0; i < times; i++)
            {
                var opened = SceneService.InstantiateScene(name);
                Step(3);
                SceneService.DisposeScene(opened.Value).Done();
                Step();
            }
        }
    }

    [Fact]
    public void ASingleSceneIsOpenedOnceAndHandedOutOnlyWhenItIsReady()
    {
        OpenMenu();
        Scenes.Define("Arena", static () => new SceneObject("Root", null, active: false).AddComponent<SlowRoot>().SceneObject.SetActive(true));
        SlowRoot.Ready = new Promise();
        var first = SceneService.InstantiateSingletonScene("Arena", "night");
        Step(3);
        var second = SceneService.InstantiateSingletonScene("Arena");
        Assert.True(second.IsPending);
        SlowRoot.Ready.Resolve();
        Assert.Same(first.Value, second.Value);
        Assert.Equal("night", ((SlowRoot)first.Value!).Configuration);
        Assert.Same(first.Value, SceneService.InstantiateSingletonScene("Arena").Value);
        Assert.Single(Scenes.All, scene => scene.Name == "Arena");

        // Two of the same name: each request gets its own.
        var twin = SceneService.InstantiateScene("Arena");
        Step(3);
        Assert.NotSame(first.Value, twin.Value);

        SlowRoot.Ready = new Promise();
        var gone = SceneService.DisposeScene(twin.Value);
        Assert.True(gone.IsPending);
        SlowRoot.Ready.Resolve();
        Assert.False(gone.IsPending);
        Assert.True(twin.Value.IsDestroyed);
    }

    [Fact]
    public void AFailureReachesWhoeverAskedForTheScene()
    {
        OpenMenu();
        var unknown = SceneService.InstantiateScene("Nowhere");
        Assert.Equal("Scene was scheduled but not found: Nowhere", unknown.Error!.Message);

        Scenes.Define("Broken", static () => new SceneObject("Root").AddComponent<SlowRoot>());
        SlowRoot.Ready = Promise.Rejected(new InvalidOperationException("no map"));
        var broken = SceneService.InstantiateScene("Broken");
        Step(3);
        Assert.Equal("no map", broken.Error!.Message);
        Assert.Contains("Failed loading scene Broken", Errors);
        Errors.Clear();
    }

    private sealed class SlowRoot : Scene, IConfigurable, IUnloadable
    {
        public static Promise Ready { get; set; } = PromiseHelper.Resolved;

        public object? Configuration { get; private set; }

        public Promise Configure(object? configuration)
        {
            Configuration = configuration;
            return PromiseHelper.Resolved;
        }

        public override Promise Load() => Ready;

        public Promise Unload() => Ready;

        public void Unloaded() { }
    }
}
