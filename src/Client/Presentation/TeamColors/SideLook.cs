using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Colours a team's part of the HUD like its buildings: blue for the player's side, red for the other.</summary>
public sealed class SideLook : Behaviour
{
    public Team team;
    public Graphic[] tinted = [];

    /// <summary>Says whose part it is.</summary>
    public Text? title;

    /// <summary>Moves the part of the player's side to the head of its list.</summary>
    public bool leadsWhenOwn;

    private Team? _shownFor;

    // The player's team is known only once the heroes have their views.
    protected override void OnLateFrame()
    {
        if (_shownFor == ViewHelper.localTeam)
            return;
        _shownFor = ViewHelper.localTeam;
        var isOwn = team == ViewHelper.FriendlyTeam;
        var isNobodys = LockstepGame.ReplayedTeam == Team.None && (ViewHelper.localTeam == Team.None || LockstepGame.WatchingMatch);
        foreach (var graphic in tinted)
            graphic.Color = SidePaint.OfBuildings(team);
        if (title != null)
            title.Value = isNobodys ? $"{team} team" : isOwn ? "Your team" : "Opponents";
        if (leadsWhenOwn && isOwn)
            Transform.SiblingIndex = 0;
    }
}
