namespace Thornmaw.Engine;

/// <summary>Named data that lives outside scenes and is shared by reference.</summary>
public abstract class DataAsset : EngineObject
{
    /// <summary>Runs once after the asset's fields have been filled.</summary>
    protected internal virtual void OnLoaded() { }
}
