using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;
using ZindleTools.UI;
using Button = Thornmaw.Engine.Button;

namespace Thornmaw.Client;

/// <summary>
/// The report after a match: counts up what the player has done, moves the rating, opens the chest and leads home. The server
/// is asked at once, and its answers wait until the report has come to them.
/// </summary>
public sealed partial class SituationReportView : View
{
    private const int PointsPerScore = 1000;

    /// <summary>Seconds from the match's end; the outro and the banner come first.</summary>
    public float sitRepShowDelay = 3;

    /// <summary>Seconds to wait for the server's part of the report, before the buttons that leave it show anyway.</summary>
    public float answerPatience = 10;

    /// <summary>Seconds until a server that could not store the match is asked again.</summary>
    public float stuckServerPause = 3;

    public float fadeInDuration = 0.5f;
    public Curve fadeCurve = Curve.Parse("0 0, 1 1");

    public MatchRoom room = null!;
    public CanvasGroup sitRepCanvasGroup = null!;
    public CanvasGroup MVPCanvasGroup = null!;

    /// <summary>Seen while the report waits for the server.</summary>
    public CanvasGroup LoadingCanvasGroup = null!;

    public SceneObject[] victoryObjects = [];
    public SceneObject[] defeatObjects = [];
    public LiveFigure hero = null!;

    /// <summary>Kills, assists and objectives.</summary>
    public InterpelatedTextCounter[] textCounters = [];

    public InterpelatedTextCounter scoreCounter = null!;

    /// <summary>The page of the player's figures and the chest. The other, <see cref="statsPage"/>, is the scoreboard.</summary>
    public CanvasGroup summaryPage = null!;

    public RectTransform statsPage = null!;
    public ScoreboardManager scoreboard = null!;
    public Button sitRepButton = null!;
    public Button statsButton = null!;
    public Button _continueButton = null!;

    /// <summary>Buttons that lead elsewhere. They appear late, so that nobody who presses on hits one by accident.</summary>
    public SceneObject more = null!;

    private Routine? _reportRoutine;
    private bool _isServerStuck;

