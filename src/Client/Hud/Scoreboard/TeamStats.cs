using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>What the heroes of a team have done together.</summary>
public readonly record struct TeamStats(int kills, int camps, int objectives)
{
    public static unsafe TeamStats Of(Frame frame, Team team)
    {
        var (kills, camps, objectives) = (0, 0, 0);
        var characters = frame.GetAllCharacters();
        while (characters.Next())
        {
            var status = &characters.Current->CharacterStatus;
            if (status->Team != team || characters.Current->CharacterData is not HeroData)
                continue;
            kills += status->Stats.Kills;
            camps += status->Stats.CampsDefeated;
            objectives += status->Stats.ObjectivesDestroyed;
        }
        return new(kills, camps, objectives);
    }
}

/// <summary>The labels that show a team's totals.</summary>
[Storable]
public sealed class TeamStatsUI
{
    public Text kills = null!;
    public Text camps = null!;
    public Text objectives = null!;

    private TeamStats? _shown;

    public void Show(TeamStats stats)
    {
        if (_shown == stats)
            return;
        _shown = stats;
        (kills.Value, camps.Value, objectives.Value) = ($"{stats.kills}", $"{stats.camps}", $"{stats.objectives}");
    }
}
