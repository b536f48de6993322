using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// The loading screen of a match: a card with its own bar for each player, a bar for the whole, and tips that take turns.
/// </summary>
public sealed class LoadingUIScreen : LoadingScreenClass
{
    private const int TipsInARow = 3;

    public SceneObject? Content;
    public Image? Background;
    public SceneObject? LeftBarContainer;
    public SceneObject? RightBarContainer;
    public List<PlayerLoadingCardView> RedTeamCards = [];
    public List<PlayerLoadingCardView> BlueTeamCards = [];
    public Slider? OverallProgressBar;
    public Text? TipText;
    public Sprite? defaultLoadingScreen;

    /// <summary>How much of a player's bar fills in a second, at most.</summary>
    public float SliderSpeed = 0.2f;

    public float OverallSliderSpeed = 0.5f;

    /// <summary>Seconds that a tip stays.</summary>
    public float TipTimerMax = 4;

    [Stored] private List<string> _loadingTips = [];
    private readonly List<LoaderPlayerCard> _loaderPlayerCards = [];
    private readonly Dictionary<Slider, float> _targets = [];
    private readonly Queue<string> _tipsToProcess = [];
    private float _tipTimer;

    /// <summary>The card of a seat.</summary>
    private sealed record LoaderPlayerCard(int Id, bool IsBot, PlayerLoadingCardView Card);

    public override void Show(RuntimeConfig? config)
    {
        _targets.Clear();
        OverallProgressBar!.MaxValue = 1;
        OverallProgressBar.Value = 0;
        Background!.Sprite = defaultLoadingScreen;
        ShowBars(false);
        Content!.SetActive(true);
        if (config is not null)
            SetPlayers(config);
    }

    public void ShowLimited() => Show(null);

    public override void Hide() => Content!.SetActive(false);

    public override void SetPlayers(RuntimeConfig config)
    {
        ShowBars(true);
        _loaderPlayerCards.Clear();
        var (red, blue) = (0, 0);
        var seats = config.aiPlayers ?? config.Players ?? [];
        for (var seat = 0; seat < seats.Length; seat++)
        {
            if (seats[seat] is not { PlayerType: PlayerType.Competitor } player)
                continue;
            var cards = player.Team == Team.Blue ? BlueTeamCards : RedTeamCards;
            var next = player.Team == Team.Blue ? blue++ : red++;
            if (next >= cards.Count)
                continue;
            Fill(cards[next].playerLoadElement, player);
            _loaderPlayerCards.Add(new(seat, player.actorID < 1, cards[next]));
        }
        for (; red < RedTeamCards.Count; red++)
            RedTeamCards[red].playerLoadElement.Container?.SetActive(false);
        for (; blue < BlueTeamCards.Count; blue++)
            BlueTeamCards[blue].playerLoadElement.Container?.SetActive(false);
    }

    public override void SetPlayerReady(int player) => ReceivePlayerPercent(player, 1);

    /// <summary>Bots seem to load together with the player who sits here.</summary>
    public void ReceivePlayerPercent(int actorNumber, float progress)
    {
        // A little ahead, so that the bar does not stand still between two reports.
        var target = progress > 0 ? progress + 0.1f : progress;
        var isLocal = actorNumber == int.Max(MatchServices.Relay?.LocalPlayer.ActorNumber ?? 1, 1);
        foreach (var card in _loaderPlayerCards)
            if (card.Id == actorNumber - 1 || isLocal && card.IsBot)
                _targets[card.Card.playerLoadElement.LoadingSlider!] = target;
    }

    public override void SetTipText(string message)
    {
        TipText!.Value = message;
        _tipTimer = 0;
        _tipsToProcess.Clear();
        var tips = _loadingTips.ToArray();
        Random.Shared.Shuffle(tips);
        foreach (var tip in tips.Take(TipsInARow))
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

    private void ShowBars(bool visible)
    {
        LeftBarContainer!.SetActive(visible);
        RightBarContainer!.SetActive(visible);
    }

    private static void Fill(PlayerLoadingCardView.PlayerLoadElement card, RuntimePlayer player)
    {
        card.Container?.SetActive(true);
        card.LoadingSlider?.SetWithoutNotify(0);
        if (card.PortraitImage != null && Looks.Of<SkinDataAsset>(player.CharacterData.Instance)?.MapSprite_128 is { } portrait)
            card.PortraitImage.Sprite = portrait;
        Write(card.PlayerNameText, player.Username ?? "");
        Write(card.PlayerLevelText, Text(player.ProfileLevel));
        Write(card.HealthLevelText, Text(player.ProfileStatBoosts.HealthMod));
        Write(card.SpeedLevelText, Text(player.ProfileStatBoosts.SpeedMod));
        Write(card.ArmorLevelText, Text(player.ProfileStatBoosts.ArmorMod));
        Write(card.AttackLevelText, Text(player.ProfileStatBoosts.AttackMod));

        static string Text(int number) => number.ToString(System.Globalization.CultureInfo.InvariantCulture);

        static void Write(Text? text, string value)
        {
            if (text is not null)
                text.Value = value;
        }
    }
}
