using Xunit;

namespace Thornmaw.Engine.Tests;

public sealed class SceneTests : EngineTest
{
    private bool? _loadedInHook;

    public SceneTests()
    {
        Scenes.Define("Menu", () => new SceneObject("menu").AddComponent<Starter>().Test = this);
        Scenes.Define("Match", () => new SceneObject("match"));
        Scenes.Define("Broken", () => throw new InvalidOperationException("no such hero"));
    }

    [Fact]
    public void ASingleLoadKeepsOnlyPersistentObjects()
    {
        var (old, kept) = (new SceneObject("old"), new SceneObject("kept"));
        new SceneObject("below", old.Transform).KeepAcrossScenes();
        kept.KeepAcrossScenes();
        Scenes.ActiveChanged += (_, scene) => Trace.Add($"active {scene.Name}");
        Scenes.Loaded += (scene, mode) => Trace.Add($"loaded {scene.Name} {mode}");

        var load = Scenes.Load("Menu");
        Assert.Equal(["", "Menu"], Scenes.All.Select(scene => scene.Name));
        Assert.False(load.Scene!.IsLoaded);
        Assert.Empty(load.Scene.Roots);
        Step();

        Assert.True(load.IsDone);
        Assert.False(_loadedInHook);
        Assert.Equal(["Menu"], Scenes.All.Select(scene => scene.Name));
        Assert.False(old.IsAlive());
        Assert.Equal(["below", "kept"], Scenes.Persistent.Roots.Select(root => root.Name));
        Assert.Equal(["active Menu", "loaded Menu Single"], Trace);
        Assert.Same(load.Scene, new SceneObject("new").Scene);
    }

    [Fact]
    public void AHeldBackSceneWaitsWhileTheOldOneLives()
    {
        var old = new SceneObject("old");
        var load = Scenes.Load("Match");
        load.AllowActivation = false;
        Step(5);
        Assert.Equal(0.9f, load.Progress);
        Assert.True(old.IsAlive());
        Assert.Empty(load.Scene!.Roots);
        Assert.DoesNotContain(Objects.Held<SceneObject>(), held => held.Name == "match");
        load.AllowActivation = true;
        Step();
        Assert.True(load.Scene.IsLoaded);
        Assert.False(old.IsAlive());
    }

    [Fact]
    public void ASceneThatIsNoLongerWantedEndsItsLoad()
    {
        var load = Scenes.Load("Menu");
        load.AllowActivation = false;
        load.WhenDone(() => Trace.Add("done"));
        Step();
        Scenes.Unload(load.Scene!);
        Assert.Equal(["done"], Trace);
        Assert.Null(_loadedInHook);
    }

    [Fact]
    public void AdditiveScenesOpenBesideAndCloseAlone()
    {
        var first = Scenes.Active;
        var match = Scenes.Load("Match", SceneLoadMode.Additive).Scene!;
        Step();
        Assert.Same(first, Scenes.Active);
        Assert.Equal("match", Assert.Single(match.Roots).Name);
        Scenes.Unload(first);
        Assert.Same(match, Scenes.Active);
        Scenes.Unload(match);
        Assert.Empty(Scenes.Active.Roots);
    }

    [Fact]
    public void WhatCannotBeLoadedLeavesTheOpenSceneAlone()
    {
        var old = new SceneObject("old");
        Assert.Null(Scenes.Load("Nowhere").Scene);
        var broken = Scenes.Load("Broken");
        Step();
        Assert.True(broken.IsDone);
        Assert.True(old.IsAlive());
        Assert.Single(Scenes.All);
        Assert.Contains("Nowhere", Errors[0]);
        Assert.Contains("no such hero", Errors[1]);
        Errors.Clear();
    }

    private sealed class Starter : Behaviour
    {
        public SceneTests? Test { get; set; }

        protected override void OnEnabled() => Test!._loadedInHook = SceneObject.Scene.IsLoaded;
    }
}
