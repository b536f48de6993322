using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The window in which the player chooses skin, emotes, killstreak and loading screen.</summary>
public sealed class LoadoutView : WindowView
{
    public AudioClip? windowOpenSound;
    public AudioClip? windowCloseSound;

    /// <summary>The tab of the killstreak page.</summary>
    public SceneObject? KillstreakButtonPage;

    /// <summary>Says until when the hero can be changed. The file's text is for newcomers, and is replaced after a first battle.</summary>
    public Text? HeroHint;
}
