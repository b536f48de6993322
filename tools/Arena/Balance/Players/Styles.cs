using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Runs at the enemy's structures and ignores everybody.</summary>
internal sealed unsafe class RushingPlayer(int seat) : ScriptedPlayer(seat)
{
    private const int AttackDistance = 10;

    protected override void Decide(Frame frame, Character* hero, ref Input input)
    {
        input.TargetPrefsInput = new()
        {
            ChangedTargetingMode = hero->CharacterTargeting.InputTargetType != InputTargetType.Structure,
            TargetType = InputTargetType.Structure,
            PetTargetType = CharacterType.Objective,
        };
        var structure = NextStructure(frame);
        if (Distance(hero, structure) < AttackDistance)
            Attack(hero, ref input);
        else
            Goal = structure->Transform2D.Position;
    }
}

/// <summary>Stays on one spot and attacks whoever comes near.</summary>
internal abstract unsafe class WaitingPlayer(int seat) : ScriptedPlayer(seat)
{
    private const int Leash = 6;

    protected abstract FPVector2 ChooseSpot(Frame frame, Character* hero);

    protected sealed override void Decide(Frame frame, Character* hero, ref Input input)
    {
        var spot = ChooseSpot(frame, hero);
        var enemy = frame.GetCharacter(TargetingHelper.GetTarget(frame, hero));
        var isHome = FPVector2.Distance(hero->Transform2D.Position, spot) < Leash;
        if (isHome && enemy != null && TargetingHelper.InAttackRange(frame, hero, enemy, hero->CharacterData.BasicAbility.Instance!.GetStatsForLevel(0).Range))
            Attack(hero, ref input);
        else
            Goal = spot;
    }
}

/// <summary>Never leaves the spawn, which heals.</summary>
internal sealed unsafe class StandingPlayer(int seat) : WaitingPlayer(seat)
{
    protected override FPVector2 ChooseSpot(Frame frame, Character* hero) =>
        frame.Layout.GetTeamSpawnPoint(hero->CharacterStatus.SpawnNum, hero->CharacterStatus.Team).Position;
}

/// <summary>Lies in wait in the brush beside the middle lane.</summary>
internal sealed unsafe class HidingPlayer(int seat) : WaitingPlayer(seat)
{
    protected override FPVector2 ChooseSpot(Frame frame, Character* hero) =>
        frame.Layout.Brush.Where(static brush => brush.Position.X < 0).MinBy(static brush => FPVector2.Distance(brush.Position, FPVector2.Zero)).Position;
}

/// <summary>Shoots and steps back, whatever comes, on the way to the enemy's structures.</summary>
internal sealed unsafe class KitingPlayer(int seat) : ScriptedPlayer(seat)
{
    private const int StepBack = 6;

    protected override int TicksBetweenDecisions => 10;

    protected override void Decide(Frame frame, Character* hero, ref Input input)
    {
        var enemy = frame.GetCharacter(TargetingHelper.GetTarget(frame, hero));
        if (enemy == null)
            Goal = NextStructure(frame)->Transform2D.Position;
        else if (hero->AbilityStatus.BasicAbilityCooldownTimer <= 0 || enemy->CharacterData.Type() == CharacterType.Objective)
            Attack(hero, ref input);
        else if (!hero->AbilityStatus.AbilityUseLocked)
            Goal = hero->Transform2D.Position + (hero->Transform2D.Position - enemy->Transform2D.Position).Normalized * StepBack;
    }

    protected override FPVector2 Steer(Frame frame, Character* hero, FPVector2 goal) =>
        FPVector2.Distance(hero->Transform2D.Position, goal) <= StepBack ? (goal - hero->Transform2D.Position).Normalized : base.Steer(frame, hero, goal);
}
