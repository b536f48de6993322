using Thornmaw;
using Thornmaw.Engine;

namespace Corvane.Bloomet;

/// <summary>Base class of boot plugins. Its steps do nothing, so that a plugin overrides only those it needs.</summary>
public abstract class BloometPlugin : Behaviour, IBloometPlugin
{
    [Stored] private bool _pluginEnabled = true;

    public bool PluginEnabled
    {
        get => _pluginEnabled;
        set => _pluginEnabled = value;
    }

    public virtual void Preload() { }

    public virtual Promise Load() => PromiseHelper.Resolved;

    public virtual void Loaded() { }
}
