using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>What can be felt in the hand.</summary>
public enum HapticType
{
    Selection = 0,
    Success = 1,
    Warning = 2,
    Failure = 3,
    LightImpact = 4,
    MediumImpact = 5,
    HeavyImpact = 6,
}

/// <summary>Lets the player's gamepad shake, unless energy is to be saved.</summary>
public static class Haptics
{
    public static void Play(HapticType kind)
    {
        if (BatterySaverToggle.BatterySaveOn)
            return;
        var (strength, seconds) = kind switch
        {
            HapticType.Selection => (0.15f, 0.03f),
            HapticType.LightImpact => (0.25f, 0.06f),
            HapticType.MediumImpact or HapticType.Success => (0.5f, 0.1f),
            HapticType.HeavyImpact or HapticType.Failure => (0.9f, 0.2f),
            HapticType.Warning => (0.6f, 0.15f),
            _ => default,
        };
        if (strength > 0)
            Devices.Gamepads[0].Vibrate(strength, seconds);
    }
}
