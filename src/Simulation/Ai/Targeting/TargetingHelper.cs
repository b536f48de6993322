using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Brakka.Helpers;

/// <summary>Whom a character attacks: heroes before everything else, and among equals the closest or the weakest.</summary>
public static unsafe partial class TargetingHelper
{
    /// <summary>How far a character looks for something to attack, besides the width of both bodies.</summary>
    internal const int SightRange = 19;

    /// <summary>Bots leave the boss to others until they have grown to this level.</summary>
    private const int BossMobLevel = 4;

    /// <summary>How far from its hero a pet still draws a player's attacks on itself.</summary>
    private const int PetGuard = 4;

    private static readonly CharacterSubType[] NonHeroPriorityArray =
        [CharacterSubType.Boss, CharacterSubType.BossMob, CharacterSubType.Protector, CharacterSubType.CampMob];

    /// <summary>The AI's choice: what the character should attack now.</summary>
    public static EntityRefContainer GetTarget(Frame frame, Character* self)
    {
        if (self->CharacterData.SubType() is CharacterSubType.CampMob or CharacterSubType.Protector or CharacterSubType.BossMob)
            return CampTargeting.GetTarget(frame, self);

        var hero = GetTargetByPriority(frame, self, CharacterType.Hero);
        if (!hero.IsNull)
            return hero;
        foreach (var kind in NonHeroPriorityArray)
        {
            if (kind == CharacterSubType.BossMob && IsYoungBot(self))
                continue;
            var found = GetTargetByPriority(frame, self, CharacterType.NonHero, kind);
            if (!found.IsNull)
                return found;
        }

        return GetTargetByPriority(frame, self, CharacterType.Objective);
    }

    /// <summary>The choice of a targeted ability: the preferred type first, then the others.</summary>
    /// <param name="near">Limits the choice to this area, and leaves out creatures that fight nobody.</param>
    public static EntityRefContainer GetTarget(Frame frame, Character* self, CharacterType type, Surroundings? near = null)
    {
        var choosesFreely = IsPlayersHero(self) && self->CharacterTargeting.InputTargetType == InputTargetType.Auto;
        var preferred = GetTargetByPriority(frame, self, choosesFreely ? null : type, near: near);
        if (!preferred.IsNull)
            return preferred;

        var (second, third) = type switch
        {
            CharacterType.NonHero => (CharacterType.Hero, CharacterType.Objective),
            CharacterType.Objective => (CharacterType.Hero, CharacterType.NonHero),
            _ => (CharacterType.NonHero, CharacterType.Objective),
        };
        var fallback = GetTargetByPriority(frame, self, second, near: near);
        return fallback.IsNull ? GetTargetByPriority(frame, self, third, near: near) : fallback;
    }

    /// <summary>
    /// The best enemy in view by the character's own preference, of one type and one kind where given. A hero's living pet
    /// takes its place.
    /// </summary>
    public static EntityRefContainer GetTargetByPriority(
        Frame frame, Character* self, CharacterType? type = null, CharacterSubType? subType = null, Surroundings? near = null)
    {
        var target = self->CharacterTargeting.TargetingPriority switch
        {
            TargetingPriority.Closest => GetClosest(frame, self, type, subType, near),
            TargetingPriority.LowestHealth => GetLowestHealth(frame, self, type, subType, near),
            TargetingPriority.LowestPercentHealth => GetLowestPercentHealth(frame, self, type, subType, near),
            _ => EntityRefContainer.Null,
        };
        return target.IsNull ? target : CheckPets(frame, self, target.Ref);
    }

    public static EntityRefContainer GetClosest(
        Frame frame, Character* self, CharacterType? type = null, CharacterSubType? subType = null, Surroundings? near = null) =>
        Pick(frame, self, TargetingPriority.Closest, type, subType, near);

    public static EntityRefContainer GetLowestHealth(
        Frame frame, Character* self, CharacterType? type = null, CharacterSubType? subType = null, Surroundings? near = null) =>
        Pick(frame, self, TargetingPriority.LowestHealth, type, subType, near);

    public static EntityRefContainer GetLowestPercentHealth(
        Frame frame, Character* self, CharacterType? type = null, CharacterSubType? subType = null, Surroundings? near = null) =>
        Pick(frame, self, TargetingPriority.LowestPercentHealth, type, subType, near);

    /// <summary>
    /// For a hero, its living pet, the newest one first; otherwise the target itself. A player's hero isn't diverted to
    /// a pet that is out of sight or far from its owner.
    /// </summary>
    public static EntityRef CheckPets(Frame frame, Character* self, EntityRef target)
    {
        var character = frame.GetCharacter(target);
        if (character == null || character->CharacterData.Type() != CharacterType.Hero)
            return target;
        for (var i = Character.PetsSize - 1; i >= 0; i--)
        {
            var pet = frame.GetCharacter(character->Pets[i]);
            if (pet != null && !pet->CharacterStatus.IsDead && (!IsPlayersHero(self) || IsOnGuard(frame, self, character, pet)))
                return character->Pets[i].Ref;
        }

        return target;
    }

    /// <summary>False for the character itself, its team, the dead and whatever cannot be attacked.</summary>
    internal static bool IsAttackable(Character* self, Character* other) =>
        other != self
        && !other->CharacterStatus.CannotBeAttacked
        && other->CharacterStatus.Team != self->CharacterStatus.Team
        && !other->CharacterStatus.IsDead;

    private static EntityRefContainer Pick(
        Frame frame, Character* self, TargetingPriority priority, CharacterType? type, CharacterSubType? subType, Surroundings? near)
    {
        var best = EntityRefContainer.Null;
        var least = FP.MaxValue;
        var all = frame.GetAllCharacters();
        while (all.Next())
        {
            var other = all.Current;
            if (!IsAttackable(self, other))
                continue;
            var data = other->CharacterData;
            if ((type != null && data.CombatType() != type) || (subType != null && data.SubType() != subType))
                continue;
            if (near is { } place && (IsPeaceful(other) || !place.Holds(self, other)))
                continue;
            var measure = priority switch
            {
                TargetingPriority.Closest => FPVector2.Distance(self->Transform2D.Position, other->Transform2D.Position),
                TargetingPriority.LowestHealth => other->CharacterStatus.Health,
                _ => other->CharacterStatus.Health / data.MaxHealth(frame, other),
            };
            // Sight is checked last, because it is the most expensive test.
            if (measure >= least || !HasVision(self, other, frame))
                continue;
            least = measure;
            best = other->EntityRef;
        }

        return best;
    }

    private static bool IsOnGuard(Frame frame, Character* attacker, Character* hero, Character* pet) =>
        FPVector2.Distance(hero->Transform2D.Position, pet->Transform2D.Position) <= PetGuard && HasVision(attacker, pet, frame);

    /// <summary>A creature that has no target yet.</summary>
    private static bool IsPeaceful(Character* other) =>
        other->CharacterData.CombatType() == CharacterType.NonHero && other->CharacterData.SubType() != CharacterSubType.PetMob
        && other->Target.IsNull;

    private static bool IsPlayersHero(Character* self) => self->CharacterData.Type() == CharacterType.Hero && !self->AICharacterStatus.IsAI;

    private static bool IsYoungBot(Character* self) =>
        self->AICharacterStatus.IsAI && self->CharacterData.Type() == CharacterType.Hero && self->CharacterStatus.Stats.Level < BossMobLevel;
}
