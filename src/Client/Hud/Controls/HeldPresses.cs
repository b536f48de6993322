using System.Numerics;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// What the player has pressed and the hero has not done yet. The match drops a press that comes during a blow or at the end
/// of a cooldown. Held here, it comes again and again until the hero acts on it.
/// </summary>
internal sealed unsafe class HeldPresses
{
    /// <summary>Seconds of cooldown that a press outlasts. Nobody remembers one that is older.</summary>
    private const float LongestWait = 1.2f;

    /// <summary>Ticks for which a hero that is free is asked. Somebody to strike may just be coming into sight.</summary>
    private const int MostTries = 15;

    /// <summary>Ticks that a player walks on after a press, and it still sends the hero to somebody far away. Later it counts for who is near.</summary>
    private const int FewSteps = 24;

    /// <summary>Ticks that a player walks on after a press, and the hero still strikes whom it meets.</summary>
    private const int MostSteps = 72;

    /// <summary>Ticks between two presses of somebody who hammers on the button, and how long that goes on when the enemy has fallen.</summary>
    private const int HammerTicks = 36;

    private const int HammerTicksAfterFight = 48;

    /// <summary>Ticks in which nobody has seen yet that the enemy has fallen.</summary>
    private const int ReactionTicks = 15;

    /// <summary>Ticks until an input shows in the newest frame, and the same in seconds.</summary>
    private const int ArrivalTicks = 3;

    private const float Arrival = ArrivalTicks / 60f;

    /// <summary>An ability that was used cools down again. Smaller rises are corrections of what was only guessed.</summary>
    private const float CooldownRise = 0.25f;

    /// <summary>Oldest first.</summary>
    private readonly List<Press> _presses = [];

    private bool _isUp = true;
    private int _ticksAtRest;
    private int _ticksSinceAttack = HammerTicks;
    private int _ticksSinceFight = HammerTicksAfterFight;

    public void Hold(Press press)
    {
        if (press.Ability == 0)
        {
            press.IsOfLastFight = _ticksSinceFight < (_ticksSinceAttack < HammerTicks ? HammerTicksAfterFight : ReactionTicks);
            _ticksSinceAttack = 0;
        }
        _presses.Add(press);
    }

    public void Drop(int ability) => _presses.RemoveAll(press => press.Ability == ability);

    /// <summary>
    /// The press that goes into the next tick: the oldest that the hero could follow by then. Nothing in every other one, as a
    /// button that stays down counts once.
    /// </summary>
    public Press? Next(Character* hero, bool isWalking)
    {
        _ticksAtRest = isWalking ? 0 : _ticksAtRest + 1;
        _ticksSinceAttack++;
        _ticksSinceFight = isWalking ? HammerTicksAfterFight : IsFighting(hero) ? 0 : _ticksSinceFight + 1;
        Press? next = null;
        for (var i = 0; i < _presses.Count; i++)
        {
            var press = _presses[i];
            Follow(press, hero, isWalking);
            var isOnItsWay = IsOnItsWay(press, hero);
            press.HasSetOut |= isOnItsWay;
            var isTooFar = IsTooFar(press, hero);
            var isDone = IsDone(press, isOnItsWay) || IsHopeless(press, isWalking) || IsOutdated(press, hero);
            if (isDone || !isWalking && (isTooFar || IsNoNews(press, hero)))
            {
                _presses.RemoveAt(i--);
                continue;
            }
            // Something else may come in between, and the hero forgets where it was going.
            if (isOnItsWay || isWalking && (isTooFar || press.HasStruck))
                continue;
            if (next == null || !IsReady(next, hero, isWalking) && IsReady(press, hero, isWalking))
                next = press;
        }
        if (next != null && CouldAct(next, hero, isWalking))
            next.Tries++;
        _isUp = !_isUp || next == null;
        return _isUp ? null : next;
    }

    /// <summary>Notes what has become of the press since the last tick.</summary>
    private static void Follow(Press press, Character* hero, bool isWalking)
    {
        var cooldown = hero == null ? 0 : HeroAbilities.Cooldown(hero, press.Ability);
        if (press.Age++ > 0 && cooldown > press.Cooldown + CooldownRise)
            (press.HasStruck, press.Steps, press.Gap) = (true, 0, GapToNearest(hero));
        press.Cooldown = cooldown;
        if (!isWalking)
            return;
        // Whoever is steered on after a leap isn't sent back by what was pressed in the air.
        var isInFlight = hero != null && hero->CharacterStatus.BeingMovedByAbility;
        press.Steps = int.Max(press.Steps, isInFlight ? FewSteps : 0) + 1;
    }

