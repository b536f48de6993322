using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Vexil.extensions.context;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class DependencyTests : EngineTest
{
    [Fact]
    public void AFeatureIsReadyWhenAllThatItNeedsIs()
    {
        var feature = new DependencyFeatureData();
        Assert.False(DependencyService.WaitFor(feature).IsPending);
        var place = new SceneObject("Context").AddComponent<ContextView>();
        var (map, sound) = (new Promise(), new ResettablePromise { stallFeaturesTillReady = [feature] });
        sound.SetStandardContext(new StandardContext(place, ContextStartupFlags.MANUAL_LAUNCH, null));
        DependencyService.IncludeDependencyFor(feature, map);
        DependencyService.IncludeDependencyFor(feature, map);
        var impatient = DependencyService.WaitFor(feature);
        DependencyService.UnloadFeature(feature);
        Assert.Equal("Feature was Canceled", impatient.Error!.Message);

        var ready = DependencyService.WaitFor(feature);
        DependencyService.LoadFeature(feature);
        map.Resolve();
        var first = sound.Promise;
        sound.Reset();
        Assert.Same(first, sound.Promise);
        sound.Resolve();
        Assert.True(ready.IsPending);
        place.OnContextReady.Resolve();
        Assert.False(ready.IsPending);
        DependencyService.UnloadFeature(feature);
        Assert.Equal(PromiseState.Resolved, ready.State);
        sound.Reset();
        Assert.True(sound.IsPending);
    }
}
