using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Measures whether bots do what their team needs: heal at home, defend, shoot from afar, and stay together.</summary>
internal sealed unsafe class HabitWatch
{
    /// <summary>How near to the nexus a hero has to be to defend it.</summary>
    private const int Defending = 20;

    /// <summary>Heroes who are farther away than this take no part in a fight.</summary>
    public const int InFight = 15;

    private readonly bool[] _isMending = new bool[GameController.AllPlayersSize];
    private readonly bool[] _wasDead = new bool[GameController.AllPlayersSize];

    /// <summary>The share of health with which bots left home, if they had come there with less than half.</summary>
    public List<double> HealthAfterRest { get; } = [];

    /// <summary>How far a hero with a ranged attack stood from the hero that it fought.</summary>
    public List<double> ShootingDistances { get; } = [];

    /// <summary>Living heroes of the team, and those near the nexus, added up over the moments in which it was struck.</summary>
    public (long Living, long Near) Defenders { get; private set; }

    /// <summary>All deaths of heroes, those without a friend in the fight, and of these the ones against two or three.</summary>
    public (int All, int Alone, int Outnumbered) Deaths { get; private set; }

    /// <summary>Call it after every tick.</summary>
    public void Watch(Frame frame)
    {
        for (var seat = 0; seat < _isMending.Length; seat++)
        {
            var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]);
            if (hero == null)
                continue;
            WatchRest(frame, hero, ref _isMending[seat]);
            if (hero->CharacterStatus.IsDead && !_wasDead[seat])
                CountDeath(frame, hero);
            _wasDead[seat] = hero->CharacterStatus.IsDead;
        }
        if (frame.Number % MatchRun.TicksPerSecond != 0)
            return;
        foreach (var seat in frame.Global->GameController.AllPlayers)
        {
            var hero = frame.GetCharacter(seat);
            if (hero != null && !hero->CharacterStatus.IsDead)
                WatchFight(frame, hero);
        }
    }

    private void WatchRest(Frame frame, Character* hero, ref bool isMending)
    {
        ref var status = ref hero->CharacterStatus;
        var health = status.Health / hero->CharacterData.MaxHealth(frame, hero);
        if (isMending && !status.InHealZone && !status.IsDead)
            HealthAfterRest.Add((double)health);
        isMending = !status.IsDead && status.InHealZone && (isMending || health < FP.Half);
    }

    private void CountDeath(Frame frame, Character* fallen)
    {
        var (friends, enemies) = (0, 0);
        foreach (var seat in frame.Global->GameController.AllPlayers)
        {
            var hero = frame.GetCharacter(seat);
            if (hero == null || hero->CharacterStatus.IsDead
                || FPVector2.Distance(hero->Transform2D.Position, fallen->Transform2D.Position) > InFight)
                continue;
            if (hero->CharacterStatus.Team == fallen->CharacterStatus.Team)
                friends++;
            else
                enemies++;
        }
        var isAlone = friends == 0;
        Deaths = (Deaths.All + 1, Deaths.Alone + (isAlone ? 1 : 0), Deaths.Outnumbered + (isAlone && enemies > 1 ? 1 : 0));
    }

    private void WatchFight(Frame frame, Character* hero)
    {
        var target = frame.GetCharacter(hero->Target);
        if (target != null && target->CharacterData is HeroData && hero->CharacterData.BasicAbility.Instance is ProjectileAbilityData)
            ShootingDistances.Add((double)FPVector2.Distance(hero->Transform2D.Position, target->Transform2D.Position));

        ref var structures = ref frame.Global->ObjectiveController;
        var nexus = frame.GetCharacter(hero->CharacterStatus.Team == Team.Blue ? structures.BlueNexus : structures.RedNexus);
        if (nexus == null || nexus->AICharacterStatus.LastDamaged.IsNull)
            return;
        var isNear = FPVector2.Distance(hero->Transform2D.Position, nexus->Transform2D.Position) < Defending;
        Defenders = (Defenders.Living + 1, Defenders.Near + (isNear ? 1 : 0));
    }
}
