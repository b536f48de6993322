using Thornmaw.Engine;

namespace Corvane.Feature.AssetLoader;

/// <summary>The asset loader's place in a context. It binds nothing: whoever brings a service registers it with <see cref="AssetLoader"/>.</summary>
public sealed class AssetLoaderContextPlugin : Behaviour;
