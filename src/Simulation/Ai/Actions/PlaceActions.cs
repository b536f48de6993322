using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

public sealed unsafe class ResetAITarget : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think) => self->AITarget.IsNull = true;
}

public sealed unsafe class GetSpawnLocation : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think) => self->GoTo(self->AICharacterStatus.SpawnLocation);
}

public sealed unsafe class GetNextPatrolLocation : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        ref var status = ref self->AICharacterStatus;
        self->GoTo(status.PatrolLocations[status.CurrentPatrolIndex]);
        status.CurrentPatrolIndex = (status.CurrentPatrolIndex + 1) % AICharacterStatus.PatrolLocationsSize;
    }
}

/// <summary>Walks up to the enemy structure whose turn it is.</summary>
public sealed unsafe class SetObjectiveAITarget : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        if (!ObjectiveChain.TryGetNext(frame, self->CharacterStatus.Team, out var objective))
            return;
        self->GoTo(objective.Approach);
        self->AICharacterStatus.LastKnownTargetLocation = objective.Approach;
    }
}

/// <summary>Goes for the boss while it lives, then for the enemy structure whose turn it is.</summary>
public sealed unsafe class GetAIPlayerObjectiveTarget : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var bossCamp = frame.GetCamp(frame.Global->ObjectiveController.BossCamp);
        if (bossCamp != null && !bossCamp->CampStatus.IsDead)
            self->GoTo(bossCamp->Transform2D.Position);
        else if (ObjectiveChain.TryGetNext(frame, self->CharacterStatus.Team, out var objective))
            self->GoTo(objective.Approach);
    }
}

/// <summary>Comes to the aid of a structure of the own team.</summary>
public sealed unsafe class GetAllyObjectiveUnderAttack : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var structure = Battlefield.FindAllyObjectiveUnderAttack(frame, self);
        if (structure != null)
            self->GoTo(structure->Transform2D.Position);
    }
}

/// <summary>Joins a fight against an enemy structure or against the boss camp.</summary>
public sealed unsafe class GetEnemyObjectiveUnderAttack : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (!Battlefield.IsLivingEnemy(self, other) || other->AICharacterStatus.LastDamaged.IsNull)
                continue;
            if (Battlefield.IsStructure(other))
            {
                self->GoTo(other->Transform2D.Position);
                return;
            }

            if (other->CharacterData.SubType() != CharacterSubType.BossMob)
                continue;
            var camp = frame.GetCamp(other->Owner);
            if (camp != null)
                self->GoTo(camp->Transform2D.Position);
            return;
        }
    }
}

/// <summary>Walks to a health pot of the own half.</summary>
public sealed unsafe class GetLocalHealthPot : ActionBase
{
    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            if (!Battlefield.IsLocalHealthPot(self, all.Current))
                continue;
            self->GoTo(all.Current->Transform2D.Position);
            Think.Note("Getting Local Health Pot");
        }
    }
}

/// <summary>Wanders along the lanes, forwards more often than backwards.</summary>
public sealed unsafe class SetNextPriorityTarget : ActionBase
{
    private const int EnemyBase = 4;

    protected override void Execute(Frame frame, Character* self, AIContext think)
    {
        var team = self->CharacterStatus.Team;
        var data = frame.GetUtilityAI(think.utilityAI)->UtilityAIData!;
        if (data.PriorityPoints.Count == 0)
            return;
        if (PriorityPointHelper.GetClosestPoint(self, data.PriorityPoints).GetWeight(team) != EnemyBase)
        {
            var next = PriorityPointHelper.GetNextPoint(frame, self, data.PriorityPoints, data.WeightConstant);
            if (next.GetWeight(team) != EnemyBase)
            {
                self->GoTo(next.Position);
                return;
            }
        }

        if (ObjectiveChain.TryGetOwnNexus(frame, team, out var nexus))
            self->GoTo(nexus.Approach);
    }
}

internal static unsafe class Walking
{
    public static void GoTo(ref this Character self, FPVector2 position)
    {
        // The remaining waypoints lead to the old goal.
        if (self.AITarget.IsNull || self.AITarget.Position != position)
            self.AICharacterStatus.AIPathfindingPoints.IsNull = true;
        self.AITarget.IsNull = false;
        self.AITarget.Position = position;
    }
}
