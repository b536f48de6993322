using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Switches the fog of a match on and off, as the player has chosen.</summary>
public sealed class FOWHelper : Behaviour
{
    internal const string Preference = "FOW";

    /// <summary>Raised after the fog was switched.</summary>
    public static BrakkaAction UpdateFOWAction { get; } = new();

    /// <summary>Clears what is left of the fog when it is off.</summary>
    public void UpdateFOW()
    {
        if (!FogOfWar.Enabled)
            FogOfWar.ClearBuffer();
    }

    protected override void OnCreated() => UpdateFOWAction.AddListener(UpdateFOW);

    protected override void OnFirstFrame()
    {
        if (!Preferences.Has(Preference))
            Preferences.SetInt(Preference, 0);
        FogOfWar.Enabled = Preferences.GetInt(Preference) == 1;
        UpdateFOW();
    }

    protected override void OnDestroyed() => UpdateFOWAction.RemoveListener(UpdateFOW);
}
