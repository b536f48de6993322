using Corvane.Bloomet;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>A worked example: a boot plugin that reports its three phases.</summary>
public sealed class MyBloometDebugPlugin : BloometPlugin
{
    public override void Preload() => Log.Information("Plugin Preloaded");

    public override Promise Load()
    {
        Log.Information("Plugin Loading");
        return base.Load();
    }

    public override void Loaded() => Log.Information("Plugin Loaded");
}
