using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>
/// Sees which heroes are in their players' hands. What counts is a new order that takes the hero somewhere, or makes it strike: a mouse
/// that moves, a key that stays down and a press in an empty place are nobody's play. How good an order is doesn't matter.
/// </summary>
internal sealed unsafe class SteeringWatch(int seats)
{
    /// <summary>Whoever stands still no longer than this is still playing.</summary>
    private const int PauseTicks = 10 * MatchExchange.TicksPerSecond;

    /// <summary>A match is played by whoever has steered in one tick of so many.</summary>
    private const int PlayedShare = 3;

    /// <summary>How far a hero must get.</summary>
    private static readonly FP Stride = 2;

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
        var turnsAway = heading != FPVector2.Zero && FPVector2.DistanceSquared(heading, seen.Course) >= Turn;
        if (turnsAway)
            seen.Course = heading;
        var effect = hero->CharacterStatus.Stats.DamageDone + hero->CharacterStatus.Stats.HealingDone;
        var hasStruck = effect != seen.Effect;
        seen.Effect = effect;
        if (hero->CharacterStatus.IsDead)
        {
            seen.HasOrder = false;
            return;
        }

        seen.LivedTicks++;
        var position = hero->Transform2D.Position;
        if (!seen.IsInHand)
            seen.HasOrder = false;
        else if (isNew && (turnsAway || !seen.HasOrder))
            (seen.HasOrder, seen.From) = (true, position);
        if (seen.HasOrder && (hasStruck || FPVector2.DistanceSquared(position, seen.From) >= Stride * Stride))
            (seen.HasOrder, seen.IdleTicks) = (false, 0);
        else if (!hasStruck || !seen.IsInHand)
            seen.IdleTicks++;
        if (IsSteered(seat))
            seen.SteeredTicks++;
    }

    private struct Seat
    {
        public bool IsInHand;

        /// <summary>Where the last new order pointed; nowhere when it stopped the hero.</summary>
        public FPVector2 Heading;

        /// <summary>Where the hero was last sent. It gets nowhere as long as that changes all the time, though it may slide about.</summary>
        public FPVector2 Course;

        /// <summary>An order has come to nothing yet; the hero stood here when it came, or when it last turned away.</summary>
        public bool HasOrder;
        public FPVector2 From;

        public FP Effect;
        public int IdleTicks;
        public int SteeredTicks;
        public int LivedTicks;
    }
}
