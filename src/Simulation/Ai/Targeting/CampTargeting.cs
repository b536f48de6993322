using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Whom a mob attacks: the intruder nearest to its camp, wherever the mob itself stands.</summary>
public static unsafe class CampTargeting
{
    public static EntityRefContainer GetTarget(Frame frame, Character* self)
    {
        var hero = GetClosestTarget(frame, self, CharacterType.Hero);
        return hero.IsNull
            ? GetClosestTarget(frame, self, CharacterType.Objective)
            : TargetingHelper.CheckPets(frame, self, hero.Ref);
    }

    public static EntityRefContainer GetClosestTarget(Frame frame, Character* self, CharacterType type)
    {
        var closest = EntityRefContainer.Null;
        var camp = frame.GetCamp(self->Owner);
        if (camp == null)
            return closest;

        // The search starts from a distance beyond any reach, so that an intruder exactly at the edge counts too.
        var reach = camp->CampData.GetStatsForLevel(camp).enemyAggroRange;
        FP nearest = 1000;
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (!TargetingHelper.IsAttackable(self, other)
                || other->CharacterStatus.Team == camp->CampStatus.Team
                || other->CharacterData.Type() != type)
                continue;
            var distance = FPVector2.Distance(other->Transform2D.Position, camp->Transform2D.Position);
            if (distance > reach || distance >= nearest || !TargetingHelper.HasVision(self, other, frame))
                continue;
            nearest = distance;
            closest = other->EntityRef;
        }

        return closest;
    }
}
