using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The window in which the player chooses skin, emotes, killstreak and loading screen.</summary>
public sealed class LoadoutView : WindowView
{
    public AudioClip? windowOpenSound;
    public AudioClip? windowCloseSound;

    /// <summary>The tab of the killstreak page.</summary>
    public SceneObject? KillstreakButtonPage;

    /// <summary>Says until when the hero can be changed, at first as a newcomer needs it.</summary>
    public Text? HeroHint;
}
