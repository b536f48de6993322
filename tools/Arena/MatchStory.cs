using Thornmaw.Simulation;

namespace Thornmaw.Arena;

/// <summary>Follows a match and tells it in numbers: what fell when, and what each hero did.</summary>
internal sealed unsafe class MatchStory
{
    private readonly Deeds[] _heroes = new Deeds[GameController.AllPlayersSize];

    private struct Deeds
    {
        public int Specials;
        public int Upgrades;

        /// <summary>How often the hero came home with less than half of its health.</summary>
        public int Retreats;
        public bool IsHome;
    }

    /// <summary>Call it after every tick.</summary>
    public void Watch(Frame frame)
    {
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
        {
            switch (raised)
            {
                case EventOnShieldGenDestroyed fallen:
                    Tell(frame, $"{fallen.Team}'s generator falls");
                    break;
                case EventOnGateDestroyed fallen:
                    Tell(frame, $"a gate of {fallen.Team} falls");
                    break;
                case EventOnNexusDestroyed fallen:
                    Tell(frame, $"{fallen.Team}'s nexus falls");
                    break;
                case EventOnCampCaptured captured when frame.GetCamp(captured.Camp)->CampData is BossCamp:
                    Tell(frame, $"{frame.GetCharacter(captured.killer)->CharacterStatus.Team} tames the boss");
                    break;
                case EventOnAbilityUsed used when IsSpecial(frame, used):
                    Of(frame, used.Character).Specials++;
                    break;
                case EventOnCharacterAppliedUpgrade upgrade:
                    Of(frame, upgrade.Character).Upgrades++;
                    break;
            }
        }

        for (var seat = 0; seat < _heroes.Length; seat++)
            CountRetreat(frame, ref _heroes[seat], seat);
    }

    public void Summarise(Frame frame)
    {
        Console.WriteLine(
            $"{"hero",-22}{"level",6}{"kills",6}{"deaths",7}{"assists",8}{"camps",6}{"structures",11}{"damage",8}{"specials",9}{"upgrades",9}{"retreats",9}");
        for (var seat = 0; seat < _heroes.Length; seat++)
        {
            var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]);
            if (hero == null)
                continue;
            var stats = hero->CharacterStatus.Stats;
            var deeds = _heroes[seat];
            Console.WriteLine(
                $"{hero->CharacterStatus.Team + " " + hero->CharacterData.Name,-22}{stats.Level,6}{stats.Kills,6}{stats.Deaths,7}"
                + $"{stats.Assists,8}{stats.CampsDefeated,6}{stats.ObjectivesDestroyed,11}{(int)stats.DamageDone,8}"
                + $"{deeds.Specials,9}{deeds.Upgrades,9}{deeds.Retreats,9}");
        }
    }

    private void CountRetreat(Frame frame, ref Deeds deeds, int seat)
    {
        var hero = frame.GetCharacter(frame.Global->GameController.AllPlayers[seat]);
        if (hero == null)
            return;
        var isHome = hero->CharacterStatus.InHealZone && !hero->CharacterStatus.IsDead;
        if (isHome && !deeds.IsHome && hero->CharacterStatus.Health * 2 < hero->CharacterData.MaxHealth(frame, hero))
            deeds.Retreats++;
        deeds.IsHome = isHome;
    }

    private ref Deeds Of(Frame frame, EntityRefCharacter character)
    {
        for (var seat = 0; seat < _heroes.Length; seat++)
        {
            if (frame.Global->GameController.AllPlayers[seat].Ref.Equals(character))
                return ref _heroes[seat];
        }

        return ref _heroes[^1];
    }

    private static bool IsSpecial(Frame frame, EventOnAbilityUsed used) =>
        frame.GetCharacter(used.Character) is var user && user != null
        && user->CharacterData is HeroData hero
        && hero.SpecialAbilities.Any(special => special.Guid == used.Ability.Asset?.Guid);

    private static void Tell(Frame frame, string what) =>
        Console.WriteLine($"{TimeSpan.FromSeconds((double)frame.Global->GameController.GameTimer):mm\\:ss}    {what}");
}
