using Corvane.AssetBundles;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>
/// The loading screen of a match: a card with its own bar for each player, a bar for the whole, and tips that take turns.
/// As in the match, the player's own team is the blue one.
/// </summary>
public sealed class LoadingUIScreen : LoadingScreenClass
{
    private const int TipsInARow = 3;

    /// <summary>How far a player's bar may run ahead of the last report, so that it doesn't stand still until the next.</summary>
    private const float Lead = 0.1f;

    public SceneObject? Content;
    public Image? Background;

    /// <summary>Shows the loading screen that the player has equipped, behind the tier's <see cref="Background"/>.</summary>
    public Image? ChosenPicture;

    public SceneObject? LeftBarContainer;
    public SceneObject? RightBarContainer;

    /// <summary>Shown between the teams.</summary>
    public SceneObject? Versus;

    /// <summary>Shown in place of the teams.</summary>
    public SceneObject? Emblem;

    public List<HeroLayoutCard> RedTeamCards = [];
    public List<HeroLayoutCard> BlueTeamCards = [];
    public Slider? OverallProgressBar;
    public Text? TipText;
    public Sprite? defaultLoadingScreen;

    /// <summary>How much of a player's bar fills in a second, at most.</summary>
    public float SliderSpeed = 0.2f;

    public float OverallSliderSpeed = 0.5f;

    /// <summary>Seconds that a tip stays.</summary>
    public float TipTimerMax = 4;

    private readonly List<(int Actor, HeroLayoutCard Card)> _loaderPlayerCards = [];
    private readonly Dictionary<Slider, float> _targets = [];
    private readonly Queue<string> _tipsToProcess = [];
    private ProfileStatBoosts[] unmoddedRuntimePlayers = [];
    private float _tipTimer;

