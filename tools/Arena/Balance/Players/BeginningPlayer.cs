using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>
/// Plays like somebody in the first match: decides every two seconds, and does one thing at a time. Stays near a friend, as
/// the first hint says, attacks what it meets, and goes home nearly too late. Beside a friend it attacks the enemy's
/// structures.
/// </summary>
internal sealed unsafe class BeginningPlayer(int seat) : ScriptedPlayer(seat)
{
    private const int Near = 12;
    private const int Beside = 8;

    private static readonly FP NearlyDead = FP.One / 4;
    private static readonly FP NearlyWhole = FP.Parse("0.9");

    private bool _isGoingHome;
    private int _decisions;

    protected override int TicksBetweenDecisions => 2 * MatchRun.TicksPerSecond;

    protected override void Decide(Frame frame, Character* hero, ref Input input)
    {
        var health = hero->CharacterStatus.Health / hero->CharacterData.MaxHealth(frame, hero);
        _isGoingHome = health < (_isGoingHome ? NearlyWhole : NearlyDead);
        var enemy = frame.GetCharacter(TargetingHelper.GetTarget(frame, hero));
        if (_isGoingHome)
            Goal = frame.Layout.GetTeamSpawnPoint(hero->CharacterStatus.SpawnNum, hero->CharacterStatus.Team).Position;
        else if (enemy == null || Distance(hero, enemy) > Near)
            Goal = WhereToGo(frame, hero);
        else if (hero->IsAutoAttacking && !hero->Target.IsNull)
            TrySpecial(hero, enemy, ref input);
        else
            Attack(hero, ref input);
    }

    private static FPVector2 WhereToGo(Frame frame, Character* hero)
    {
        var friend = NearestFriend(frame, hero);
        // Three beginners who only followed each other would never leave home.
        return (friend != null && Distance(hero, friend) > Beside ? friend : NextStructure(frame))->Transform2D.Position;
    }

    private static Character* NearestFriend(Frame frame, Character* hero)
    {
        Character* nearest = null;
        foreach (var seat in frame.Global->GameController.AllPlayers)
        {
            var other = frame.GetCharacter(seat);
            if (other != null && other != hero && other->CharacterStatus.Team == hero->CharacterStatus.Team && !other->CharacterStatus.IsDead
                && (nearest == null || Distance(hero, other) < Distance(hero, nearest)))
                nearest = other;
        }
        return nearest;
    }

    /// <summary>Tries one special after the other, ready or not.</summary>
    private void TrySpecial(Character* hero, Character* enemy, ref Input input)
    {
        input.AbilityAim = (enemy->Transform2D.Position - hero->Transform2D.Position) / Near;
        if (_decisions++ % 2 == 0)
            input.Ability1 = true;
        else
            input.Ability2 = true;
    }
}
