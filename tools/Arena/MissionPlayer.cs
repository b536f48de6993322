using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>What a player does in a tutorial before doing what the text says.</summary>
internal enum MissionManner
{
    /// <summary>Nothing else.</summary>
    Obedient,

    /// <summary>Nothing at all, also afterwards.</summary>
    Idle,

    /// <summary>Attacks whatever there is to attack.</summary>
    Eager,

    /// <summary>Goes home first.</summary>
    Astray,

    /// <summary>Goes for the enemy's nexus, and attacks what stands in the way.</summary>
    Raiding,
}

/// <summary>
/// Plays a tutorial as its texts ask: goes to the light, fights what is marked, uses what it has learned, and asks for the
/// next text after some time to read.
/// </summary>
internal sealed unsafe class MissionPlayer(MissionManner manner)
{
    private const int ReadingTicks = 3 * MatchRun.TicksPerSecond;

    /// <summary>For how long after each text a disobedient player does something else.</summary>
    private const int WilfulTicks = 20 * MatchRun.TicksPerSecond;

    /// <summary>Within this distance, the attack button finds the marked target.</summary>
    private const int AttackDistance = 12;

    private readonly WayFinder _ways = new();
    private FPVector2? _place;
    private EntityRefContainer _target = EntityRefContainer.Null;
    private int _continueAt = int.MaxValue;
    private int _animationEndsAt = int.MaxValue;
    private int _obeysAt;
    private bool _killstreakIsCharged;
    private bool _hasControls;
    private bool _hasAbilities;

    /// <summary>Hears what the script says. Call it after every tick.</summary>
    public void Listen(Frame frame)
    {
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
        {
            switch (raised)
            {
                case EventOnNextUIDescription:
                    _obeysAt = frame.Number + WilfulTicks;
                    break;
                case EventOnWaitForContinue or EventOnWaitForAnyInput or EventOnGrantReward:
                    _continueAt = frame.Number + ReadingTicks;
                    break;
                case EventOnStartAnimation:
                    _animationEndsAt = frame.Number + ReadingTicks;
                    break;
                // A step may release the button and wait for the next press; its events come from last to first.
                case EventOnClearWaitForContinue when frame.Number >= _continueAt:
                    _continueAt = int.MaxValue;
                    break;
                case EventOnEnablePlayerInput:
                    _hasControls = true;
                    break;
                case EventOnDisablePlayerInput:
                    _hasControls = false;
                    break;
                case EventOnSwapUI { group: UIGroup.Abilities or UIGroup.All } swap:
                    _hasAbilities = swap.on;
                    break;
                case EventOnSetMovementTarget place:
                    _place = place.position;
                    break;
                case EventOnRemoveMovementTarget:
                    _place = null;
                    break;
                case EventOnSetCharacterTarget marked:
                    _target = (EntityRef)marked.target;
                    break;
                case EventOnRemoveCharacterTarget unmarked when _target.Ref == (EntityRef)unmarked.target:
                    _target = EntityRefContainer.Null;
                    break;
                case EventKillstreakChargeEvent charge:
                    _killstreakIsCharged = charge.chargeData.isCharged;
                    break;
            }
        }
    }

    public Input Act(Frame frame)
    {
        if (manner == MissionManner.Idle)
            return default;
        var input = new Input { CampaignInput = new() { Continue = frame.Number >= _continueAt } };
        var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[0]);
        if (hero == null)
            return input;
        // In the real game, the interface reports that an animation has ended.
        frame.RuntimeConfig.isAnimationComplete = frame.Number >= _animationEndsAt;
        if (hero->CharacterStatus.Stats.XP >= 1)
            input.UpgradeInput = new() { Upgrade = true, AbilityNum = frame.Number % CharacterAbilityStatus.AbilityLevelsSize };
        // The controls are locked while a text waits to be read.
        if (!_hasControls || _continueAt != int.MaxValue)
            return input;

        var target = frame.GetCharacter(_target);
        if (frame.Number < _obeysAt && TryFollowOwnIdea(frame, hero, ref input))
            return input;
        if (target != null && !target->CharacterStatus.IsDead)
            Fight(frame, hero, target, ref input);
        else if (_place is { } place)
            input.Movement = _ways.Direction(frame, hero->Transform2D.Position, place);
        return input;
    }

    private bool TryFollowOwnIdea(Frame frame, Character* hero, ref Input input)
    {
        var prey = manner is MissionManner.Eager or MissionManner.Raiding && _hasAbilities ? frame.GetCharacter(TargetingHelper.GetTarget(frame, hero)) : null;
        if (prey != null)
        {
            Fight(frame, hero, prey, ref input);
            return true;
        }
        FPVector2? goal = manner switch
        {
            MissionManner.Astray => hero->AICharacterStatus.SpawnLocation,
            MissionManner.Raiding => frame.Layout.RedNexusLocation.Position,
            _ => null,
        };
        if (goal is { } place)
            input.Movement = _ways.Direction(frame, hero->Transform2D.Position, place);
        return goal != null;
    }

    private void Fight(Frame frame, Character* hero, Character* target, ref Input input)
    {
        var way = target->Transform2D.Position - hero->Transform2D.Position;
        if (_killstreakIsCharged && _target.Ref == target->EntityRef)
        {
            input.killstreakInput.KillstreakButton = true;
            input.killstreakInput.targetLocations.locations[0] = target->Transform2D.Position.To3D(0);
            return;
        }
        if (way.Magnitude > AttackDistance && !hero->IsAutoAttacking)
        {
            input.Movement = _ways.Direction(frame, hero->Transform2D.Position, target->Transform2D.Position);
            return;
        }

        // A press every second is what a calm player does; the specials come first.
        if (!_hasAbilities || frame.Number % MatchRun.TicksPerSecond != 0)
            return;
        var abilities = hero->AbilityStatus;
        input.AbilityAim = way / 10;
        if (!abilities.SpecialAbilityLocked[0] && abilities.SpecialAbilityCooldownTimers[0] <= 0 && way.Magnitude < 10)
            input.Ability1 = true;
        else if (!hero->IsAutoAttacking || hero->Target.IsNull)
            input.Ability0 = true;
    }
}