    [Inject] public MatchMakingService MatchMakingService { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public ServerConnection ServerConnection { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;

    /// <summary>The result as it was sent to the server; null for a match that doesn't count.</summary>
    public MatchStats? m_matchStats { get; private set; }

    /// <summary>Wired to the end of the match. Only the first call has an effect.</summary>
    public void HandleGameEnded(EventOnGameEnded ended)
    {
        // A mission ends with a panel of its own.
        if (_reportRoutine == null && LockstepGame.RuntimeConfig is not { isCampaignEnabled: true })
            StartRoutine(EndGameRoutine(ended.WinningTeam), out _reportRoutine);
    }

    /// <summary>Kills, assists and objectives of the player's own hero, and the score for them.</summary>
    public static unsafe int[] LoadSitRep(out int score)
    {
        var own = ViewHelper.GetLocalLockstepCharacter();
        var stats = own == null ? default : own->CharacterStatus.Stats;
        score = stats.Assists + 2 * stats.Kills + 5 * stats.ObjectivesDestroyed;
        return [stats.Kills, stats.Assists, stats.ObjectivesDestroyed];
    }

    /// <summary>Whether nobody in the team has done better. Unlike on the scoreboard, there may be several MVPs.</summary>
    public static unsafe bool IsPlayerMVP()
    {
        var own = ViewHelper.GetLocalLockstepCharacter();
        if (own == null)
            return false;
        var characters = LockstepGame.Frame!.GetAllCharacters();
        while (characters.Next())
        {
            var mate = characters.Current;
            if (mate->CharacterData is HeroData && mate->CharacterStatus.Team == own->CharacterStatus.Team
                && PlayerMatchStats.MVPScoreOf(mate) > PlayerMatchStats.MVPScoreOf(own))
                return false;
        }
        return true;
    }

    /// <summary>Wired to the two buttons that turn the page.</summary>
    public void ShowStatistics(bool shown) => scoreboard.SetOn(shown);

    protected override void OnLateFrame()
    {
        if (!sitRepCanvasGroup.SceneObject.ActiveSelf)
            return;
        if (Devices.Player(0).ButtonDown("Scoreboard") && !EventSystem.IsModal)
            ShowStatistics(!scoreboard.on);
        summaryPage.Alpha = scoreboard.on ? 0 : 1;
        (sitRepButton.Interactable, statsButton.Interactable) = (scoreboard.on, !scoreboard.on);
    }

    protected override void OnDisabled()
    {
        if (m_matchStats != null)
            ChestAnimator.HideChest();
        base.OnDisabled();
    }

    private IEnumerator EndGameRoutine(Team winner)
    {
        var hasWon = winner == ViewHelper.localTeam;
        // After a rejoin the match may end before the scene has its services.
        while (PlayerAccountData is null)
            yield return null;
        if (room.IsCounted)
            AskServer(winner);
        yield return Wait.Seconds(sitRepShowDelay);
        if (LockstepGame.IsReplay)
        {
            _continueButton.OnClick.Invoke();
            yield break;
        }

        Open(hasWon);
        yield return FadeIn(sitRepCanvasGroup);
        if (!LockstepGame.WatchingMatch)
            yield return CountUp();
        if (m_matchStats != null)
        {
            yield return AwaitAnswers();
            yield return AnimatePromotion();
            yield return AnimateRewards();
        }
        ShowStatistics(true);
        sitRepButton.SceneObject.SetActive(!LockstepGame.WatchingMatch);
        statsButton.SceneObject.SetActive(!LockstepGame.WatchingMatch);
        ShowWaysOut();
    }

    private void AskServer(Team winner)
    {
        m_matchStats = MatchStats.GetMatchStats(winner, room);
        TelemetryService.WritePlayerEvent(
            "MatchStatsReported", new Dictionary<string, object?> { ["MatchStats"] = m_matchStats, ["GameId"] = MatchMakingService.GameId });
        ProcessRankXP(m_matchStats);
        GetMatchRewards(m_matchStats);
    }

    /// <summary>
    /// Sends a request, and repeats it if the connection was lost or the server could not store the match. That is safe: the
    /// server gives the same answer again, and pays nothing twice.
    /// </summary>
    /// <param name="asker">The request is repeated only while this lives. Null stands for the report.</param>
    internal Promise<T?> Ask<T>(Func<Promise<T?>> ask, Behaviour? asker = null) where T : class
    {
        asker ??= this;
        var answer = new Promise<T?>("Report");
        AskOnce();
        return answer;

        void AskOnce() => ask().Done(answer.Resolve, failure =>
        {
            _isServerStuck = failure.Code() == ServiceError.NotKept;
            if (!_isServerStuck && failure.Code() is not (ServiceError.ConnectionLost or ServiceError.NotSignedIn))
                answer.Reject(failure);
            else if (asker.IsAlive())
                asker.StartRoutine(AskAgain());
        });

        IEnumerator AskAgain()
        {
            yield return _isServerStuck ? Wait.Seconds(stuckServerPause) : null;
            while (!ServerConnection.IsSignedIn)
                yield return null;
            AskOnce();
        }
    }

    private IEnumerator AwaitAnswers()
    {
        for (var waited = 0f; !promote_Ready || !rewards_Ready; waited += Clock.SmoothFrameTime)
        {
            var isCutOff = !ServerConnection.IsSignedIn;
            LoadingCanvasGroup.SceneObject.SetActive(!isCutOff && !_isServerStuck);
            lineCutNotice.SetActive(isCutOff);
            serverStuckNotice.SetActive(!isCutOff && _isServerStuck);
            if (waited > answerPatience)
                ShowWaysOut();
            yield return null;
        }
        LoadingCanvasGroup.SceneObject.SetActive(false);
        lineCutNotice.SetActive(false);
        serverStuckNotice.SetActive(false);
    }

    private void Open(bool hasWon)
    {
        foreach (var shown in hasWon ? victoryObjects : defeatObjects)
            shown.SetActive(true);
        scoreboard.Transform.SetParent(statsPage, keepWorldPlace: false);
        ((RectTransform)scoreboard.Transform).AnchoredPosition = default;
        scoreboard.SetOn(LockstepGame.WatchingMatch);
        sitRepCanvasGroup.SceneObject.SetActive(true);

        // A spectator has no hero, and is shown one of the winners.
        var figure = ViewHelper.localPlayerView.OrNothing() ?? scoreboard.WinningMVP?.view;
        hero.Show(figure.OrNothing()?.SkinDataAsset);
        hero.Play(hasWon || LockstepGame.WatchingMatch ? "Win" : "Lose");
        if (m_matchStats == null)
            return;
        ShowRankBefore();
        ShowChest(hasWon);
    }

    private IEnumerator CountUp()
    {
        var figures = LoadSitRep(out var score);
        foreach (var (counter, figure) in textCounters.Zip(figures).Append((scoreCounter, score * PointsPerScore)))
        {
            counter.SetTargetValue(figure);
            while (counter.IsAnimating)
                yield return null;
        }
        if (!IsPlayerMVP())
            yield break;
        Log.Information("[MVP BUG LOGGING] Turning on the sitrep (not stats) MVP sticker...");
        MVPCanvasGroup.SceneObject.SetActive(true);
    }

    private void ShowWaysOut()
    {
        if (_continueButton.SceneObject.ActiveSelf)
            return;
        more.SetActive(true);
        _continueButton.SceneObject.SetActive(true);
        _continueButton.Select();
    }

    private IEnumerator FadeIn(CanvasGroup group) => Over(fadeInDuration, part => group.Alpha = fadeCurve.Evaluate(part));

    /// <summary>Calls back once a frame with the part of the time that has passed, from 0 to exactly 1.</summary>
    private static IEnumerator Over(float seconds, Action<float> show)
    {
        for (var passed = 0f; passed < seconds; passed += Clock.SmoothFrameTime)
        {
            show(passed / seconds);
            yield return null;
        }
        show(1);
    }
}
