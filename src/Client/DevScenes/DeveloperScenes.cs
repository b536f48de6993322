using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Scenes for the people who make the game. No screen leads to them.</summary>
public static class DeveloperScenes
{
    public static void Define()
    {
        Scenes.Define("Showcase", Showcase.Fill);
        Scenes.Define("Crowd", Showcase.FillCrowd);
        Scenes.Define("Popups", Popups.Fill);
    }
}
