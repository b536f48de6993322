namespace Thornmaw.Simulation.AI;

public sealed unsafe class IsAnEnemyPlayerDead : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => Battlefield.CountDeadEnemyHeroes(frame, self) >= 1;
}

/// <summary>Two or more enemy heroes are dead: a good time to push.</summary>
public sealed unsafe class AreEnemyPlayersDead : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => Battlefield.CountDeadEnemyHeroes(frame, self) >= 2;
}

/// <summary>A camp that this team owns holds living mobs.</summary>
public sealed unsafe class IsLocalCampAvailable : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var camps = frame.GetAllCamps();
        while (camps.Next())
        {
            if (Battlefield.IsBasicCamp(camps.Current)
                && camps.Current->CampStatus.Team == self->CharacterStatus.Team
                && !camps.Current->CampStatus.IsDead)
                return true;
        }

        return false;
    }
}

public sealed unsafe class IsAllyObjectiveUnderAttack : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self) => Battlefield.FindAllyObjectiveUnderAttack(frame, self) != null;
}

public sealed unsafe class IsEnemyObjectiveUnderAttack : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (!Battlefield.IsLivingEnemy(self, other) || other->AICharacterStatus.LastDamaged.IsNull)
                continue;
            if (Battlefield.IsStructure(other))
                return true;
            if (other->CharacterData.SubType() != CharacterSubType.BossMob)
                continue;
            var attacker = frame.GetCharacter(other->AICharacterStatus.LastDamaged);
            if (attacker != null && attacker->CharacterStatus.Team == self->CharacterStatus.Team)
                return true;
        }

        return false;
    }
}

/// <summary>A health pot waits on the own half of the map.</summary>
public sealed unsafe class IsLocalHealthPotAvailable : ScorerBase
{
    protected override bool Holds(Frame frame, Character* self)
    {
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            if (Battlefield.IsLocalHealthPot(self, all.Current))
                return Think.Note("Local Pot Available");
        }

        return false;
    }
}
