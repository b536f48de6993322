using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>
/// Goes for the cheapest win there could be: clears the camps of its own half, spends every point, and calls its killstreak, if it
/// has one, whenever that is charged, on the enemy structure that opens the way to the end.
/// </summary>
internal sealed unsafe class FarmingPlayer(int seat) : ScriptedPlayer(seat)
{
    /// <summary>This near to a camp the attack button finds its mobs.</summary>
    private const int AttackDistance = 6;

    protected override void Decide(Frame frame, Character* hero, ref Input input)
    {
        Farm(frame, hero, ref input);
        if (ReferenceMapHelper.TryGetPlayerKillstreak(frame, hero, out var killstreak)
            && killstreak->killstreakBehaviour!.IsActivatible(frame, killstreak, false))
        {
            input.killstreakInput.KillstreakButton = true;
            input.killstreakInput.target = WeakestEnemy(frame);
            input.killstreakInput.targetLocations = new(NextStructure(frame)->Transform2D.Position.To3D(0));
        }
    }

    private void Farm(Frame frame, Character* hero, ref Input input)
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

    private static EntityRef WeakestEnemy(Frame frame)
    {
        Character* weakest = null;
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (other->CharacterData is HeroData && other->CharacterStatus is { Team: Team.Red, IsDead: false }
                && (weakest == null || other->CharacterStatus.Health < weakest->CharacterStatus.Health))
                weakest = other;
        }
        return weakest == null ? EntityRef.None : weakest->EntityRef;
    }
}
