using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Finds out which heroes are really steered by their players. Only a new order counts that moves the hero or makes it hit
/// something: moving the mouse, holding a key down or attacking empty ground doesn't. How good an order is doesn't matter.
/// </summary>
internal sealed unsafe class SteeringWatch(int seats)
{
    /// <summary>A player who stands still for less than this still counts as playing, and may be lying in wait.</summary>
    private const int PauseTicks = 30 * MatchExchange.TicksPerSecond;

    /// <summary>What counts of a pause in which a bot had to take over: that player was away, not lying in wait.</summary>
    private const int AwayTicks = 10 * MatchExchange.TicksPerSecond;

    /// <summary>Players have played the match when they have steered their hero for at least a third of the time.</summary>
    private const int PlayedShare = 3;

    /// <summary>How far an order must take a hero. A circling stick never does so within <see cref="StrideTicks"/>.</summary>
    private static readonly FP Stride = 2;

    private const int StrideTicks = MatchExchange.TicksPerSecond;

    /// <summary>The squared distance between two headings that makes a new order: a start, a stop, an eighth of a turn.</summary>
    private static readonly FP Turn = FP.One / 2;

    private readonly Seat[] _seats = [.. Enumerable.Repeat(new Seat { IdleTicks = PauseTicks }, seats)];

    /// <summary>Takes bots for players, for matches in which nobody else plays.</summary>
    public bool TrustsBots { get; set; }

    /// <summary>The player controls the hero, not a bot, so every order comes from the player.</summary>
    public bool IsInHand(int seat) => TrustsBots || _seats[seat].IsInHand;

    public bool IsSteered(int seat) => TrustsBots || _seats[seat].IdleTicks < PauseTicks;

    /// <summary>Whether the player has steered for enough of the match. Time in which the hero was dead doesn't count.</summary>
    public bool HasPlayed(int seat) => TrustsBots || _seats[seat].SteeredTicks * PlayedShare >= _seats[seat].LivedTicks && _seats[seat].SteeredTicks > 0;

    /// <summary>To be called after each tick.</summary>
    public void Look(Frame frame, int seat, Character* hero)
    {
        if (frame.Global->GameController.State != GameState.Running)
            return;
        ref var seen = ref _seats[seat];
        seen.IsInHand = !hero->AICharacterStatus.IsAI;
        var input = frame.GetPlayerInput(hero->CharacterStatus.RuntimeIndex);
        var heading = input->Movement.Normalized;
        var isNew = FPVector2.DistanceSquared(heading, seen.Heading) >= Turn
            || input->Ability0.WasPressed || input->Ability1.WasPressed || input->Ability2.WasPressed || input->killstreakInput.KillstreakButton.WasPressed;
        if (isNew)
            seen.Heading = heading;
        if (hero->CharacterStatus.IsDead)
        {
            seen.HasOrder = false;
            return;
        }

        seen.LivedTicks++;
        var position = hero->Transform2D.Position;
        seen.OrderTicks++;
        if (!seen.IsInHand)
            seen.HasOrder = false;
        else if (isNew && (!seen.HasOrder || seen.OrderTicks > StrideTicks))
            (seen.HasOrder, seen.From, seen.OrderTicks) = (true, position, 0);
        seen.IsFighting = seen.IsInHand && hero->IsAutoAttacking && !hero->Target.IsNull && (seen.IsFighting || input->Ability0.WasPressed);
        var hasArrived = seen.HasOrder && FPVector2.DistanceSquared(position, seen.From) >= Stride * Stride;
        if (hasArrived || (seen.HasOrder || seen.IsFighting) && HasStruck(frame, hero))
            (seen.HasOrder, seen.IdleTicks, seen.PausedTicks) = (false, 0, 0);
        else
            seen.IdleTicks++;
        if (IsSteered(seat))
            (seen.SteeredTicks, seen.PausedTicks) = (seen.SteeredTicks + 1, seen.PausedTicks + 1);
        if (!seen.IsInHand && seen.PausedTicks > AwayTicks)
            (seen.SteeredTicks, seen.PausedTicks) = (seen.SteeredTicks - seen.PausedTicks + AwayTicks, AwayTicks);
    }

    /// <summary>Whether the hero has hurt or healed somebody with an ability. An idle hero regains health without one.</summary>
    private static bool HasStruck(Frame frame, Character* hero)
    {
        for (var raised = frame.EventsHead; raised is not null; raised = raised.Next)
            if (raised is EventOnCharacterDamaged { Ability.Asset: not null } hit && hit.Damage != 0 && frame.GetCharacter(hit.Sender) == hero)
                return true;
        return false;
    }

    private struct Seat
    {
        public bool IsInHand;

        /// <summary>Where the last new order pointed; zero when it stopped the hero.</summary>
        public FPVector2 Heading;

        /// <summary>An order that hasn't taken the hero anywhere yet, with the place where the hero stood when it came, and the ticks since.</summary>
        public bool HasOrder;
        public FPVector2 From;
        public int OrderTicks;

        /// <summary>The player has sent the hero into a fight, which isn't over.</summary>
        public bool IsFighting;

        public int IdleTicks;
        public int SteeredTicks;

        /// <summary>How many of <see cref="SteeredTicks"/> have passed since the last order that came to something.</summary>
        public int PausedTicks;

        public int LivedTicks;
    }
}
