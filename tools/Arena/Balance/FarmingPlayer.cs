using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>
/// Plays Blue's first seat for the cheapest win there could be: clears the camps of its own half, spends every point, and calls
/// its killstreak whenever it is charged, on the enemy structure that opens the way to the end.
/// </summary>
internal sealed unsafe class FarmingPlayer
{
    /// <summary>This near to a camp the attack button finds its mobs.</summary>
    private const int AttackDistance = 6;

    private const int TicksBetweenPresses = 20;

    private readonly WayFinder _ways = new();
    private FPVector2 _stick;

    public Input Act(Frame frame)
    {
        // Waiting for a camp must not count as being away.
        var input = new Input { TapPing = true, Movement = _stick };
        var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[0]);
        if (hero == null || hero->CharacterStatus.IsDead || frame.Number % TicksBetweenPresses != 0)
            return input;

        Farm(frame, hero, ref input);
        _stick = input.Movement;
        input.UpgradeInput = new() { Upgrade = hero->CharacterStatus.Stats.XP >= 1, AbilityNum = AbilityToRaise(frame, hero) };
        if (ReferenceMapHelper.TryGetPlayerKillstreak(frame, hero, out var killstreak)
            && killstreak->killstreakBehaviour!.IsActivatible(frame, killstreak, false))
        {
            input.killstreakInput.KillstreakButton = true;
            input.killstreakInput.target = WeakestEnemy(frame);
            input.killstreakInput.targetLocations = new(NextStructure(frame).To3D(0));
        }
        return input;
    }

    private void Farm(Frame frame, Character* hero, ref Input input)
    {
        var place = hero->Transform2D.Position;
        var camp = NearestLivingCamp(frame, place);
        var target = frame.GetCharacter(hero->Target);
        var isFighting = target != null && !target->CharacterStatus.IsDead && target->CharacterData.SubType() == CharacterSubType.CampMob;
        if (camp is { } goal && !isFighting && FPVector2.Distance(place, goal) > AttackDistance)
        {
            input.Movement = _ways.Direction(frame, place, goal);
            return;
        }
        input.Movement = default;
        input.Ability0 = !isFighting && camp != null;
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

    /// <summary>The basic attack is all that it uses, so that comes first; the rest raises its level.</summary>
    private static int AbilityToRaise(Frame frame, Character* hero) =>
        hero->AbilityStatus.AbilityLevels[0] < frame.Rules.UpgradeStats.MaxAbilityLevel - 1 ? 0 : 1 + hero->CharacterStatus.Stats.Level % 2;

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

    private static FPVector2 NextStructure(Frame frame)
    {
        var generator = frame.GetCharacter(frame.Global->ObjectiveController.RedShieldGen);
        return generator != null && !generator->CharacterStatus.IsDead ? generator->Transform2D.Position : frame.Layout.RedNexusLocation.Position;
    }
}
