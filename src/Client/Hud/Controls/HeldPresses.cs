using System.Numerics;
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

    /// <summary>Ticks until an input shows in the newest frame, and the same in seconds.</summary>
    private const int ArrivalTicks = 3;

    private const float Arrival = ArrivalTicks / 60f;

    /// <summary>An ability that was used cools down again. Smaller rises are corrections of what was only guessed.</summary>
    private const float CooldownRise = 0.25f;

    /// <summary>Oldest first.</summary>
    private readonly List<Press> _presses = [];

    private bool _isUp = true;

    public void Hold(Press press) => _presses.Add(press);

    public void Drop(int ability) => _presses.RemoveAll(press => press.Ability == ability);

    /// <summary>
    /// The press that goes into the next tick: the oldest that the hero could follow by then. Nothing in every other one, as a
    /// button that stays down counts once.
    /// </summary>
    public Press? Next(Character* hero, bool isWalking)
    {
        Press? next = null;
        for (var i = 0; i < _presses.Count; i++)
        {
            var press = _presses[i];
            var cooldown = hero == null ? 0 : HeroAbilities.Cooldown(hero, press.Ability);
            var isOnItsWay = press.Age >= ArrivalTicks && IsOnItsWay(hero, press.Ability);
            if (press.Age > 0 && (IsDone(press, cooldown, isOnItsWay) || IsHopeless(press, cooldown, isWalking)))
            {
                _presses.RemoveAt(i--);
                continue;
            }
            press.Age++;
            press.Cooldown = cooldown;
            // Something else may come in between, and the hero forgets where it was going.
            if (isOnItsWay)
                continue;
            if (cooldown <= Arrival && hero != null && !hero->AbilityStatus.AbilityUseLocked && !hero->CharacterStatus.BeingMovedByAbility)
                press.Tries++;
            if (next == null || next.Cooldown > Arrival && cooldown <= Arrival)
                next = press;
        }
        _isUp = !_isUp || next == null;
        return _isUp ? null : next;
    }

    /// <summary>An attack is done with once the hero strikes on its own.</summary>
    private static bool IsDone(Press press, float cooldown, bool isOnItsWay) =>
        cooldown > press.Cooldown + CooldownRise || press.Ability == 0 && isOnItsWay;

    private static bool IsHopeless(Press press, float cooldown, bool isWalking) =>
        cooldown > LongestWait || press.Tries > MostTries || press.Ability == 0 && isWalking && !press.WasWalking;

    /// <summary>The hero walks up to somebody to use the ability.</summary>
    private static bool IsOnItsWay(Character* hero, int ability) =>
        hero != null && hero->QueuedAbility.Ref != null && hero->QueuedAbility.AbilityNum == ability && !hero->Target.IsNull;

    internal sealed class Press(int ability, Vector2 aim)
    {
        public int Ability => ability;
        public Vector2 Aim => aim;

        /// <summary>The player has left the aim to the game, which looks again in each tick.</summary>
        public bool FindsAim { get; init; }

        /// <summary>Whoever walks already may walk on. Whoever begins to has thought better of the attack.</summary>
        public bool WasWalking { get; init; }

        /// <summary>Ticks that it was held for.</summary>
        public int Age { get; set; }

        /// <summary>Ticks in which the hero could have acted on it.</summary>
        public int Tries { get; set; }

        /// <summary>When it was last looked at.</summary>
        public float Cooldown { get; set; }
    }
}
