using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>One team on the scoreboard of a past match. As in the match, the player's own is the upper and blue one.</summary>
public sealed class PastTeamView : Behaviour
{
    public ScoreboardPlayer[] Rows = [];
    public Text Title = null!;
    public Graphic Band = null!;
    public SceneObject WinnerMark = null!;

    public void Show(List<Stats> seats, bool hasWon, string? playerId)
    {
        var isOwn = seats.Exists(seat => seat.BackendId == playerId);
        (Title.Value, Band.Color) = (isOwn ? "Your team" : "Opponents", Theme.Current.Color(isOwn ? "Blue" : "Red"));
        WinnerMark.SetActive(hasWon);
        if (isOwn)
            Transform.SiblingIndex = 0;
        foreach (var (index, row) in Rows.Index())
        {
            if (index < seats.Count)
                row.SetUp(seats[index], seats[index].BackendId == playerId);
            else
                row.Off();
        }
    }
}
