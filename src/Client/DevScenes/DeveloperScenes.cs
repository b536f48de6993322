using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Scenes for the people who make the game. No screen leads to them.</summary>
public static class DeveloperScenes
{
    public static void Define()
    {
        Scenes.Define("BotMatch", static () => new SceneObject("Bots").AddComponent<BotMatchStarter>());
        Scenes.Define("Practice", static () => new SceneObject("Bots").AddComponent<BotMatchStarter>().WithPlayer = true);
        Scenes.Define("Brawl", static () => new SceneObject("Bots").AddComponent<BotMatchStarter>().SceneObject.AddComponent<Brawl>());
        Scenes.Define("MatchEnd", static () => new SceneObject("Bots").AddComponent<BotMatchStarter>().SceneObject.AddComponent<NexusBreaker>());
        Scenes.Define("Showcase", static () => Showcase.Fill(height: 1));
        Scenes.Define("ShowcaseNear", static () => Showcase.Fill(height: 0));
        Scenes.Define("ShowcaseFar", static () => Showcase.Fill(height: 2));
        Scenes.Define("Gallery", Gallery.Fill);
        Scenes.Define("Crowd", Showcase.FillCrowd);
        Scenes.Define("Popups", Popups.Fill);
    }
}
