using System.Collections;
using System.Text.Json;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Corvane.Bloomet.Context.SceneService;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Opens a match against bots on this machine, behind the loading screen. The match lasts as long as this object.</summary>
public sealed class LocalMatch : Behaviour
{
    public string Map = "broken-canopy";

    /// <summary>Bots play among themselves, and the player looks on.</summary>
    public bool IsWatched;

    private LockstepRunner? _runner;

    /// <summary>Who plays with what; left to chance unless set.</summary>
    public RuntimeConfig? Config { get; set; }

    /// <summary>The land takes a while to build, and a match runs as well without it.</summary>
    public bool ShowsLand { get; set; } = true;

    protected override void OnFirstFrame() =>
        Bloomet.LoadFrom(Resources.Load<Bloomet>("boot/Core")).Then(() => { StartRoutine(Open()); }).CatchAndDone();

    protected override void OnDestroyed()
    {
        _runner.OrNothing()?.Shutdown();
        LockstepGame.IsSpectator = false;
    }

    private IEnumerator Open()
    {
        MatchContent.Prepare();
        Config ??= Draw();
        var cover = Bloomet.Instance.GetService<ILoadingScreenService>();
        cover.Show(Config);
        // At least one frame: once drawn, the cover stays on the screen through the long ones that follow.
        do
        {
            cover.SetOverallProgress(Bodies.Prepared);
            cover.SetPlayerReady(1);
            yield return null;
        }
        while (Bodies.Prepared < 1);

        LockstepGame.IsSpectator = IsWatched;
        // Only a scene that the service has opened loads the views in it.
        var scene = Bloomet.Instance.GetService<ISceneService>().InstantiateScene("GameplayScene");
        // Before the scene is there, so that in every frame the match moves on ahead of all that shows it.
        LockstepRunner.StartGame(Config, settings: new() { Session = new() { Time = new FrameTime() }, LoadSceneFromMap = ShowsLand });
        _runner = LockstepRunner.Current;
        while (scene.IsPending || CharacterView.GetLockstepGameState() == GameState.Setup)
            yield return null;
        if (scene.State == PromiseState.Rejected)
            LobbyScene.Return();
        cover.Hide();
        // Whoever watches begins with a hero, and drags the world to look elsewhere.
        yield return null;
        if (IsWatched && ViewHelper.blueHeroViews is [var first, ..])
            CameraController.SetCameraTarget.Invoke(first.Transform);
    }

    private RuntimeConfig Draw()
    {
        var seed = Random.Shared.Next(1, int.MaxValue);
        var heroes = AssetDatabase.Current.All.OfType<HeroData>().ToArray();
        var config = BotMatch.Create(seed, Map, IsWatched ? null : heroes[seed % heroes.Length]);
        var names = JsonSerializer.Deserialize<string[]>(ServerContent.Read(Content.PathOf("server")).TitleData["BotNames"])!;
        Random.Shared.Shuffle(names);
        foreach (var (bot, name) in config.aiPlayers!.Where(static seat => seat.actorID < 1).Zip(names))
            bot.Username = name;
        return config;
    }
}
