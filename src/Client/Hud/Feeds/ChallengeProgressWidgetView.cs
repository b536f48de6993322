using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.UI;

/// <summary>The small notice that appears when the player makes progress on a challenge.</summary>
public sealed class ChallengeProgressWidgetView : View
{
    public ClipPlayer WidgetAnimator = null!;
    public string ShowWidgetAnimationClip = "";
    public string HideWidgetAnimationClip = "";
    public Text challengeTitleText = null!;
    public Text challengeProgressText = null!;
    public Slider challengeProgressSlider = null!;
    public AudioSource? audioSource;
    public AudioClip? ShowAudioClip;
    public AudioClip? HideAudioClip;

    /// <summary>Seconds from one accepted update to the next.</summary>
    public float cooldown = 10;

    /// <summary>Progress on other challenges waits for its turn, instead of being dropped.</summary>
    public bool queueProgressTicks;
}
