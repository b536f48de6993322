using System.Collections;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Corvane.Bloomet.Context.SceneService;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client.DevScenes;

/// <summary>Starts a match without an account, a room or a loading screen, for developer scenes and tests.</summary>
public sealed class DirectMatch : Behaviour
{
    /// <summary>The player looks on, as a spectator does.</summary>
    public bool IsWatched { get; set; }

    /// <summary>Whether the land of the arena is built. That takes a while, and a match runs as well without it.</summary>
    public bool ShowsLand { get; set; } = true;

    public RuntimeConfig Config { get; set; } = null!;

    /// <summary>Opens the match in place of all open scenes.</summary>
    public static void Open(RuntimeConfig config, bool showsLand = true, bool isWatched = false)
    {
        Scenes.Define(nameof(DirectMatch), () => Create(config, showsLand, isWatched));
        Scenes.Load(nameof(DirectMatch));
    }

    public static SceneObject Create(RuntimeConfig config, bool showsLand = true, bool isWatched = false)
    {
        var match = new SceneObject(nameof(DirectMatch)).AddComponent<DirectMatch>();
        (match.Config, match.ShowsLand, match.IsWatched) = (config, showsLand, isWatched);
        return match.SceneObject;
    }

    /// <summary>Lets a spectator's camera follow a hero at first; dragging the world frees it.</summary>
    public static void GiveWatcherAHero()
    {
        if (LockstepGame.WatchingMatch && ViewHelper.blueHeroViews is [var first, ..])
            CameraController.SetCameraTarget.Invoke(first.Transform);
    }

    protected override void OnFirstFrame() =>
        Bloomet.LoadFrom(Resources.Load<Bloomet>("boot/Core")).Then(() => { StartRoutine(Begin()); }).CatchAndDone();

    private IEnumerator Begin()
    {
        do
            yield return null;
        while (Bodies.Prepared < 1);

        LockstepGame.IsSpectator = IsWatched;
        // Opened by the service, because only then are the views in the scene loaded.
        var scene = Bloomet.Instance.GetService<ISceneService>().InstantiateScene(GamePlayConfig.GameplayScene);
        // Started before the scene is there, so that each frame updates the match before the views that show it.
        LockstepRunner.StartGame(Config, settings: SimulationConfig.For(Config.GameMode, ShowsLand));
        while (scene.IsPending || CharacterView.GetLockstepGameState() == GameState.Setup)
            yield return null;
        yield return null;
        GiveWatcherAHero();
    }
}
