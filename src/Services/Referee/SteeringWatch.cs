using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Sees which heroes are in their players' hands. What counts is a new order that takes the hero somewhere, or makes it strike: a mouse
/// that moves, a key that stays down and a press in an empty place are nobody's play. How good an order is doesn't matter.
/// </summary>
internal sealed unsafe class SteeringWatch(int seats)
{
    /// <summary>Whoever stands still no longer than this is still playing, and may be lying in wait.</summary>
    private const int PauseTicks = 30 * MatchExchange.TicksPerSecond;

    /// <summary>A match is played by whoever has steered in one tick of so many.</summary>
    private const int PlayedShare = 3;

    /// <summary>How far a hero must get. One whose stick only turns may slide about, but never so far in <see cref="StrideTicks"/>.</summary>
    private static readonly FP Stride = 2;

    private const int StrideTicks = MatchExchange.TicksPerSecond;

    /// <summary>A new order starts or stops the hero, or turns it by an eighth of a circle.</summary>
    private static readonly FP Turn = FP.One / 2;

    private readonly Seat[] _seats = [.. Enumerable.Repeat(new Seat { IdleTicks = PauseTicks }, seats)];

    /// <summary>Takes bots for players, for matches in which nobody else plays.</summary>
    public bool TrustsBots { get; set; }

    /// <summary>No bot has the hero, so that whatever it was told the player has told it.</summary>
    public bool IsInHand(int seat) => TrustsBots || _seats[seat].IsInHand;

    public bool IsSteered(int seat) => TrustsBots || _seats[seat].IdleTicks < PauseTicks;

    /// <summary>Time in which the hero was dead says nothing about its player.</summary>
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
            (seen.HasOrder, seen.IdleTicks) = (false, 0);
        else
            seen.IdleTicks++;
        if (IsSteered(seat))
            seen.SteeredTicks++;
    }

    /// <summary>Whoever stands about gets well too, but by no ability.</summary>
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

        /// <summary>Where the last new order pointed; nowhere when it stopped the hero.</summary>
        public FPVector2 Heading;

        /// <summary>An order that hasn't taken the hero anywhere yet, with the place where the hero stood when it came, and the ticks since.</summary>
        public bool HasOrder;
        public FPVector2 From;
        public int OrderTicks;

        /// <summary>The player has sent the hero into a fight, which isn't over.</summary>
        public bool IsFighting;

        public int IdleTicks;
        public int SteeredTicks;
        public int LivedTicks;
    }
}