    [Inject] public TitleData TitleData { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public Shop Shop { get; set; } = null!;
    [Inject] public GamePlayConfig GamePlayConfig { get; set; } = null!;
    [Inject] public LockstepGameService LockstepGameService { get; set; } = null!;

    private static int LocalActor => MatchServices.Relay?.LocalPlayer.ActorNumber ?? -1;

    [PostConstruct]
    public void FollowMatchStarts()
    {
        Listen(GamePlayConfig.OnPlayerProgessUpdate, ReceivePlayerPercent, Until.Destroyed);
        Listen(GamePlayConfig.OnPlayerReady, SetPlayerReady, Until.Destroyed);
        Listen(LockstepGameService.BeforeModifyStats, OnBeforeLockstepModifyStats, Until.Destroyed);
    }

    public override void Show(RuntimeConfig? config)
    {
        ShowLimited();
        if (config != null)
            SetPlayers(config);
    }

    /// <summary>Shows the screen without any players.</summary>
    public void ShowLimited()
    {
        _targets.Clear();
        _loaderPlayerCards.Clear();
        (OverallProgressBar!.MaxValue, OverallProgressBar.Value) = (1, 0);
        Background!.Sprite = ResourceLoaderService.Load<Sprite>($"art/loading/ls_T{PlayerAccountData.Tier}_Objectives") ?? defaultLoadingScreen;
        if (Shop.FindItem(PlayerAccountData.LoadoutConfig.First(LoadoutConfig.LoadingScreen)?.ItemId).LoadPicture() is { } chosen)
            ChosenPicture?.Sprite = chosen;
        ShowTeams(false);
        if (Content!.ActiveSelf)
            return;
        Content.SetActive(true);
        SetTipText("Loading...");
    }

    public override void Hide()
    {
        Content!.SetActive(false);
        // These pictures are as large as the screen, and would stay in memory during the whole match.
        Background?.Sprite?.FreePixels();
        ChosenPicture?.Sprite?.FreePixels();
        unmoddedRuntimePlayers = [];
    }

    public override void SetPlayers(RuntimeConfig config)
    {
        ShowTeams(true);
        try
        {
            PopulateRunTimeConfig(config);
        }
        catch (Exception error)
        {
            // The match can start without the cards.
            ShowTeams(false);
            Log.Error($"PopulateRunTimeConfigError caught by LoadingUIScreen! See Backend for more details. Message: {error.Message}");
            TelemetryService.Instance?.WritePlayerEvent(
                "PopulateRunTimeConfigError", new Dictionary<string, object?> { ["error"] = error.Message, ["errorStack"] = error.StackTrace });
        }
    }

    public override void SetPlayerReady(int player)
    {
        foreach (var card in CardsOf(player))
        {
            card.IsReady = true;
            card.ProgressBar!.Value = 1;
            _targets.Remove(card.ProgressBar);
        }
    }

    public void ReceivePlayerPercent(int actorNumber, float progress)
    {
        foreach (var card in CardsOf(actorNumber).Where(static card => !card.IsReady))
            _targets[card.ProgressBar!] = progress > 0 ? progress + Lead : progress;
    }

    public override void SetTipText(string message)
    {
        (TipText!.Value, _tipTimer) = (message, 0);
        _tipsToProcess.Clear();
        foreach (var tip in LoadingTipsBehaviour.TipsFor(PlayerAccountData, TitleData)?.Shuffle().Take(TipsInARow) ?? [])
            _tipsToProcess.Enqueue(tip);
    }

    public override void SetOverallProgress(float progress) => _targets[OverallProgressBar!] = progress;

    public override void SetOverallProgressBarMax(float max) => OverallProgressBar!.MaxValue = max;

    protected override void OnFrame()
    {
        if (!Content!.ActiveInHierarchy)
            return;
        foreach (var (bar, target) in _targets)
            bar.Value = Blend.MoveTowards(bar.Value, target, (bar == OverallProgressBar ? OverallSliderSpeed : SliderSpeed) * Clock.UnscaledFrameTime);
        _tipTimer += Clock.UnscaledFrameTime;
        if (_tipTimer < TipTimerMax)
            return;
        _tipTimer = 0;
        if (_tipsToProcess.TryDequeue(out var next))
            TipText!.Value = next;
    }

    private void OnBeforeLockstepModifyStats(RuntimePlayer?[] humans, RuntimePlayer?[] bots) =>
        unmoddedRuntimePlayers = [.. humans.Concat(bots).OfType<RuntimePlayer>().Select(static player => player.ProfileStatBoosts)];

    private void PopulateRunTimeConfig(RuntimeConfig config)
    {
        _loaderPlayerCards.Clear();
        var seats = (config.aiPlayers ?? []).Index().Where(static seat => seat.Item is { PlayerType: PlayerType.Competitor }).ToArray();
        var ownTeam = seats.FirstOrDefault(seat => IsOwn(seat.Index, seat.Item)).Item?.Team ?? Team.Blue;
        Fill(BlueTeamCards, [.. seats.Where(seat => seat.Item.Team == ownTeam)]);
        Fill(RedTeamCards, [.. seats.Where(seat => seat.Item.Team != ownTeam)]);

        void Fill(List<HeroLayoutCard> cards, (int Index, RuntimePlayer Item)[] team)
        {
            foreach (var (card, (seat, player)) in cards.Zip(team))
            {
                card.SceneObject.SetActive(true);
                card.LoadToUI(player, seat < unmoddedRuntimePlayers.Length ? unmoddedRuntimePlayers[seat] : player.ProfileStatBoosts);
                if (!config.HasKillstreaks)
                    card.killstreakLoader?.LoadToUI(null);
                card.Selected?.SetActive(IsOwn(seat, player));
                // The cards of bots, and all cards of a replay, show the progress of the local player.
                _loaderPlayerCards.Add((player.actorID > 0 && config.Replay == null ? player.actorID : LocalActor, card));
            }
            foreach (var card in cards.Skip(team.Length))
                card.SceneObject.SetActive(false);
        }

        bool IsOwn(int seat, RuntimePlayer player) =>
            config.Replay is DeterministicReplayProvider replay ? seat == replay.OwnSeat : player.actorID > 0 && player.actorID == LocalActor;
    }

    private IEnumerable<HeroLayoutCard> CardsOf(int actor) => _loaderPlayerCards.Where(seat => seat.Actor == actor).Select(static seat => seat.Card);

    private void ShowTeams(bool visible)
    {
        LeftBarContainer!.SetActive(visible);
        RightBarContainer!.SetActive(visible);
        Versus?.SetActive(visible);
        Emblem?.SetActive(!visible);
    }
}
