using System.Collections;
using Thornmaw.Engine;
using Vexil.extensions.injector;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>Gathers the ready claims and the granted rewards of the season, and leads the player through them one by one.</summary>
public sealed partial class MainRewardsScreenMediator : WindowMediator
{
    private const string MenuScene = "Menu";

    private readonly Queue<IActionableReward> _waiting = new();

    // The account keeps its season rewards until the server has heard of the close; they must not come up again meanwhile.
    private readonly HashSet<(int Season, int Level, string Track, string Item)> _takenSeasonRewards = [];

    private RewardContext _context = null!;
    private IActionableReward? _current;
    private Routine? _flow;
    private bool _isLoading;

    static MainRewardsScreenMediator() => GameLoop.WasReset += static () => Instance = null;

    /// <summary>For code that nobody injects.</summary>
    public static MainRewardsScreenMediator? Instance { get; private set; }

    [Inject] public MainRewardsScreenView View { get; set; } = null!;
    [Inject] public RequestClaimsTrackerData ClaimsTrackerData { get; set; } = null!;
    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;
    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public SetRewardScreenVisibleSignal ShowRewardScreenSignal { get; set; } = null!;
    [Inject] public SetRewardChestVisibleSignal ShowChestRewardScreenSignal { get; set; } = null!;
    [Inject] public IChestAnimator ChestAnimator { get; set; } = null!;
    [Inject(ChestCameraContext.IconMapName)] public RewardIconDictionary ChestIconMap { get; set; } = null!;

    public EngineEvent OnCloseRewardScreenEvent { get; } = new();

    public bool ScreenIsVisible { get; private set; }

    /// <summary>The screen is open, or waits for a claim and will be.</summary>
    public bool IsBusy => ScreenIsVisible || _isLoading;

    /// <summary>Takes the queued claims. While the screen is open they follow what it is showing.</summary>
    public void OpenScreen()
    {
        // A load that is running takes the new claims too.
        if (!_isLoading)
            StartRoutine(Load());
    }

    protected override void OnRegister()
    {
        Instance = this;
        _context = new RewardContext(View, ChestAnimator);
        Listen(ShowRewardScreenSignal, OnShowRequested, Until.Destroyed);
        Listen(PlayerAccountData.OnPlayerBattleRewardsChanged, OnSeasonRewardsChanged, Until.Destroyed);
        Listen(View.continueButton.OnClick, OnContinue, Until.Destroyed);
        Scenes.ActiveChanged += OnSceneChanged;
    }

    protected override void OnRemove() => Scenes.ActiveChanged -= OnSceneChanged;

    private void OnShowRequested(bool visible)
    {
        if (visible)
            OpenScreen();
    }

    private void OnSeasonRewardsChanged()
    {
        _takenSeasonRewards.IntersectWith(PlayerAccountData.PlayerBattlePassRewards.Select(KeyOf));
        if (Scenes.Active.Name == MenuScene && PlayerAccountData.PlayerBattlePassRewards.Any())
            OpenScreen();
    }

    private void OnSceneChanged(Scene left, Scene entered)
    {
        if (entered.Name == MenuScene)
        {
            OnSeasonRewardsChanged();
        }
        else if (ScreenIsVisible)
        {
            // The screen must not cover a match that begins. The season's rewards come up again after it.
            _takenSeasonRewards.Clear();
            Hide();
        }
    }

    private IEnumerator Load()
    {
        _isLoading = true;
        var loaded = new List<IActionableReward>();
        if (!ClaimsTrackerData.IsEmpty)
        {
            ShowChestRewardScreenSignal.Dispatch(true);
            while (!ClaimsTrackerData.IsEmpty)
            {
                var taking = ClaimsTrackerData.MissionRewardClaims.TryDequeue(out var mission)
                    ? Take(mission, "Tier", () => loaded.Add(new TierReward(mission, ChestIconMap)))
                    : TakeChest(ClaimsTrackerData.RewardChestClaims.Dequeue(), loaded);
                while (taking.MoveNext())
                    yield return null;
            }
            ShowChestRewardScreenSignal.Dispatch(false);
        }

        // Items get their names and pictures from the catalogue, which has come when the account has.
        while (PlayerAccountData.PromiseLoaded.IsPending)
            yield return null;
        _isLoading = false;
        foreach (var entry in loaded)
            Add(entry);
        AddSeasonRewards();
        if (_waiting.Count > 0 && !ScreenIsVisible)
            Show();
        if (!ClaimsTrackerData.IsEmpty)
            OpenScreen();
    }

    private static IEnumerator TakeChest(RewardChestClaim claim, List<IActionableReward> loaded) => Take(claim, "Chest", () =>
    {
        if (string.IsNullOrEmpty(claim.Annotation))
            Log.Warning("No claim annotation specified; using default annotation.");
        loaded.Add(new ChestReward(claim));
    });

    private static IEnumerator Take<T>(Claim<T> claim, string kind, Action whenReady)
    {
        while (claim.State == ClaimState.Pending)
            yield return null;
        if (claim.State == ClaimState.Ready)
            whenReady();
        else
            Log.Information($"{kind} Reward Claim has Failed\n{claim.FailMessage}");
    }

    private void AddSeasonRewards()
    {
        if (Scenes.Active.Name != MenuScene)
            return;
        foreach (var reward in PlayerAccountData.PlayerBattlePassRewards)
        {
            if (_takenSeasonRewards.Add(KeyOf(reward)))
                Add(new SeasonReward(reward));
        }
    }

    private void Add(IActionableReward entry)
    {
        _waiting.Enqueue(entry);
        _context.RewardCount += entry.Count;
        if (ScreenIsVisible && _current is null)
            View.Prompt("Continue");
    }

    private void Show()
    {
        ScreenIsVisible = true;
        View.Content!.SetActive(true);
        this.RestartCoroutine(Flow(), ref _flow);
    }

    private IEnumerator Flow()
    {
        do
        {
            while (_waiting.TryDequeue(out _current))
            {
                View.Prompt("Continue");
                for (var reveal = _current.Reveal(_context); reveal.MoveNext();)
                    yield return null;
                if (_waiting.Count > 0)
                {
                    for (var pause = _context.WaitOrSkip(_current.SecondsBeforeNext); pause.MoveNext();)
                        yield return null;
                }
                else if (_current is SeasonReward && !_isLoading)
                {
                    Close();
                    yield break;
                }
            }
            View.Prompt("Close");
            for (var press = _context.WaitOrSkip(float.PositiveInfinity); press.MoveNext();)
                yield return null;
        }
        while (_waiting.Count > 0);
        Close();
    }

    private void OnContinue()
    {
        _context.WasPressed = true;
        View.rewardSound.Play();
    }

    private void Close()
    {
        // Rewards that have come while a claim was awaited, or during a match, have not been seen yet.
        if (PlayerAccountData.PlayerBattlePassRewards.All(reward => _takenSeasonRewards.Contains(KeyOf(reward))))
            RealtimeDatabaseService.ClearPlayerBattlePassRewards();
        Hide();
    }

    private void Hide()
    {
        this.TryStopCoroutine(ref _flow);
        _waiting.Clear();
        _current = null;
        _context.Clear();
        View.Content!.SetActive(false);
        ScreenIsVisible = false;
        OnCloseRewardScreenEvent.Invoke();
    }

    private static (int, int, string, string) KeyOf(BattlePassReward reward) =>
        (reward.Season, reward.PassLevel, reward.Type, reward.InPlaceOf ?? reward.ItemID);
}
