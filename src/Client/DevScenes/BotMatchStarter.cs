using System.Collections;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client.DevScenes;

/// <summary>Opens the scene of matches and lets bots play in it, with a player among them if one is wanted.</summary>
internal sealed class BotMatchStarter : Behaviour
{
    private const string Map = "broken-canopy";

    private LockstepRunner? _started;

    public bool WithPlayer { get; set; }

    protected override void OnFirstFrame()
    {
        Scenes.Load("GameplayScene", SceneLoadMode.Additive);
        MatchContent.Prepare();
        var seed = Random.Shared.Next(1, int.MaxValue);
        Log.Information($"Bots play match {seed} on {Map}.");
        var heroes = AssetDatabase.Current.All.OfType<SkinData>().ToArray();
        LockstepRunner.StartGame(BotMatch.Create(seed, Map, WithPlayer ? heroes[seed % heroes.Length] : null), settings: new()
        {
            Session = new() { Time = new FrameTime() },
            LoadSceneFromMap = true,
        });
        _started = LockstepRunner.Current;
        StartRoutine(UncoverMatch());
    }

    protected override void OnDestroyed() => _started.OrNothing()?.Shutdown();

    private static IEnumerator UncoverMatch()
    {
        while (Bloomet.Loaded.IsPending || CharacterView.GetLockstepGameState() == GameState.Setup)
            yield return null;
        var services = (StandardContext)Bloomet.Instance!.GetMainContext()!.Context!;
        services.InjectionBinder.GetInstance<ILoadingScreenService>().Hide();
    }
}
