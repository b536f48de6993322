using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Scenes for the people who make the game. No screen leads to them.</summary>
public static class DeveloperScenes
{
    public static void Define()
    {
        Scenes.Define("BotMatch", static () => Match(isWatched: true));
        Scenes.Define("Brawl", static () => Match(isWatched: true).AddComponent<Brawl>());
        Scenes.Define("MatchEnd", static () => Match(isWatched: false).AddComponent<NexusBreaker>());
        Scenes.Define("Showcase", static () => Showcase.Fill(height: 1));
        Scenes.Define("ShowcaseNear", static () => Showcase.Fill(height: 0));
        Scenes.Define("ShowcaseFar", static () => Showcase.Fill(height: 2));
        Scenes.Define("Gallery", Gallery.Fill);
        Scenes.Define("Crowd", Showcase.FillCrowd);
        Scenes.Define("Popups", Popups.Fill);
    }

    private static SceneObject Match(bool isWatched)
    {
        var match = new SceneObject("Bots");
        match.AddComponent<LocalMatch>().IsWatched = isWatched;
        return match;
    }
}
