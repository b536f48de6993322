using System.Numerics;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// Keeps what the player has pressed until the hero has done it. In the match a press counts for a single tick, and can be lost:
/// the hero is busy, the ability still cools down, or no enemy is in sight yet. So the press is sent again and again, until the
/// hero has acted on it or the player can't mean it any more.
/// </summary>
internal sealed unsafe class HeldPresses
{
    /// <summary>In seconds. By the end of a longer cooldown, the player has forgotten the press.</summary>
    private const float LongestCooldown = 1.2f;

    /// <summary>
    /// Ticks for which a press waits though the hero could act on it: an enemy may just be coming into sight. This also ends a
    /// press that the match refuses for reasons of its own, so the match's rules needn't be repeated here.
    /// </summary>
    private const int MostTries = 15;

    /// <summary>Ticks of walking after which a press sends the hero to enemies nearby, but no longer to distant ones.</summary>
    private const int ShortWalk = 24;

    /// <summary>Ticks of walking after which a press for an enemy is forgotten.</summary>
    private const int LongWalk = 72;

    /// <summary>Attack presses that follow each other within this many ticks are button mashing.</summary>
    private const int MashingTicks = 36;

    /// <summary>Ticks after an enemy's fall in which a player who mashes the button still means that enemy.</summary>
    private const int MashingAfterFight = 48;

    /// <summary>Ticks after an enemy's fall in which any press for an enemy still means that one: nobody reacts faster.</summary>
    private const int ReactionTicks = 15;

    /// <summary>Ticks from sending a press until the newest frame shows its effect.</summary>
    private const int ArrivalTicks = 3;

    /// <summary>The same in seconds.</summary>
    private const float Arrival = ArrivalTicks / 60f;

    /// <summary>In seconds. A larger rise means that the ability was used, a smaller one corrects a prediction.</summary>
    private const float CooldownRise = 0.25f;

    /// <summary>Oldest first.</summary>
    private readonly List<Press> _presses = [];

    /// <summary>No press went into the last tick.</summary>
    private bool _isUp = true;

    private int _ticksAtRest;
    private int _ticksSinceAttackPress = MashingTicks;
    private int _ticksSinceFight = MashingAfterFight;

    public void Hold(Press press)
    {
        var isMashing = press.Ability == 0 && _ticksSinceAttackPress < MashingTicks;
        press.IsOfLastFight = _ticksSinceFight < (isMashing ? MashingAfterFight : ReactionTicks);
        if (press.Ability == 0)
            _ticksSinceAttackPress = 0;
        _presses.Add(press);
    }

    public void Drop(int ability) => _presses.RemoveAll(press => press.Ability == ability);

    /// <summary>
    /// Forgets the presses that are done or no longer meant, and chooses the one that goes into the next tick: the oldest that is
    /// ready, or else the oldest. Every other tick gets none, as the match counts a button that stays down only once.
    /// </summary>
    public Press? Next(Character* hero, bool isWalking)
    {
        _ticksAtRest = isWalking ? 0 : _ticksAtRest + 1;
        _ticksSinceAttackPress++;
        _ticksSinceFight = isWalking ? MashingAfterFight : IsFighting(hero) ? 0 : _ticksSinceFight + 1;
        Press? next = null;
        for (var i = 0; i < _presses.Count; i++)
        {
            var press = _presses[i];
            Track(press, hero, isWalking);
            var isPursuing = IsPursuing(press, hero);
            press.HadTarget |= isPursuing;
            var lacksNearTarget = LacksNearTarget(press, hero);
            var isOver = IsDone(press, isPursuing) || IsGivenUp(press, isWalking) || IsOutdated(press, hero);
            if (isOver || !isWalking && (lacksNearTarget || IsRedundant(press, hero)))
            {
                _presses.RemoveAt(i--);
                continue;
            }
            // Kept without being sent: another press may call the hero off its target, or the player may stop walking to fight.
            if (isPursuing || isWalking && (lacksNearTarget || press.AbilityWasUsed))
                continue;
            if (next == null || !IsReady(next, hero, isWalking) && IsReady(press, hero, isWalking))
                next = press;
        }
        if (next != null && CouldAct(next, hero, isWalking))
            next.Tries++;
        _isUp = !_isUp || next == null;
        return _isUp ? null : next;
    }

    /// <summary>Notes whether the hero has used the ability since the last tick, and how long the player has walked on.</summary>
    private static void Track(Press press, Character* hero, bool isWalking)
    {
        var cooldown = hero == null ? 0 : HeroAbilities.Cooldown(hero, press.Ability);
        if (press.Age++ > 0 && cooldown > press.Cooldown + CooldownRise)
            (press.AbilityWasUsed, press.TicksWalked, press.DistanceWhenUsed) = (true, 0, DistanceToNearTarget(hero));
        press.Cooldown = cooldown;
        if (!isWalking)
            return;
        // Steering during a leap counts as a short walk: a press made in the air mustn't send the hero back after it has landed.
        var isInFlight = hero != null && hero->CharacterStatus.BeingMovedByAbility;
        press.TicksWalked = int.Max(press.TicksWalked, isInFlight ? ShortWalk : 0) + 1;
    }

    /// <summary>
    /// A special ability is done when it was used, the basic attack as soon as the hero is after a target: it then goes on by
    /// itself.
    /// </summary>
    private static bool IsDone(Press press, bool isPursuing) => press.Ability == 0 ? isPursuing : press.AbilityWasUsed;

