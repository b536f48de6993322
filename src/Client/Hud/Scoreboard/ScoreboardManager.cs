using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The table of all heroes' figures. When the match is over it marks the winners, and the best player of each team.</summary>
public sealed unsafe class ScoreboardManager : Behaviour
{
    public CanvasGroup ScoreboardCanvas = null!;
    public ScoreboardPlayer[] RedTeamPlayers = [];
    public ScoreboardPlayer[] BlueTeamPlayers = [];
    public RectTransform winningMVPIcon = null!;
    public RectTransform losingMvpIcon = null!;
    public RectTransform winnerAsset = null!;
    public RectTransform redTeamWinTransform = null!;
    public RectTransform blueTeamWinTransform = null!;
    public Vector2 MVPIconOffset;

    /// <summary>Hidden while the table is open, which would cover a part of it.</summary>
    public CanvasGroup? covered;

    private int blueTeamCount;
    private int redTeamCount;
    private int winnerMVPIndex = -1;
    private int loserMVPIndex = -1;
    private Team winningTeam;

    public bool on { get; private set; }

    /// <summary>The row of the winners' best player, once the match is over.</summary>
    public ScoreboardPlayer? WinningMVP => (winningTeam == Team.Red ? RedTeamPlayers : BlueTeamPlayers).ElementAtOrDefault(winnerMVPIndex);

    /// <summary>Opens the table, or closes it when it is open.</summary>
    public void Show() => SetOn(!on);

    public void ForceOff() => SetOn(false);

    public void SetOn(bool shown)
    {
        on = shown;
        ScoreboardCanvas.Alpha = shown ? 1 : 0;
        covered.OrNothing()?.Alpha = shown ? 0 : 1;
        if (shown)
            RedrawScoreboard();
    }

    public void RedrawScoreboard()
    {
        foreach (var row in RedTeamPlayers)
            row.UpdateData();
        foreach (var row in BlueTeamPlayers)
            row.UpdateData();
    }

    public void SetMVPsAndWinner(Team winner, int winningIndex, int losingIndex)
    {
        (winningTeam, winnerMVPIndex, loserMVPIndex) = (winner, winningIndex, losingIndex);
        Log.Information($"[MVP BUG LOGGING] Winning team = {winner}, winnerMVPIndex = {winningIndex}, loserMVPIndex = {losingIndex}");
        ShowMVPsAndWinner(true);
    }

    public void ShowMVPsAndWinner(bool show)
    {
        winnerAsset.SceneObject.SetActive(show);
        if (!show)
        {
            winningMVPIcon.SceneObject.SetActive(false);
            losingMvpIcon.SceneObject.SetActive(false);
            return;
        }
        var redWon = winningTeam == Team.Red;
        MoveInto(winnerAsset, redWon ? redTeamWinTransform : blueTeamWinTransform, Vector2.Zero);
        MarkMVP(winningMVPIcon, redWon ? RedTeamPlayers : BlueTeamPlayers, winnerMVPIndex, nameof(winnerMVPIndex), "winning");
        MarkMVP(losingMvpIcon, redWon ? BlueTeamPlayers : RedTeamPlayers, loserMVPIndex, nameof(loserMVPIndex), "losing");
    }

    protected override void OnCreated() => Listen(ViewHelper.OnCharacterAdded, SetupCharacterStats, Until.Destroyed);

    protected override void OnLateFrame()
    {
        if (on)
            RedrawScoreboard();
    }

    private void SetupCharacterStats(CharacterView view)
    {
        if (view is not HeroView hero)
            return;
        var team = LockstepGame.Frame!.GetCharacter(hero.EntityRef)->CharacterStatus.Team;
        if (team == Team.Blue && blueTeamCount < BlueTeamPlayers.Length)
            BlueTeamPlayers[blueTeamCount++].SetUp(hero);
        else if (team == Team.Red && redTeamCount < RedTeamPlayers.Length)
            RedTeamPlayers[redTeamCount++].SetUp(hero);
    }

    private void MarkMVP(RectTransform icon, ScoreboardPlayer[] rows, int index, string indexName, string side)
    {
        if (index < 0 || index >= rows.Length)
            Log.Error($"[MVP BUG LOGGING] {indexName} out of bounds! {indexName} = {index}");
        else if (rows[index].MVPIconParent is { } place)
            MoveInto(icon, place, MVPIconOffset);
        else
            Log.Error($"[MVP BUG LOGGING] MVPDest (scoreboardPlayer.MVPIconParent) is missing for {side} team MVP!");
    }

    private static void MoveInto(RectTransform marker, RectTransform place, Vector2 offset)
    {
        marker.SetParent(place, keepWorldPlace: false);
        marker.AnchoredPosition = offset;
        marker.SceneObject.SetActive(true);
        // The place was inactive so far, to leave its room to the name beside it.
        place.SceneObject.SetActive(true);
    }
}
