using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

// Chooses whom abilities are used on. A key press may mean any enemy in view; by itself, a hero only goes on to near ones.
public sealed unsafe partial class AbilitySystem
{
    /// <summary>How far beyond its ability's range a player's hero goes for an enemy by itself.</summary>
    private const int OwnSteps = 3;

    /// <summary>The enemy that a player's hero goes on to when its target is gone; none when nobody is near enough.</summary>
    public static EntityRefContainer FindNear(Frame frame, Character* hero) =>
        TargetingHelper.GetTarget(frame, hero, hero->CharacterTargeting.TargetType, Around(hero));

    /// <summary>The hero attacks the target that its player wants, so another press of the button would change nothing.</summary>
    public static bool IsAsSent(Frame frame, Character* hero)
    {
        var target = frame.GetCharacter(hero->Target);
        return target != null && hero->AITarget.IsNull && hero->QueuedAbility.AbilityNum == 0
            && IsWanted(hero, target) && TargetingHelper.HasVision(hero, target, frame);
    }

    /// <summary>Keeps or chooses the target, and has the character walk up to it with the ability.</summary>
    /// <returns>The target; null when there is nobody.</returns>
    private static Character* TakeOn(Frame frame, Character* character, AbilityData ability, int abilityNum)
    {
        var target = KeepOrChooseTarget(frame, character);
        character->Target = EntityRefContainer.Of(target);
        if (target != null)
            character->QueuedAbility = new QueuedAbilityData { AbilityNum = abilityNum, Ref = ability };
        return target;
    }

    private static Character* KeepOrChooseTarget(Frame frame, Character* character)
    {
        var target = frame.GetCharacter(character->Target);
        return target != null && !target->CharacterStatus.IsDead
            ? target
            : frame.GetCharacter(TargetingHelper.GetTarget(frame, character, character->CharacterTargeting.TargetType));
    }

    /// <summary>On a key press, swaps a target that is unseen or of an unwanted type for a better one, if there is any.</summary>
    private static void Reconsider(Frame frame, Character* hero, Surroundings? near = null)
    {
        hero->AITarget.IsNull = true;
        var target = frame.GetCharacter(hero->Target);
        if (target == null)
            return;
        var targeting = hero->CharacterTargeting;
        var isSeen = TargetingHelper.HasVision(hero, target, frame);
        if (isSeen && IsWanted(hero, target))
            return;
        var better = isSeen
            ? TargetingHelper.GetTargetByPriority(frame, hero, targeting.TargetType, near: near)
            : TargetingHelper.GetTarget(frame, hero, targeting.TargetType, near);
        if (!better.IsNull)
            hero->Target = better;
    }

    private static bool IsWanted(Character* hero, Character* target) =>
        hero->CharacterTargeting.InputTargetType == InputTargetType.Auto || target->CharacterData.CombatType() == hero->CharacterTargeting.TargetType;

    /// <summary>When the target that the player chose is gone, the hero fights on around there until nobody is left.</summary>
    private static void GoOnFighting(Frame frame, Character* hero)
    {
        if (hero->Target.IsNull)
            return;
        var isByItself = !hero->AITarget.IsNull;
        var target = frame.GetCharacter(hero->Target);
        var isAlive = target != null && !target->CharacterStatus.IsDead;
        // When its target has died, the hero first finishes the attack or leap that it is in, and then does what its player has pressed.
        if (isAlive
            ? !HasLost(frame, hero, target) && (!isByItself || Around(hero).Holds(hero, target))
            : hero->AbilityStatus.AbilityUseLocked || hero->CharacterStatus.BeingMovedByAbility || IsAskedForMore(frame, hero))
            return;

        if (!isByItself)
            hero->AITarget = new() { Position = hero->Transform2D.Position };
        hero->Target = FindNear(frame, hero);
        if (!hero->Target.IsNull)
            return;
        hero->IsAutoAttacking = false;
        hero->QueuedAbility = default;
    }

    /// <summary>A hero that leaps away from its target gives up that fight, except with enemies near its landing point.</summary>
    private static void LeaveBehind(Frame frame, Character* hero, Ability* leap)
    {
        var target = frame.GetCharacter(hero->Target);
        if (target == null)
            return;
        var isDead = target->CharacterStatus.IsDead;
        if (!isDead && IsMet(hero, leap, target))
        {
            // The player chooses whom to charge into, also when the hero had gone on to that enemy by itself.
            hero->AITarget.IsNull = true;
            return;
        }
        var (landing, enemy) = (LandingOf(frame, hero, leap), target->Transform2D.Position);
        // Where a fallen enemy lies says nothing about the next one, which the player may be getting away from.
        if (isDead || FPVector2.Distance(landing, enemy) > FPVector2.Distance(hero->Transform2D.Position, enemy))
            hero->AITarget = new() { Position = landing };
    }

    /// <summary>Where the leap really ends: a wall may stop it, and a charge ends at the first enemy in its way.</summary>
    private static FPVector2 LandingOf(Frame frame, Character* hero, Ability* leap)
    {
        var (start, end) = (hero->Transform2D.Position, leap->AbilityResources.EndPosition);
        var obstacle = FindObstacle(frame, leap, (MovementAbilityData)leap->AbilityData, end);
        if (obstacle.hit)
            end = obstacle.point;
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var other = characters.Current;
            if (other->CharacterStatus.Team != hero->CharacterStatus.Team && !other->CharacterStatus.IsDead
                && IsMet(hero, leap, other)
                && FPVector2.Distance(start, other->Transform2D.Position) < FPVector2.Distance(start, end))
                end = other->Transform2D.Position;
        }
        return end;
    }

    /// <summary>Whether a charge runs into this enemy: it ends at the first one in its way, however far it could go.</summary>
    private static bool IsMet(Character* hero, Ability* leap, Character* enemy)
    {
        if (leap->AbilityData is not MovementAbilityData { MovementAbilityType: MovementAbilityType.Charge } charge)
            return false;
        var way = leap->AbilityResources.EndPosition - hero->Transform2D.Position;
        var toEnemy = enemy->Transform2D.Position - hero->Transform2D.Position;
        var ahead = FPVector2.Dot(way.Normalized, toEnemy);
        var reach = (charge.GetStatsForLevel(leap).ShapeConfig?.CircleRadius ?? 0) + TargetingHelper.Radius(enemy);
        return ahead > 0 && FPVector2.Distance(way.Normalized * ahead, toEnemy) <= reach;
    }

    /// <summary>The hero can't see its target, and has stopped where it saw it last or where the way there is blocked.</summary>
    private static bool HasLost(Frame frame, Character* hero, Character* target) =>
        hero->DynamicBody.Velocity == FPVector2.Zero
        && hero->CharacterStatus is { Speed: var speed, BeingMovedByAbility: false } && speed != 0
        && !hero->AbilityStatus.AbilityLockingMovement
        && !TargetingHelper.InAttackRange(frame, hero, target, RangeOf(hero))
        && !TargetingHelper.HasVision(hero, target, frame);

    private static Surroundings Around(Character* hero) =>
        new(hero->AITarget.IsNull ? hero->Transform2D.Position : hero->AITarget.Position, RangeOf(hero) + OwnSteps);

    /// <summary>How far the ability reaches that the hero is about to use.</summary>
    private static FP RangeOf(Character* hero)
    {
        var queued = hero->QueuedAbility;
        var ability = queued.Ref ?? hero->CharacterData.BasicAbility.Instance;
        return ability == null ? 0 : ability.GetStatsForLevel(hero->AbilityStatus.AbilityLevels[queued.AbilityNum]).Range;
    }
}
