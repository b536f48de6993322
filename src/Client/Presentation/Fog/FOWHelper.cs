using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Switches the fog of a match on and off, as the player has chosen.</summary>
public sealed class FOWHelper : Behaviour
{
    internal const string Preference = "FOW";

    /// <summary>Raised after the fog was switched.</summary>
    public static BrakkaAction UpdateFOWAction { get; } = new();

    /// <summary>Whether the player wants to see the fog. Until somebody chooses, all but the lowest quality have it.</summary>
    public static bool IsWanted(bool byDefault = true) => Preferences.GetInt(Preference, byDefault && Quality.Level > 0 ? 1 : 0) != 0;

    /// <summary>Whoever switched the fog off also wants its traces gone.</summary>
    public void UpdateFOW()
    {
        if (!FogOfWar.Enabled)
            FogOfWar.ClearBuffer();
    }

    protected override void OnCreated() => UpdateFOWAction.AddListener(UpdateFOW);

    protected override void OnFirstFrame()
    {
        FogOfWar.Enabled = IsWanted();
        UpdateFOW();
    }

    protected override void OnDestroyed() => UpdateFOWAction.RemoveListener(UpdateFOW);
}
