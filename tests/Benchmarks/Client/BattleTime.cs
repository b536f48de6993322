using System.Diagnostics;
using Thornmaw.Client;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Benchmarks.Client;

/// <summary>Times a new account's way from the Battle button to the countdown of its first match, land and bodies included.</summary>
internal static class BattleTime
{
    public static int Run()
    {
        Log.MinimumLevel = LogLevel.Warning;
        var folder = Directory.CreateTempSubdirectory("thornmaw-battle-");
        Application.PersistentFolder = folder.FullName;
        Scenes.Load("Menu");
        SignInTime.Play(static () => Objects.Find<MainLobbyView>() is { BattlePromoButton.IsActiveAndEnabled: true });

        var watch = Stopwatch.StartNew();
        Objects.Find<MainLobbyView>()!.BattlePromoButton.Click();
        SignInTime.Play(static () => Objects.Find<MainLobbyView>() is null);
        Console.WriteLine($"Battle to the end of the menu: {watch.Elapsed.TotalSeconds:0.0} s");
        SignInTime.Play(static () => CharacterView.GetLockstepGameState() != GameState.Setup && !Objects.Find<LoadingUIScreen>()!.Content!.ActiveSelf);
        Console.WriteLine($"Battle to the countdown: {watch.Elapsed.TotalSeconds:0.0} s (aim: under 8 s)");

        Application.Quit();
        folder.Delete(recursive: true);
        return 0;
    }
}
