using Corvane.Bloomet;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Holds back whatever loads after it for three seconds, to see how a screen behaves while it waits.</summary>
public sealed class WaitForMeToLoad : LoadableHierarchyItem
{
    public override Promise Load()
    {
        Log.Information($"Loading {Name}");
        var loaded = new Promise(Name);
        Delay(3, loaded.Resolve);
        return loaded;
    }

    public override void Loaded()
    {
        Log.Information($"Loaded {Name}");
        base.Loaded();
    }
}
