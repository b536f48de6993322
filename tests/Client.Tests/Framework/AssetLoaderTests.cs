using Corvane.Feature.AssetLoader;
using Thornmaw.Engine;
using Thornmaw.Engine.Tests;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class AssetLoaderTests : EngineTest
{
    [Fact]
    public void TheFirstServiceThatKnowsTheSourceAnswers()
    {
        Assert.Null(AssetLoader.LoadAsset<Sprite>("Resources", "icons/claw"));
        Assert.Empty(AssetLoader.LoadAllAssets<Sprite>("Resources", "icons"));
        Assert.Equal("No AssetLoader supports the target source library", AssetLoader.LoadAssetAsync<Sprite>("bundle:", "x").Error!.Message);

        var place = new SceneObject("Loaders");
        var resources = place.AddComponent<ResourcesAssetLoaderService>();
        AssetLoader.RegisterLoaderService(new AssetBundleLoader("http://assets.invalid/heroes", resources, new AssetBundleManifest()));
        AssetLoader.RegisterLoaderService(resources);
        AssetLoader.RegisterLoaderService(resources);
        var claw = AssetLoader.LoadAsset<Sprite>("Resources", "icons/claw");
        Assert.Same(Sprite.Load("icons/claw"), claw);
        Assert.Null(AssetLoader.LoadAsset<Sprite>("Bundle:/", "icons/claw"));

        var missing = AssetLoader.LoadAssetAsync<Sprite>("", "icons/nothing");
        Step();
        Assert.Equal("Asset does not exist in Resources", missing.Error!.Message);
        AssetLoader.UnregisterLoaderService(resources);
        Assert.Null(AssetLoader.LoadAsset<Sprite>("Resources", "icons/claw"));
    }
}