    /// <summary>
    /// The hero already attacks the enemy that the press is for. If the press were sent, it might arrive just as that enemy
    /// falls, and send the hero to the next one.
    /// </summary>
    private static bool IsRedundant(Press press, Character* hero) =>
        press.Ability == 0 && IsFighting(hero) && AbilitySystem.IsAsSent(LockstepGame.Frame!, hero);

    /// <summary>The cooldown is too long, the hero has had its chances, or the player walks away instead of attacking.</summary>
    private static bool IsGivenUp(Press press, bool isWalking) =>
        press.Age > 1 && press.Cooldown > LongestCooldown
        || press.Tries > MostTries
        || press.Ability == 0 && isWalking && !press.WasWalking;

    /// <summary>
    /// The player has walked on for too long to mean any enemy. Once the hero has struck, a short walk is enough, unless it leads
    /// closer to an enemy.
    /// </summary>
    private static bool IsOutdated(Press press, Character* hero) =>
        press.TicksWalked > ShortWalk && NeedsTarget(press, hero)
        && (press.TicksWalked > LongWalk || press.AbilityWasUsed && DistanceToNearTarget(hero) >= press.DistanceWhenUsed);

    /// <summary>The press may no longer send the hero to a distant enemy, and there is none nearby.</summary>
    private static bool LacksNearTarget(Press press, Character* hero) =>
        NeedsTarget(press, hero)
        && (press.AbilityWasUsed || press.HadTarget || press.TicksWalked > ShortWalk || press.IsOfLastFight && !IsFighting(hero))
        && AbilitySystem.FindNear(LockstepGame.Frame!, hero).IsNull;

    private static float DistanceToNearTarget(Character* hero)
    {
        var near = LockstepGame.Frame!.GetCharacter(AbilitySystem.FindNear(LockstepGame.Frame, hero));
        return near == null ? float.MaxValue : FPVector2.Distance(near->Transform2D.Position, hero->Transform2D.Position).AsFloat;
    }

    private static bool IsFighting(Character* hero)
    {
        if (hero == null || !hero->IsAutoAttacking)
            return false;
        var target = LockstepGame.Frame!.GetCharacter(hero->Target);
        return target != null && !target->CharacterStatus.IsDead;
    }

    /// <summary>
    /// The hero could act on the press now, which counts as one of its tries. It can turn to a target for the basic attack at any
    /// time, but special abilities wait until it is free. While the player walks, a press for an enemy uses up no tries.
    /// </summary>
    private static bool CouldAct(Press press, Character* hero, bool isWalking) =>
        hero != null
        && !(isWalking && NeedsTarget(press, hero))
        && (press.Ability == 0
            || press.Cooldown <= Arrival && !hero->AbilityStatus.AbilityUseLocked && !hero->CharacterStatus.BeingMovedByAbility);

    /// <summary>
    /// The ability will have cooled down when the press arrives, and has a target if it needs one. A press that isn't ready lets
    /// later ones go first.
    /// </summary>
    private static bool IsReady(Press press, Character* hero, bool isWalking)
    {
        // The match's own check wouldn't do: it refuses every ability while the hero is busy. The oldest press would then keep
        // its turn, and one that lacks a target would be forgotten before the hero is free.
        if (press.Cooldown > Arrival)
            return false;
        if (!NeedsTarget(press, hero))
            return true;
        var frame = LockstepGame.Frame!;
        var target = frame.GetCharacter(TargetingHelper.GetTarget(frame, hero, hero->CharacterTargeting.TargetType));
        return target != null && (!isWalking
            || TargetingHelper.InAttackRange(frame, hero, target, HeroAbilities.StatsOf(hero, press.Ability).Range));
    }

    private static bool NeedsTarget(Press press, Character* hero) =>
        HeroAbilities.Of(hero, press.Ability) is { Skillshot: false };

    /// <summary>
    /// The hero is after a target with the ability. This counts only some ticks after the press and after the player's last step,
    /// as a hero that is steered drops its target in the next tick.
    /// </summary>
    private bool IsPursuing(Press press, Character* hero) =>
        press.Age > ArrivalTicks && _ticksAtRest >= ArrivalTicks && hero != null
        && hero->QueuedAbility.Ref != null && hero->QueuedAbility.AbilityNum == press.Ability && !hero->Target.IsNull;

    internal sealed class Press(int ability, Vector2 aim)
    {
        public int Ability => ability;
        public Vector2 Aim => aim;

        /// <summary>The player has left the aim to the game, which aims anew each time the press is sent.</summary>
        public bool FindsAim { get; init; }

        /// <summary>The player was already walking. Whoever starts only after the press no longer wants the attack.</summary>
        public bool WasWalking { get; init; }

        /// <summary>It was meant for the enemy of the latest fight. Once that one has fallen, it doesn't send the hero to another one far away.</summary>
        public bool IsOfLastFight { get; set; }

        /// <summary>The hero has been after a target with it. If that is gone, only an enemy nearby takes its place.</summary>
        public bool HadTarget { get; set; }

        /// <summary>A basic attack on the walk is a single hit, and its press is kept: the player may stop to go on.</summary>
        public bool AbilityWasUsed { get; set; }

        /// <summary>How far the nearby enemy was then. A player who has come closer since wants to fight on.</summary>
        public float DistanceWhenUsed { get; set; }

        /// <summary>Ticks for which it has been held.</summary>
        public int Age { get; set; }

        /// <summary>For how many ticks the player has walked since the press, or since the hero used the ability.</summary>
        public int TicksWalked { get; set; }

        /// <summary>Ticks in which it was this press's turn and the hero could have acted on it.</summary>
        public int Tries { get; set; }

        /// <summary>The ability's cooldown in seconds, as it was in the last tick.</summary>
        public float Cooldown { get; set; }
    }
}
