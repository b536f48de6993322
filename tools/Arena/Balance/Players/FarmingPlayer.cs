using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Clears the camps of its own half. With a killstreak, which it calls from there, that would be the cheapest win there could be.</summary>
internal sealed unsafe class FarmingPlayer(int seat) : ScriptedPlayer(seat)
{
    /// <summary>This near to a camp the attack button finds its mobs.</summary>
    private const int AttackDistance = 6;

    protected override void Decide(Frame frame, Character* hero, ref Input input)
    {
        var place = hero->Transform2D.Position;
        var camp = NearestLivingCamp(frame, place);
        var target = frame.GetCharacter(hero->Target);
        var isFighting = target != null && !target->CharacterStatus.IsDead && target->CharacterData.SubType() == CharacterSubType.CampMob;
        Goal = !isFighting && camp is { } goal && FPVector2.Distance(place, goal) > AttackDistance ? camp : null;
        input.Ability0 = !isFighting && camp != null && Goal == null;
    }

    private static FPVector2? NearestLivingCamp(Frame frame, FPVector2 place)
    {
        FPVector2? nearest = null;
        var camps = frame.GetAllCamps();
        while (camps.Next())
        {
            var camp = camps.Current;
            if (camp->CampData is BasicCamp && camp->CampStatus is { Team: Team.Blue, IsDead: false }
                && (nearest == null || FPVector2.Distance(place, camp->Transform2D.Position) < FPVector2.Distance(place, nearest.Value)))
                nearest = camp->Transform2D.Position;
        }
        return nearest;
    }
}
