using System.Collections;
using Corvane.Bloomet.Context.SceneService;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;
using Thornmaw.Utilities;
using Vexil.extensions.injector;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>Loads a match behind the loading screen and starts it when all its players have loaded or dropped out.</summary>
public sealed partial class GamePlayConfig : DataAsset
{
    public const string GameplayScene = "GameplayScene";

    /// <summary>The share of the progress for generating bodies, by far the longest step of a first start.</summary>
    private const float BodiesShare = 0.5f;
    private const float LandShare = 0.25f;

    private const int LooksInAFrame = 24;

    /// <summary>The match is shown once its session is no further behind than this.</summary>
    private const double CaughtUpSeconds = 1;
    private const double LongestCatchUpSeconds = 15;

    public string gameplaySceneName = GameplayScene;

    /// <summary>Seconds to wait for the local load, for the other players, and for the match to begin.</summary>
    public float loadingTimeout = 60;

    private RuntimeConfig? m_runtimeConfig;
    private SceneLoadStatus? _land;
    private SceneLoadStatus? status;
    private Routine? _routine;
    private Promise? _loaded;

    [Inject] public ISceneService SceneService { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreen { get; set; } = null!;
    [Inject("CoroutineRunner")] public Behaviour CoroutineTarget { get; set; } = null!;
    [Inject(MatchmakingManagerContextPlugin.ResetBattleTimer)] public IZindleTimer ResetBattleTimer { get; set; } = null!;
    [Inject] public TelemetryService TelemetryService { get; set; } = null!;
    [Inject] public MatchExit MatchExit { get; set; } = null!;
    [Inject] public MessageManager MessageManager { get; set; } = null!;

    /// <summary>Whether the map's land is built, which takes a while. A match that isn't shown can do without.</summary>
    public bool LoadsLand { get; set; } = true;

    /// <summary>True while a match is loading, and while the player returns to the menu after a failure.</summary>
    public bool IsLoading => _loaded is { IsPending: true };

    /// <summary>Empty for a live match.</summary>
    public string ReplayID { get; private set; } = "";

    /// <summary>Raised when the match's scene is open and has its services.</summary>
    public BrakkaAction<RuntimeConfig> OnAllPlayersReady { get; } = new();

    private float LocalProgress =>
        Bodies.Prepared * BodiesShare + (status == null ? 0 : LandShare + status.Progress * (1 - BodiesShare - LandShare));

    /// <summary>Loads the match in place of all open scenes.</summary>
    /// <param name="playerIds">The actor numbers of those to wait for.</param>
    /// <returns>Resolves when the player sees the match. When it is rejected, the player is back in the menu and has been told.</returns>
    public Promise LoadMatch(string targetScene, IEnumerable<int> playerIds, RuntimeConfig config, string replayId = "")
    {
        if (IsLoading)
            return Promise.Rejected(new InvalidOperationException("Another match is being loaded."));
        if (config.GameMode == GameMode.Replay && LockstepReplay.LoadReplay(replayId, ref config) is null)
        {
            ShowProblem("This replay is missing or damaged, or was saved by another version of the game.");
            return Promise.Rejected(new InvalidDataException($"There is no replay of the match '{replayId}' that this version can play."));
        }
        (gameplaySceneName, m_runtimeConfig, ReplayID) = (targetScene, config, replayId);
        var loaded = _loaded = new Promise("Match loading");
        Expect(playerIds);
        if (!config.isCampaignEnabled)
        {
            LoadingScreen.Show(config);
            ShowWhoPlaysAlready();
        }
        LoadingScreen.SetTipText(replayId == "" ? "Starting Game..." : "Starting Replay...");
        ArmTimer();
        CoroutineTarget.StartRoutine(Load(config), out _routine);
        return loaded;
    }

    public void Reset()
    {
        playerSlots.Clear();
        (m_runtimeConfig, ReplayID) = (null, "");
    }

    private IEnumerator Load(RuntimeConfig config)
    {
        // Lets the loading screen be drawn once, so that it is visible during the long frames that follow.
        yield return null;
        yield return WaitUntil(static () => Bodies.Prepared >= 1);
        if (LoadsLand && config.Map.Instance is { } map)
        {
            _land = new(map.Name, SceneLoadMode.Single, allowActivation: true);
            yield return WaitUntil(() => _land.IsLoaded && Objects.Find<Arena>() is not { IsBuilding: true });
        }
        yield return PrepareLooks();
        status = new(gameplaySceneName, _land == null ? SceneLoadMode.Single : SceneLoadMode.Additive, allowActivation: false);
        yield return WaitUntil(() => status.IsLoaded);
        SendLoaded();
        // From here on, the other players have their own time limit, after which the match starts without them. A match that runs
        // already doesn't wait for anybody.
        ResetBattleTimer.StopTimer();
        var deadline = Clock.RealSinceStart + loadingTimeout;
        yield return WaitUntil(() => IsAllConnectedReady() || MatchServices.Relay?.Match != null || Clock.RealSinceStart > deadline);

        ArmTimer();
        GiveUpOnFault(() => LockstepRunner.StartGame(config, ReplayID, SimulationConfig.For(config.GameMode, LoadsLand)));
        yield return WaitUntil(static () => LockstepGame.Running);
        // The configuration that is played comes from the master, and may differ from this client's, for example after a rejoin.
        if (LockstepGame.RuntimeConfig!.GetHashCode() != config.GetHashCode())
        {
            LoadingScreen.SetPlayers(LockstepGame.RuntimeConfig);
            ShowWhoPlaysAlready();
        }
        status.AllowActivation();
        yield return WaitUntil(() => status.IsLoaded);
        Scenes.Activate(status.Scene!);
        SendProgress(1);
        var injected = SceneService.InjectScene(status.Scene!);
        injected.Done(rejected: OnFailedToInjectScene);
        yield return WaitUntil(static () => CharacterView.GetLockstepGameState() != GameState.Setup);
        yield return WaitUntil(() => injected.State == PromiseState.Resolved);
        WhenSceneInjected();
        yield return CatchUp();
        Reveal();
    }

    /// <summary>Marks the players of a match that runs already as loaded, because nobody waits for them.</summary>
    private void ShowWhoPlaysAlready()
    {
        foreach (var actor in MatchServices.Relay?.Match?.Actors ?? [])
        {
            if (actor > 0 && playerSlots.GetValueOrDefault(actor) is null or { readyState: ReadyState.Ready })
                LoadingScreen.SetPlayerReady(actor);
        }
    }

    private IEnumerator PrepareLooks()
    {
        foreach (var some in AssetDatabase.Current.All.Chunk(LooksInAFrame).ToArray())
        {
            GiveUpOnFault(() => Array.ForEach(some, Looks.Prepare));
            KeepInTouch();
            yield return null;
        }
    }

    /// <summary>
    /// Waits until the session has caught up with the match, which would otherwise be shown in fast motion. There is a time
    /// limit, in case the machine is too slow ever to catch up.
    /// </summary>
    private static IEnumerator CatchUp()
    {
        var deadline = Clock.RealSinceStart + LongestCatchUpSeconds;
        // At least one frame: the views appear a frame after their heroes.
        do
            yield return null;
        while (LockstepRunner.Current is { Session.AccumulatedTime: > CaughtUpSeconds } && Clock.RealSinceStart < deadline);
    }

    /// <summary>Waits for a condition, reports progress to the other players, and cancels the loading after a failure.</summary>
    private IEnumerator WaitUntil(Func<bool> condition)
    {
        while (true)
        {
            if (FindFailure() is { } failure)
                OnFailedToInjectScene(failure);
            else if (condition())
                yield break;
            else
                KeepInTouch();
            yield return null;
        }
    }

    private Exception? FindFailure()
    {
        if (_land is { HasFailed: true } || status is { HasFailed: true })
            return new InvalidOperationException("A scene of the match could not be loaded.", _land?.Fault ?? status?.Fault);
        if (_land != null && Objects.Find<Arena>()?.Fault is { } lack)
            return new InvalidOperationException("The arena could not be built.", lack);
        if (m_runtimeConfig is { GameMode: GameMode.Multiplayer } && MatchServices.Relay is not { InRoom: true })
            return new InvalidOperationException("The connection was lost while the match was loading.");
        return LockstepRunner.Current?.Failure;
    }

    /// <summary>Cancels the loading if the step throws. A routine would only log the exception, and go no further.</summary>
    private void GiveUpOnFault(Action step)
    {
        try
        {
            step();
        }
        catch (Exception error)
        {
            OnFailedToInjectScene(error);
        }
    }

    private void WhenSceneInjected()
    {
        StopWaiting();
        OnAllPlayersReady.Invoke(LockstepGame.RuntimeConfig!);
    }

    private void Reveal()
    {
        (_land, status) = (null, null);
        LoadingScreen.Hide();
        if (LockstepGame.WatchingMatch)
            FollowAPlayer();
        _loaded!.Resolve();
    }

    /// <summary>
    /// A spectator begins with the hero of a human player, and can drag the view elsewhere. A replay follows the hero of the
    /// player who saved it, and shows what that team saw.
    /// </summary>
    private void FollowAPlayer()
    {
        var config = LockstepGame.RuntimeConfig!;
        var (actors, ownSeat) = (config.GetActors(), (config.Replay as DeterministicReplayProvider)?.OwnSeat);
        var hero = ViewHelper.blueHeroViews.Concat(ViewHelper.redHeroViews)
            .OrderByDescending(hero => hero.PlayerRef == ownSeat)
            .ThenByDescending(hero => actors.ElementAtOrDefault(hero.PlayerRef) > 0)
            .FirstOrDefault();
        if (LockstepGame.IsReplay)
            hero?.infoPortrait.OrNothing()?.SpectateHero();
        else
            CameraController.SetCameraTarget.Invoke(hero?.Transform);
    }

    private void ArmTimer()
    {
        ResetBattleTimer.RemoveOnTimeCompleteListener(OnWaitingTimeout);
        ResetBattleTimer.SetTimer(loadingTimeout, countDown: true);
        ResetBattleTimer.StartTimer();
        ResetBattleTimer.AddOnTimeCompleteListener(OnWaitingTimeout);
    }

    private void StopWaiting()
    {
        StopListening();
        ResetBattleTimer.StopTimer();
        ResetBattleTimer.RemoveOnTimeCompleteListener(OnWaitingTimeout);
    }

    private void OnFailedToInjectScene(Exception error)
    {
        if (_routine == null)
            return;
        Log.Exception(error);
        GiveUp(error);
    }

    private void OnWaitingTimeout() => GiveUp(new TimeoutException($"The match did not load within {loadingTimeout} seconds."));

    private void GiveUp(Exception error)
    {
        LoadingScreen.Show(null);
        LoadingScreen.SetTipText("oops...");
        StopWaiting();
        _routine?.Stop();
        _routine = null;
        TelemetryService.WritePlayerEvent("MatchupTimeout", new Dictionary<string, object?>
        {
            ["Cause"] = "Loading GameplayScene Timed out",
            ["Version"] = BundleVersionCode.GetBundleVersionNumberOnly(),
        });
        CoroutineTarget.StartRoutine(ReturnToMenu(error));
    }

    private IEnumerator ReturnToMenu(Exception error)
    {
        // The failure may have been reported from inside the scene that is about to be unloaded.
        yield return null;
        foreach (var scene in new[] { status?.Scene, _land?.Scene }.OfType<Engine.Scene>())
            Scenes.Unload(scene);
        (_land, status) = (null, null);
        // If the master has not even started the match by now, there is nothing to rejoin.
        var menu = MatchServices.Relay is { InRoom: true, Match: null } ? MatchExit.GiveUpSeat() : MatchExit.KeepSeat();
        LockstepGame.IsSpectator = false;
        LockstepReplay.Unload();
        while (menu.IsPending)
            yield return null;
        // Lines of the message that end in a colon only introduce the next one. The first other line names the cause.
        var cause = (error.InnerException ?? error).Message.ReplaceLineEndings("\n").Split('\n').FirstOrDefault(static line => !line.EndsWith(':'));
        ShowProblem($"An issue occurred while loading into the match, you have been returned to the menu\n\n{cause}");
        _loaded!.Reject(error);
    }

    private void ShowProblem(string body) =>
        MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData { Title = "Problem loading level", Body = body });
}
