using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The bar that floats above a character.</summary>
public sealed class EntityUIBar : Behaviour
{
    /// <summary>The hero hides in brush.</summary>
    public bool PlayerHidden { get; set; }

    /// <summary>The hero feels an enemy close by.</summary>
    public bool OnDinoSensed { get; set; }

    public void VisionChange(bool visible) { }
    public void OnLevelUp(int level) { }
}
