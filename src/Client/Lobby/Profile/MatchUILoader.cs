using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;
using Vexil.extensions.signal;
using Team = Thornmaw.Simulation.Team;

namespace Thornmaw.Client;

/// <summary>The player wants to see the scoreboard of a past match.</summary>
public sealed class MatchSelectedSignal : Signal<Match>;

/// <summary>The player wants to watch a past match.</summary>
public sealed class ReplaySelectedSignal : Signal<Match>;

/// <summary>One past match, from the point of view of one player. Every part is optional.</summary>
public sealed class MatchUILoader : View, IuiLoader<Match>
{
    public bool disableOnNull;
    public SkinUILoader? OptionalSkin;
    public Text? OptionalTimestamp;
    public Text? OptionalWinLoseText;
    public Text? OptionalMode;
    public Text? OptionalTier;
    public Text? OptionalKDA;

    /// <summary>Kills, deaths and assists.</summary>
    public Text? OptionalScore;

    /// <summary>A loader of that team's <see cref="Stats"/>, like <see cref="OptionalBlueStats"/>.</summary>
    public Behaviour? OptionalRedStats;
    public Behaviour? OptionalBlueStats;
    public Button? MatchInfoButton;
    public Button? ReplayButton;

    /// <summary>These take the colour of the result.</summary>
    public Graphic[] Tinted = [];

    public Color VictoryColor = Color.White;
    public Color DefeatColor = Color.White;
    public string BlueTeamVictoryText = "Blue won";
    public string RedTeamVictoryText = "Red won";
    public string TeamTieText = "Draw";
    public string TeamVictoryText = "Victory";
    public string TeamDefeatText = "Defeat";

    private Match? _match;

    [Inject] public MatchSelectedSignal OnMatchSelectedSignal { get; set; } = null!;
    [Inject] public ReplaySelectedSignal OnReplaySelectedSignal { get; set; } = null!;

    public string? PlayerID { get; set; }

    /// <summary>Whether the match of an id can be watched.</summary>
    public Func<string, bool> HasReplay { get; set; } = LockstepGame.ReplayValid;

    /// <summary>When a match ended, by the clock of this machine.</summary>
    public static string TimeOf(Match match) =>
        DateTime.UnixEpoch.AddSeconds(match.TimeStamp).ToLocalTime().ToString("d MMM, HH:mm", CultureInfo.InvariantCulture);

    public void LoadToUI(Match? match)
    {
        _match = match;
        if (!this.ShowFor(match, disableOnNull))
            return;
        OptionalSkin?.LoadToUI(match.skinID);
        OptionalTimestamp?.Value = TimeOf(match);
        OptionalMode?.Value = "Normal";
        OptionalTier?.Value = $"{match.tier}";
        var (blue, red) = (match.BlueStats.Find(IsPlayer), match.RedStats.Find(IsPlayer));
        ShowResult(match, blue, red);
        var own = blue ?? red;
        OptionalKDA?.Value = own is null ? "-" : TotalStats.RatioText(TotalStats.GetKDRatio(own.Kills, own.Deaths, own.Assists));
        OptionalScore?.Value = own is null ? "-" : $"{own.Kills} / {own.Deaths} / {own.Assists}";
        (OptionalRedStats as IuiLoader<IEnumerable<Stats>>)?.LoadToUI(match.RedStats);
        (OptionalBlueStats as IuiLoader<IEnumerable<Stats>>)?.LoadToUI(match.BlueStats);
        ReplayButton?.SceneObject.SetActive(!string.IsNullOrEmpty(match.matchID) && HasReplay(match.matchID));
    }

    protected override void OnInjected()
    {
        if (MatchInfoButton is not null)
            Listen(MatchInfoButton.OnClick, () => OnMatchSelectedSignal.Dispatch(_match!), Until.Destroyed);
        if (ReplayButton is not null)
            Listen(ReplayButton.OnClick, () => OnReplaySelectedSignal.Dispatch(_match!), Until.Destroyed);
    }

    private bool IsPlayer(Stats seat) => seat.BackendId == PlayerID;

    private void ShowResult(Match match, Stats? blue, Stats? red)
    {
        var winner = (Team)match.Winner;
        var hasWon = (winner == Team.Blue && blue is not null) || (winner == Team.Red && red is not null);
        OptionalWinLoseText?.Enabled = blue is null || red is null;
        OptionalWinLoseText?.Value = (blue ?? red, winner) switch
        {
            (not null, _) => hasWon ? TeamVictoryText : TeamDefeatText,
            (_, Team.Blue) => BlueTeamVictoryText,
            (_, Team.Red) => RedTeamVictoryText,
            _ => TeamTieText,
        };
        foreach (var graphic in Tinted)
            graphic.Color = (hasWon ? VictoryColor : DefeatColor).WithAlpha(graphic.Color.A);
    }
}
