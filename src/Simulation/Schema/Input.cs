using System.Runtime.InteropServices;
using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>All that a player can do in one tick.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public partial struct Input
{
    public Button Ability0;
    public Button Ability1;
    public Button Ability2;
    public FPVector2 Movement;
    public FPVector2 AbilityAim;
    public KillstreakInput killstreakInput;
    public UpgradeInput UpgradeInput;
    public UpdateTargetPrefsInput TargetPrefsInput;

    /// <summary>The player touched anything at all.</summary>
    public Button TapPing;

    public CampaignInput CampaignInput;
}

/// <summary>Calls the killstreak on a target or on points of the map.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct KillstreakInput
{
    public Button KillstreakButton;
    public EntityRef target;
    public KillstreakLocations targetLocations;
}

/// <summary>Spends an upgrade point on an ability.</summary>
public struct UpgradeInput
{
    public Button Upgrade;
    public int AbilityNum;
}

/// <summary>Changes whom the hero and its pets attack first.</summary>
public struct UpdateTargetPrefsInput
{
    public Button ChangedTargetingMode;
    public InputTargetType TargetType;
    public CharacterType PetTargetType;
    public TargetingPriority TargetPriority;
}

/// <summary>Goes on in the tutorial.</summary>
public struct CampaignInput
{
    public Button Continue;
}
