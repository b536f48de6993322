using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Thornmaw.Simulation;

/// <summary>The checksum of a frame after one system has run.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct PartialChecksum
{
    public LockstepSystemsChecksum step;
    public ulong checksum;
}

/// <summary>The checksums of a tick's steps.</summary>
[InlineArray(128)]
public struct StepChecksums
{
    private PartialChecksum _first;
}

/// <summary>A step of a tick: the system's place in <see cref="SystemSetup"/>, counted from 1.</summary>
public enum LockstepSystemsChecksum
{
    None = 0,
    ChecksumCheckSystem = 1,
    PhysicsSystemPre = 2,
    GameControllerSystem = 3,
    CharacterSystem = 4,
    ObjectivesSystem = 5,
    CampSystem = 6,
    UtilityAISystem = 7,
    MovementSystem = 8,
    VisionSystem = 9,
    AbilitySystem = 10,
    KillstreakSystem = 11,
    UpgradeSystem = 12,
    StatTrackingSystem = 13,
    FatalitySystem = 14,
    CampaignSystem = 15,
    ChecksumSystem = 16,
}
