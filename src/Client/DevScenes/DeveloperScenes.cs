using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Scenes for the people who make the game. No screen leads to them.</summary>
public static class DeveloperScenes
{
    /// <summary>Scenes that only a match opens.</summary>
    private static readonly string[] ScenesOfMatches = ["broken-canopy", "training-ground", "first-match-hints", nameof(DirectMatch)];

    /// <summary>All that can be opened from the command line, once <see cref="Define"/> has run.</summary>
    public static IEnumerable<string> Names => Scenes.Names.Except(ScenesOfMatches);

    /// <summary>Whether the scene shows answers of a server, which arrive in real time.</summary>
    public static bool IsOnline(string scene) => scene is "Menu" or "Popups" or "PrizeWheel" or "MatchmakingTest";

    public static void Define()
    {
        Scenes.Define("BotMatch", static () => Match(isWatched: true));
        Scenes.Define("Brawl", static () => Match(isWatched: true, chosenSeed: 1).AddComponent<Brawl>());
        Scenes.Define("MatchEnd", static () => Match(isWatched: false).AddComponent<NexusBreaker>());
        Scenes.Define("BusyHud", static () => Match(isWatched: false).AddComponent<Brawl>().SceneObject.AddComponent<BusyHud>());
        Scenes.Define("Showcase", static () => Showcase.Fill(height: 1));
        Scenes.Define("ShowcaseNear", static () => Showcase.Fill(height: 0));
        Scenes.Define("ShowcaseFar", static () => Showcase.Fill(height: 2));
        Scenes.Define("Gallery", Gallery.Fill);
        Scenes.Define("Crowd", Showcase.FillCrowd);
        Scenes.Define("Popups", Popups.Fill);
        Scenes.Define("PrizeWheel", static () => GameLoop.Post(static () => Scenes.Load("Menu").WhenDone(static () => GameLoop.Post(ShowPrizeWheel))));
    }

    // Shown over the menu, whose sign-in fetches the prizes.
    private static void ShowPrizeWheel() =>
        Resources.Load<SceneObject>("dev/PrizeWheel")!.Instantiate(MessageManager.Instance!.WindowManager.GetCanvasTransform());

    private static SceneObject Match(bool isWatched, int? chosenSeed = null)
    {
        MatchContent.Prepare();
        var seed = chosenSeed ?? Random.Shared.Next(1, int.MaxValue);
        var heroes = BotMatch.Heroes.ToArray();
        var match = DirectMatch.Create(BotMatch.Create(seed, player: isWatched ? null : heroes[seed % heroes.Length]), isWatched: isWatched);
        if (isWatched)
            match.AddComponent<CloseWatcher>();
        return match;
    }
}
