using Thornmaw.Lockstep;

namespace Thornmaw.Simulation.AI;

/// <summary>What scorers and actions both want to know about camps, structures and heroes of the match.</summary>
internal static unsafe class Battlefield
{
    public static bool IsLivingEnemy(Character* self, Character* other) =>
        !other->CharacterStatus.IsDead && other->CharacterStatus.Team != self->CharacterStatus.Team;

    public static bool IsStructure(Character* character) =>
        character->CharacterData.SubType() is CharacterSubType.ShieldGenerator or CharacterSubType.Gate or CharacterSubType.Nexus;

    /// <summary>An ordinary camp of mobs, neither a protector's nor the boss's nor a health pot's.</summary>
    public static bool IsBasicCamp(Camp* camp) => camp->CampData.Type() == CharacterSubType.CampMob;

    /// <summary>Blue has the negative side of the map, Red the positive one.</summary>
    public static bool IsOwnHalf(Team team, FPVector2 position) => team switch
    {
        Team.Blue => position.X < 0,
        Team.Red => position.X > 0,
        _ => false,
    };

    public static bool IsLocalHealthPot(Character* self, Character* pot) =>
        pot->CharacterData.SubType() == CharacterSubType.HealthPot
        && !pot->CharacterStatus.IsDead
        && IsOwnHalf(self->CharacterStatus.Team, pot->Transform2D.Position);

    public static Character* FindAllyObjectiveUnderAttack(Frame frame, Character* self)
    {
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (!other->CharacterStatus.IsDead
                && other->CharacterStatus.Team == self->CharacterStatus.Team
                && !other->AICharacterStatus.LastDamaged.IsNull
                && IsStructure(other))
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
