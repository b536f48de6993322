using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Raises the events of a tick. They wait in the frame until the host delivers them, the newest first.</summary>
public sealed partial class FrameEvents
{
    /// <summary>The number of event ids. Some of them belong to no event.</summary>
    public const int IdCount = 57;

    private readonly Frame _frame;
    private readonly Stack<SimulationEvent>[] _released = new Stack<SimulationEvent>[IdCount];

    internal FrameEvents(Frame frame)
    {
        _frame = frame;
        for (var id = 0; id < IdCount; id++)
            _released[id] = new();
    }

    /// <summary>A character used an ability.</summary>
    [Event(1)]
    public partial void OnAbilityUsed(EntityRefCharacter Character, AssetRefAbilityData Ability, EntityRef Target);

    /// <summary>A charge or jump ended.</summary>
    [Event(2)]
    public partial void OnMoveAbilityConsumed(EntityRefCharacter Character, EntityRefAbility Ability);

    /// <summary>An ability took effect after its wind-up.</summary>
    [Event(3, Base = typeof(EventAbilityEvent))]
    public partial void OnAbilityTriggered(EntityRefAbility Ability);

    /// <summary>A live ability ended.</summary>
    [Event(4, Base = typeof(EventAbilityEvent))]
    public partial void OnAbilityDestroyed(EntityRefAbility Ability);

    /// <summary>An ability struck something; <see cref="EntityRef.None"/> stands for a wall, a roof or the ground.</summary>
    [Event(5, Base = typeof(EventAbilityEvent))]
    public partial void OnAbilityHit(EntityRefAbility Ability, EntityRef entityHit);

    /// <summary>A camp has respawned.</summary>
    [Event(7, Base = typeof(EventCampEvent))]
    public partial void OnCampRespawn(EntityRefCamp Camp);

    /// <summary>A camp was captured.</summary>
    [Event(8, Base = typeof(EventCampEvent))]
    public partial void OnCampCaptured(EntityRefCamp Camp, EntityRefCharacter killer);

    /// <summary>A captured camp gave its reward.</summary>
    [Event(9, Base = typeof(EventCampEvent))]
    public partial void OnCampBoostGranted(EntityRefCamp Camp, EntityRefCharacter target, CampBoostData boostData);

    /// <summary>A number for whoever debugs a mission's script. No shipped system raises it.</summary>
    [Event(11, Base = typeof(EventCampaignEvent))]
    public partial void OnDebugValue(int code);

    /// <summary>The tutorial shows the health bars.</summary>
    [Event(13, Base = typeof(EventCampaignEvent))]
    public partial void OnShowBarsUI();

    /// <summary>The tutorial hides the health bars.</summary>
    [Event(14, Base = typeof(EventCampaignEvent))]
    public partial void OnHideBarsUI();

    /// <summary>The tutorial no longer waits for the player to go on.</summary>
    [Event(15, Base = typeof(EventCampaignEvent))]
    public partial void OnClearWaitForContinue();

    /// <summary>The tutorial waits for the player to go on.</summary>
    [Event(16, Base = typeof(EventCampaignEvent))]
    public partial void OnWaitForContinue();

    /// <summary>The tutorial's script is over.</summary>
    [Event(17, Base = typeof(EventCampaignEvent))]
    public partial void CampaignFinished();

    /// <summary>The tutorial waits for any input.</summary>
    [Event(18, Base = typeof(EventCampaignEvent))]
    public partial void OnWaitForAnyInput();

    /// <summary>The tutorial plays an animation.</summary>
    [Event(19, Base = typeof(EventCampaignEvent))]
    public partial void OnStartAnimation(int index);

    /// <summary>The tutorial shows its next text.</summary>
    [Event(20, Base = typeof(EventCampaignEvent))]
    public partial void OnNextUIDescription(int index);

    /// <summary>The tutorial grants a reward.</summary>
    [Event(21, Base = typeof(EventCampaignEvent))]
    public partial void OnGrantReward(int index);

    /// <summary>The tutorial shows or hides a group of the interface.</summary>
    [Event(22, Base = typeof(EventCampaignEvent))]
    public partial void OnSwapUI(UIGroup group, bool on);

    /// <summary>The tutorial sends the hero to a place.</summary>
    [Event(23, Base = typeof(EventCampaignEvent))]
    public partial void OnSetMovementTarget(FPVector2 position);

    /// <summary>The hero no longer has to go to the marked place.</summary>
    [Event(24, Base = typeof(EventCampaignEvent))]
    public partial void OnRemoveMovementTarget();

    /// <summary>The tutorial marks a character to defeat.</summary>
    [Event(25, Base = typeof(EventCampaignEvent))]
    public partial void OnSetCharacterTarget(EntityRefCharacter target);

    /// <summary>The character to defeat is no longer marked.</summary>
    [Event(26, Base = typeof(EventCampaignEvent))]
    public partial void OnRemoveCharacterTarget(EntityRefCharacter target);

    /// <summary>The tutorial accepts the player's input again.</summary>
    [Event(27, Base = typeof(EventCampaignEvent))]
    public partial void OnEnablePlayerInput();

    /// <summary>The tutorial blocks the player's input.</summary>
    [Event(28, Base = typeof(EventCampaignEvent))]
    public partial void OnDisablePlayerInput();

