using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The level and upgrades of a bot's profile.</summary>
public readonly record struct AIProfileStats(int level, PlayerStats? stats);

/// <summary>Makes up profiles for a room's bots that suit the levels of its players. The start of a match uses stat modifiers instead.</summary>
public static class AILobbyHelper
{
    private const int TeamSize = 3;

    public static AIProfileStats[][] GetAiProfileStats(RelayRoom room)
    {
        return CalculateLobbyAiStats([Levels(RelayTeam.Red), Levels(RelayTeam.Blue)], Levels(RelayTeam.None).FirstOrDefault());

        int[] Levels(RelayTeam team) =>
            [.. room.Players.Where(player => player.Team == team).Select(static player => player.GetProperty<int>(PlayerKeys.Level))];
    }

    /// <param name="otherwise">The level to go by when no team has any.</param>
    /// <returns>Three entries for each team, filled from the place of its last player on.</returns>
    public static AIProfileStats[][] CalculateLobbyAiStats(int[][] teams, int otherwise)
    {
        var stronger = teams[0].Sum() > teams[1].Sum() ? teams[0] : teams[1];
        var level = stronger.Sum() == 0 ? otherwise : stronger.Sum() / stronger.Length;
        return [.. teams.Select(team => Enumerable.Range(0, TeamSize).Select(place => place >= team.Length - 1 ? Profile(level) : default).ToArray())];
    }

    private static AIProfileStats Profile(int level)
    {
        return level switch
        {
            1 => new(1, new() { Attack = -20, Health = -50, Speed = -15 }),
            2 => new(1, new() { Attack = Dice.Range(-15, 5), Health = Dice.Range(-15, 5), Speed = Dice.Range(0, 5) }),
            _ => new(level, new() { Armor = Draw(), Attack = Draw(), Health = Draw(), Speed = Draw() }),
        };

        int Draw() => Dice.Range(5 * level - 5, 5 * level);
    }
}
