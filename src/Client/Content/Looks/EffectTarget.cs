namespace Thornmaw.Client;

/// <summary>Where effects are attached to a rig.</summary>
public enum EffectTarget
{
    None = 0,
    SpawnRoot = 1,
    DeathRoot = 2,
    MovementRoot = 3,
    LeftHand = 4,
    LeftFoot = 5,
    LeftAuto = 6,
    LeftAbilityA = 7,
    LeftAbilityB = 8,
    LeftAbilityC = 9,
    RightFoot = 10,
    RightHand = 11,
    RightAuto = 12,
    RightAbilityA = 13,
    RightAbilityB = 14,
    RightAbilityC = 15,
    Neck = 16,
    Mouth = 17,
}