    /// <summary>An ability struck a character and took effect on it.</summary>
    [Event(30, Base = typeof(EventCharacterEvent))]
    public partial void OnCharacterHit(EntityRefCharacter Character, EntityRefCharacter Sender, AssetRefAbilityData Ability);

    /// <summary>A character lost health, or gained it when the damage is negative.</summary>
    [Event(31, Base = typeof(EventCharacterEvent))]
    public partial void OnCharacterDamaged(EntityRefCharacter Character, EntityRefCharacter Sender, AssetRefAbilityData Ability, FP Damage);

    /// <summary>A character died.</summary>
    [Event(32, Base = typeof(EventCharacterEvent))]
    public partial void OnCharacterDeath(EntityRefCharacter Character, EntityRefCharacter Sender, AssetRefAbilityData Ability);

    /// <summary>A character came back to life.</summary>
    [Event(33, Base = typeof(EventCharacterEvent))]
    public partial void OnCharacterRespawn(EntityRefCharacter Character);

    /// <summary>A hero has a point to spend.</summary>
    [Event(34, Base = typeof(EventCharacterEvent))]
    public partial void OnCharacterCanUpgrade(EntityRefCharacter Character);

    /// <summary>A hero's ability was upgraded, or its player's request for that was refused.</summary>
    [Event(35, Base = typeof(EventCharacterEvent))]
    public partial void OnCharacterAppliedUpgrade(EntityRefCharacter Character, int AbilityNum);

    /// <summary>A hero helped with a kill.</summary>
    [Event(36, Base = typeof(EventCharacterEvent))]
    public partial void OnCharacterAssist(EntityRefCharacter Character, EntityRefCharacter killed);

    /// <summary>A kill turned into a fatality.</summary>
    [Event(38)]
    public partial void OnFatalityUsed(EntityRefCharacter Sender, EntityRefCharacter Target, AssetRefFatalityData Fatality);

    /// <summary>The match is over.</summary>
    [Event(39, Synced = true)]
    public partial void OnGameEnded(Team WinningTeam);

    /// <summary>The match's introduction begins.</summary>
    [Event(40, Synced = true)]
    public partial void OnGameIntro();

    /// <summary>Play begins.</summary>
    [Event(41, Synced = true)]
    public partial void OnGameStart();

    /// <summary>A shield generator was damaged.</summary>
    [Event(43, Base = typeof(EventOnObjectiveEvent), Synced = true)]
    public partial void OnShieldGenAttacked(FPVector2 position, Team Team);

    /// <summary>A shield generator fell.</summary>
    [Event(44, Base = typeof(EventOnObjectiveEvent), Synced = true)]
    public partial void OnShieldGenDestroyed(FPVector2 position, Team Team);

    /// <summary>A gate was damaged.</summary>
    [Event(45, Base = typeof(EventOnObjectiveEvent), Synced = true)]
    public partial void OnGateAttacked(FPVector2 position, Team Team);

    /// <summary>A gate fell.</summary>
    [Event(46, Base = typeof(EventOnObjectiveEvent), Synced = true)]
    public partial void OnGateDestroyed(FPVector2 position, Team Team);

    /// <summary>A nexus was damaged.</summary>
    [Event(47, Base = typeof(EventOnObjectiveEvent), Synced = true)]
    public partial void OnNexusAttacked(FPVector2 position, Team Team);

    /// <summary>A nexus fell.</summary>
    [Event(48, Base = typeof(EventOnObjectiveEvent), Synced = true)]
    public partial void OnNexusDestroyed(FPVector2 position, Team Team);

    /// <summary>A player has been away too long.</summary>
    [Event(49, Synced = true)]
    public partial void OnPlayerAFKKicked(int PlayerNum);

    /// <summary>A player seems to be away; the AI plays on.</summary>
    [Event(50)]
    public partial void OnPlayerAFKWarned(int PlayerNum);

    /// <summary>A player is back.</summary>
    [Event(51)]
    public partial void OnPlayerAFKReturn(int PlayerNum);

    /// <summary>A killstreak's meter changed.</summary>
    [Event(53, Base = typeof(EventKillstreakEvent))]
    public partial void KillstreakChargeEvent(EntityRef owner, EntityRefKillstreak killstreak, KillstreakChargeEventData chargeData);

    /// <summary>A killstreak was called.</summary>
    [Event(54, Base = typeof(EventKillstreakEvent))]
    public partial void KillstreakSpawnedEvent(EntityRef owner, EntityRefKillstreak killstreak, KillstreakSpawnedEventData spawnData);

    /// <summary>A running killstreak ended.</summary>
    [Event(55, Base = typeof(EventKillstreakEvent), Synced = true)]
    public partial void KillstreakDestroyedEvent(EntityRef owner, EntityRefKillstreak killstreak, KillstreakDestroyedEventData destroyData);

    /// <summary>The first points of a path, for whoever debugs navigation. No shipped system raises it.</summary>
    [Event(56)]
    public partial void OnNavMeshGetPath(FPVector2 point0, FPVector2 point1, FPVector2 point2,
        FPVector2 point3, FPVector2 point4, FPVector2 point5, int length);

    internal void Return(SimulationEvent raised) => _released[raised.Id].Push(raised);

    private SimulationEvent? Reuse(int id) => _released[id].TryPop(out var raised) ? raised : null;
}
