namespace Thornmaw.Simulation.AI;

/// <summary>What scorers and actions both want to know about camps, structures and heroes of the match.</summary>
internal static unsafe class Battlefield
{
    public static bool IsLivingEnemy(Character* self, Character* other) =>
        !other->CharacterStatus.IsDead && other->CharacterStatus.Team != self->CharacterStatus.Team;

    public static bool IsStructure(Frame frame, Character* character) =>
        character->CharacterData.SubType() is CharacterSubType.ShieldGenerator or CharacterSubType.Gate or CharacterSubType.Nexus;

    /// <summary>An ordinary camp of mobs, neither a protector's nor the boss's nor a health pot's.</summary>
    public static bool IsBasicCamp(Frame frame, Camp* camp) => camp->CampData.Type() == CharacterSubType.CampMob;

    public static bool IsLocalHealthPot(Frame frame, Character* self, Character* pot) =>
        pot->CharacterData.SubType() == CharacterSubType.HealthPot
        && !pot->CharacterStatus.IsDead
        && MapSides.IsOwnHalf(self->CharacterStatus.Team, pot->Transform2D.Position);

    public static Character* FindAllyObjectiveUnderAttack(Frame frame, Character* self)
    {
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (!other->CharacterStatus.IsDead
                && other->CharacterStatus.Team == self->CharacterStatus.Team
                && !other->AICharacterStatus.LastDamaged.IsNull
                && IsStructure(frame, other))
                return other;
        }

        return null;
    }

    public static int CountDeadEnemyHeroes(Frame frame, Character* self)
    {
        var dead = 0;
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (other->CharacterStatus.IsDead
                && other->CharacterStatus.Team != self->CharacterStatus.Team
                && other->CharacterData.Type() == CharacterType.Hero)
                dead++;
        }

        return dead;
    }
}
