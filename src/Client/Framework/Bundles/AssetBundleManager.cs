using Thornmaw.Engine;

namespace Corvane.AssetBundles;

/// <summary>Keeps the bundle service for the whole run. A singleton: any second instance destroys itself.</summary>
public sealed class AssetBundleManager : Behaviour
{
    private static AssetBundleManager? m_instance;
    private AssetBundleService _service = null!;

    static AssetBundleManager() => GameLoop.WasReset += static () => m_instance = null;

    /// <summary>Host and folder of the server, without "http://". By default <see cref="BuiltInAssetHost"/> answers.</summary>
    public static string RemoteServerURL { get; set; } = BuiltInAssetHost.Address;

    public static AssetBundleManager Instance =>
        m_instance ?? new SceneObject("AssetBundleManager").AddComponent<AssetBundleManager>();

    public AssetBundleService Service => _service;

    protected override void OnCreated()
    {
        if (m_instance is not null)
        {
            Destroy();
            return;
        }
        m_instance = this;
        _service = new AssetBundleService(this, RemoteServerURL);
        SceneObject.KeepAcrossScenes();
    }
}