    /// <summary>An attack is done with once the hero strikes on its own.</summary>
    private static bool IsDone(Press press, bool isOnItsWay) => press.Ability == 0 ? isOnItsWay : press.HasStruck;

    /// <summary>The hero attacks already whom the press would send it to. Sent in the tick in which that one falls, it would mean the next enemy.</summary>
    private static bool IsNoNews(Press press, Character* hero) =>
        press.Ability == 0 && IsFighting(hero) && AbilitySystem.IsAsSent(LockstepGame.Frame!, hero);

    private static bool IsHopeless(Press press, bool isWalking) =>
        press.Age > 1 && press.Cooldown > LongestWait
        || press.Tries > MostTries
        || press.Ability == 0 && isWalking && !press.WasWalking;

    /// <summary>The player has steered the hero for so long since that the press means nobody any more.</summary>
    private static bool IsOutdated(Press press, Character* hero) =>
        press.Steps > FewSteps && NeedsTarget(press, hero)
        && (press.Steps > MostSteps || press.HasStruck && GapToNearest(hero) >= press.Gap);

    /// <summary>Nobody is near, and the hero isn't to walk any farther for this press.</summary>
    private static bool IsTooFar(Press press, Character* hero) =>
        NeedsTarget(press, hero)
        && (press.HasStruck || press.HasSetOut || press.Steps > FewSteps || press.IsOfLastFight && !IsFighting(hero))
        && AbilitySystem.FindNear(LockstepGame.Frame!, hero).IsNull;

    private static float GapToNearest(Character* hero)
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

    /// <summary>The hero sets out for an attack at any time; its other abilities wait until it is free.</summary>
    private static bool CouldAct(Press press, Character* hero, bool isWalking) =>
        hero != null
        && !(isWalking && NeedsTarget(press, hero))
        && (press.Ability == 0
            || press.Cooldown <= Arrival && !hero->AbilityStatus.AbilityUseLocked && !hero->CharacterStatus.BeingMovedByAbility);

    /// <summary>The hero would use the ability in this tick. A press that still lacks a target isn't ready, and holds up no other.</summary>
    private static bool IsReady(Press press, Character* hero, bool isWalking)
    {
        if (press.Cooldown > Arrival)
            return false;
        if (!NeedsTarget(press, hero))
            return true;
        var frame = LockstepGame.Frame!;
        var target = frame.GetCharacter(TargetingHelper.GetTarget(frame, hero, hero->CharacterTargeting.TargetType));
        return target != null && (!isWalking || TargetingHelper.InAttackRange(frame, hero, target, HeroAbilities.StatsOf(hero, press.Ability).Range));
    }

    private static bool NeedsTarget(Press press, Character* hero) => HeroAbilities.Of(hero, press.Ability) is { Skillshot: false };

    /// <summary>The hero walks up to somebody to use the ability. Whoever is steered forgets in the next tick where it was going.</summary>
    private bool IsOnItsWay(Press press, Character* hero) =>
        press.Age > ArrivalTicks && _ticksAtRest >= ArrivalTicks && hero != null
        && hero->QueuedAbility.Ref != null && hero->QueuedAbility.AbilityNum == press.Ability && !hero->Target.IsNull;

    internal sealed class Press(int ability, Vector2 aim)
    {
        public int Ability => ability;
        public Vector2 Aim => aim;

        /// <summary>The player has left the aim to the game, which looks again in each tick.</summary>
        public bool FindsAim { get; init; }

        /// <summary>Whoever walks already may walk on. Whoever begins to has thought better of the attack.</summary>
        public bool WasWalking { get; init; }

        /// <summary>It was meant for an enemy that was falling, and sends nobody off to the next one.</summary>
        public bool IsOfLastFight { get; set; }

        /// <summary>The hero was on its way to somebody with it. When that one is gone, it sends nobody off to another.</summary>
        public bool HasSetOut { get; set; }

        /// <summary>The hero has used the ability. On the walk that is one blow, and the player may still stop to go on.</summary>
        public bool HasStruck { get; set; }

        /// <summary>How far the nearest enemy was then. Whoever has come closer since wants to fight on, and not to leave.</summary>
        public float Gap { get; set; }

        /// <summary>Ticks that it was held for.</summary>
        public int Age { get; set; }

        /// <summary>Ticks that the player has walked on for since it was pressed, or since the hero has struck.</summary>
        public int Steps { get; set; }

        /// <summary>Ticks in which it was the hero's turn to act on it.</summary>
        public int Tries { get; set; }

        /// <summary>When it was last looked at.</summary>
        public float Cooldown { get; set; }
    }
}
