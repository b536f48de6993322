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

    /// <summary>The part of the progress that is the sculpting of bodies, by far the longest step of a first start.</summary>
    private const float BodiesShare = 0.5f;
    private const float LandShare = 0.25f;

    private const int LooksInAFrame = 24;

    /// <summary>A session that is no further behind the match than this is shown.</summary>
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

    /// <summary>The land takes a while to build, and a match that nobody looks at runs as well without it.</summary>
    public bool LoadsLand { get; set; } = true;

    /// <summary>A match is on its way to the screen, or the player on the way back from a failure.</summary>
    public bool IsLoading => _loaded is { IsPending: true };

    /// <summary>Empty for a live match.</summary>
    public string ReplayID { get; private set; } = "";

    /// <summary>The match's scene is there and has its services.</summary>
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
        // Once drawn, the loading screen stays through the long frames that follow.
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
        // The others have their own time to load. One who takes longer costs nobody else the match, and one that runs already waits for nobody.
        ResetBattleTimer.StopTimer();
        var deadline = Clock.RealSinceStart + loadingTimeout;
        yield return WaitUntil(() => IsAllConnectedReady() || MatchServices.Relay?.Match != null || Clock.RealSinceStart > deadline);

        ArmTimer();
        GiveUpOnFault(() => LockstepRunner.StartGame(config, ReplayID, SimulationConfig.For(config.GameMode, LoadsLand)));
        yield return WaitUntil(static () => LockstepGame.Running);
        // The master's configuration counts, and a room that somebody comes back to may have changed since.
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

    /// <summary>New cards know nothing yet. Who comes back to a match waits for none of the others, so they count as loaded.</summary>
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

    /// <summary>Who comes late would see the match rush by. A machine too slow ever to catch up shows what it has.</summary>
    private static IEnumerator CatchUp()
    {
        var deadline = Clock.RealSinceStart + LongestCatchUpSeconds;
        // At least one frame: the views appear a frame after their heroes.
        do
            yield return null;
        while (LockstepRunner.Current is { Session.AccumulatedTime: > CaughtUpSeconds } && Clock.RealSinceStart < deadline);
    }

    /// <summary>Keeps the others informed while it waits, and gives up when what it waits for can no longer come.</summary>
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

    /// <summary>What a routine throws is only logged, and the player would wait for the time-out.</summary>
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
    /// A watcher begins with a human's hero and drags the world to look elsewhere. A replay shows the own one, and what its team saw.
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
        // The failure may have been told from inside the scene that is about to go.
        yield return null;
        foreach (var scene in new[] { status?.Scene, _land?.Scene }.OfType<Engine.Scene>())
            Scenes.Unload(scene);
        (_land, status) = (null, null);
        // There is nothing to come back to when the master has not begun the match in all that time.
        var menu = MatchServices.Relay is { InRoom: true, Match: null } ? MatchExit.GiveUpSeat() : MatchExit.KeepSeat();
        LockstepGame.IsSpectator = false;
        LockstepReplay.Unload();
        while (menu.IsPending)
            yield return null;
        // A faulty file is named by the first line that doesn't point to another one.
        var cause = (error.InnerException ?? error).Message.ReplaceLineEndings("\n").Split('\n').FirstOrDefault(static line => !line.EndsWith(':'));
        ShowProblem($"An issue occurred while loading into the match, you have been returned to the menu\n\n{cause}");
        _loaded!.Reject(error);
    }

    private void ShowProblem(string body) =>
        MessageManager.ShowMessage(MessageType.Error, new ErrorMessageData { Title = "Problem loading level", Body = body });
}
