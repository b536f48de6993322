using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

// Reads a match's figures from its newest frame.
public sealed unsafe partial class MatchStats
{
    public static MatchStats GetMatchStats(Team winner, MatchRoom room)
    {
        var frame = LockstepGame.Frame!;
        var stats = new MatchStats { Winner = (int)winner, MatchLength = (int)frame.Rules.GameDuration };
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var hero = characters.Current;
            if (hero->CharacterData is HeroData && hero->CharacterStatus.Team is Team.Blue or Team.Red)
                (hero->CharacterStatus.Team == Team.Blue ? stats.BlueStats : stats.RedStats).Add(PlayerMatchStats.GetPlayerStats(hero, room));
        }
        return stats;
    }
}

// Reads one hero's figures.
public sealed unsafe partial record PlayerMatchStats
{
    /// <summary>Stands for a seat without a hero.</summary>
    public static PlayerMatchStats NullPlayerStats => new() { DisplayName = "Null Player" };

    /// <summary>A hero that a bot has taken over counts as a bot.</summary>
    public static PlayerMatchStats GetPlayerStats(Character* hero, MatchRoom room)
    {
        if (hero == null)
            return NullPlayerStats;
        var isBot = hero->AICharacterStatus.IsAI;
        var human = isBot ? null : room.MemberIn(hero->Player);
        var stats = &hero->CharacterStatus.Stats;
        var boosts = ProfileStatBoosts.Of(LockstepGame.Frame!, hero);
        ref readonly var level = ref hero->CharacterData.GetStatsForLevel(hero);
        return new()
        {
            BackendId = isBot ? Stats.BotId : human?.BackendId ?? "",
            Assists = stats->Assists,
            Skin = Looks.Of<CharacterDataAsset>(hero->CharacterData)?.Guid ?? "",
            Damage = stats->DamageDone.AsFloat,
            DamageTaken = stats->DamageTaken.AsFloat,
            Deaths = stats->Deaths,
            Kills = stats->Kills,
            Objectives = stats->ObjectivesDestroyed,
            DisplayName = human?.Nickname ?? PlayerNames.Of(hero),
            Level = stats->Level + 1,
            ELO = human?.Rating ?? room.Rating,
            Speed = Boosted(level.Speed.AsFloat, boosts.SpeedMod),
            Health = Boosted(level.MaxHealth.AsFloat, boosts.HealthMod),
            Armor = Boosted(level.Armor.AsFloat, boosts.ArmorMod),
            Attack = Boosted(hero->CharacterData.BasicAbility.Instance?.levelBasedStatsData is [var first, ..] ? first.Damage.AsFloat : 0, boosts.AttackMod),
        };
    }

    public static int MVPScoreOf(Character* hero)
    {
        var stats = &hero->CharacterStatus.Stats;
        return TotalStats.GetMVPRatio(stats->Kills, stats->Deaths, stats->Assists, stats->DamageDone);
    }

    private static float Boosted(float value, int percent) => value + value * percent * 0.01f;
}
