using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>
/// Plays a tutorial as its texts ask: goes to the light, fights what is marked, uses what it has learned, and asks for the
/// next text after some time to read.
/// </summary>
internal sealed unsafe class MissionPlayer
{
    private const int ReadingTicks = 3 * MatchRun.TicksPerSecond;

    private readonly WayFinder _ways = new();
    private FPVector2? _place;
    private EntityRefContainer _target = EntityRefContainer.Null;
    private int _continueAt = int.MaxValue;
    private int _animationEndsAt = int.MaxValue;
    private bool _killstreakIsCharged;

    /// <summary>Hears what the script says. Call it after every tick.</summary>
    public void Listen(Frame frame)
    {
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
        {
            switch (raised)
            {
                case EventOnWaitForContinue or EventOnWaitForAnyInput or EventOnGrantReward:
                    _continueAt = frame.Number + ReadingTicks;
                    break;
                case EventOnStartAnimation:
                    _animationEndsAt = frame.Number + ReadingTicks;
                    break;
                case EventOnClearWaitForContinue:
                    _continueAt = int.MaxValue;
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
        var input = new Input { CampaignInput = new() { Continue = frame.Number >= _continueAt } };
        var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[0]);
        if (hero == null)
            return input;
        // In the game the interface says so.
        frame.RuntimeConfig.isAnimationComplete = frame.Number >= _animationEndsAt;
        if (hero->CharacterStatus.Stats.XP >= 1)
            input.UpgradeInput = new() { Upgrade = true, AbilityNum = frame.Number % CharacterAbilityStatus.AbilityLevelsSize };
        var target = frame.GetCharacter(_target);
        if (target != null && !target->CharacterStatus.IsDead)
            Fight(frame, hero, target, ref input);
        else if (_place is { } place)
            input.Movement = _ways.Direction(frame, hero->Transform2D.Position, place);
        return input;
    }

    private void Fight(Frame frame, Character* hero, Character* target, ref Input input)
    {
        var way = target->Transform2D.Position - hero->Transform2D.Position;
        if (_killstreakIsCharged)
        {
            input.killstreakInput.KillstreakButton = true;
            input.killstreakInput.targetLocations.locations[0] = target->Transform2D.Position.To3D(0);
            return;
        }

        // A press every second is what a calm player does; the specials come first.
        if (frame.Number % MatchRun.TicksPerSecond != 0)
            return;
        var abilities = hero->AbilityStatus;
        input.AbilityAim = way / 10;
        if (!abilities.SpecialAbilityLocked[0] && abilities.SpecialAbilityCooldownTimers[0] <= 0 && way.Magnitude < 10)
            input.Ability1 = true;
        else if (!hero->IsAutoAttacking || hero->Target.IsNull)
            input.Ability0 = true;
    }
}
