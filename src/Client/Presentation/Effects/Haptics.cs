using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The vibrations that a gamepad can play.</summary>
public enum HapticType
{
    Selection = 0,
    Success = 1,
    Warning = 2,
    Failure = 3,
    LightImpact = 4,
    MediumImpact = 5,
    HeavyImpact = 6,
    NexusExplosion = 7,
}

/// <summary>Vibrates the gamepad that the player is using, unless the battery is to be saved.</summary>
public static class Haptics
{
    private static readonly Dictionary<HapticType, Shake[]> Patterns = new()
    {
        [HapticType.Selection] = [new(0, 0.3f, 0.03f)],
        [HapticType.Success] = [new(0, 0.5f, 0.06f), new(0, 0, 0.06f), new(0.4f, 0.6f, 0.1f)],
        [HapticType.Warning] = [new(0.6f, 0.2f, 0.1f), new(0, 0, 0.08f), new(0.4f, 0.1f, 0.1f)],
        [HapticType.Failure] = [new(0.7f, 0.3f, 0.08f), new(0, 0, 0.06f), new(0.7f, 0.3f, 0.08f), new(0, 0, 0.06f), new(1, 0.5f, 0.16f)],
        [HapticType.LightImpact] = [new(0.1f, 0.4f, 0.06f)],
        [HapticType.MediumImpact] = [new(0.5f, 0.5f, 0.1f)],
        [HapticType.HeavyImpact] = [new(1, 0.8f, 0.2f)],
        // A blow, then the rumble of what comes down.
        [HapticType.NexusExplosion] = [new(1, 1, 0.35f), new(0.7f, 0.3f, 0.3f), new(0.8f, 0.5f, 0.15f), new(0.5f, 0.2f, 0.4f), new(0.25f, 0.05f, 0.6f)],
    };

    public static void Play(HapticType kind)
    {
        if (!BatterySaverToggle.BatterySaveOn && Devices.LastController == ControllerType.Joystick && Patterns.TryGetValue(kind, out var pattern))
            Devices.Gamepads[0].Vibrate(pattern);
    }
}
