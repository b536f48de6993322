using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Finds the longest time for which a bot of a match tried to walk and got nowhere.</summary>
internal sealed unsafe class StuckWatch
{
    public const int LimitSeconds = 10;

    /// <summary>A bot that stays within this distance is stuck, even if it slides along an obstacle or circles it.</summary>
    private const int SpotRadius = 3;

    private readonly (FPVector2 Place, int Tick)[] _pushesSince = new (FPVector2, int)[GameController.AllPlayersSize];
    private (int Ticks, FPVector2 Place, int Seat, int EndTick, FPVector2 Goal, bool IsChasing) _longest;

    public double LongestSeconds => _longest.Ticks / (double)MatchRun.TicksPerSecond;
    public bool IsOverLimit => LongestSeconds > LimitSeconds;
    public string Description =>
        $"seat {_longest.Seat} at {_longest.Place} until tick {_longest.EndTick}, {(_longest.IsChasing ? "after a target at" : "bound for")} {_longest.Goal}";

    /// <summary>Call it after every tick.</summary>
    public void Watch(Frame frame)
    {
        for (var seat = 0; seat < _pushesSince.Length; seat++)
        {
            var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]);
            if (hero == null)
                continue;
            ref var since = ref _pushesSince[seat];
            var place = hero->Transform2D.Position;
            if (hero->CharacterStatus.MoveInputDirection == FPVector2.Zero || FPVector2.DistanceSquared(place, since.Place) > SpotRadius * SpotRadius)
                since = (place, frame.Number);
            else if (frame.Number - since.Tick > _longest.Ticks)
                _longest = (frame.Number - since.Tick, place, seat, frame.Number, GoalOf(hero), !hero->Target.IsNull);
        }
    }

    private static FPVector2 GoalOf(Character* bot) => bot->Target.IsNull ? bot->AITarget.Position : bot->AICharacterStatus.LastKnownTargetLocation;
}
