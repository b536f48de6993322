using System.Collections;
using Corvane.Bloomet;
using Corvane.Bloomet.Context;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Lets bots play when the scene of matches was opened by itself.</summary>
public sealed class BotMatchStarter : Behaviour
{
    public string Map = "";

    /// <summary>The same number gives the same match; 0 another one each time.</summary>
    public int Seed;

    protected override void OnFirstFrame()
    {
        if (LockstepRunner.Current.IsAlive())
            return;
        MatchContent.Prepare();
        var seed = Seed != 0 ? Seed : Random.Shared.Next(1, int.MaxValue);
        Log.Information($"Bots play match {seed} on {Map}.");
        LockstepRunner.StartGame(BotMatch.Create(seed, Map), settings: new()
        {
            Session = new() { Time = new FrameTime() },
            LoadSceneFromMap = true,
        });
        StartRoutine(UncoverMatch());
    }

    private static IEnumerator UncoverMatch()
    {
        while (Bloomet.Loaded.IsPending || CharacterView.GetLockstepGameState() == GameState.Setup)
            yield return null;
        var services = (StandardContext)Bloomet.Instance!.GetMainContext()!.Context!;
        services.InjectionBinder.GetInstance<ILoadingScreenService>().Hide();
    }
}
