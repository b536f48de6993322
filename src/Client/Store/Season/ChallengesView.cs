using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The season's tab that lists the challenges week by week.</summary>
public sealed class ChallengesView : WindowView
{
    public Button CloseButton = null!;
    public Text Tier = null!;
    public Slider TierProgressSlider = null!;
    public Text TierProgressAmount = null!;
    public HasSpecificChallengeRewardCanvasGroupHandler pendingChallengesGroupHandler = null!;

    /// <summary>The first is week 1.</summary>
    public List<WeeklyTier> WeeklyTiers = [];

    public CanvasGroup standardGroup = null!;
    public CanvasGroup battleGroup = null!;
    public List<ChallengeItem> TopTierChallengeItems = [];
    public List<ChallengeItem> BottomTierChallengeItems = [];

    /// <summary>Explains what stars are good for.</summary>
    public Text StarsLine = null!;

    /// <summary>Shown to players without the pass.</summary>
    public List<SceneObject> PassInvitations = [];
}

/// <summary>The tab of one week.</summary>
public sealed class WeeklyTier : Behaviour
{
    public Toggle TierToggle = null!;
    public Text text = null!;

    /// <summary>Shown until the week has begun.</summary>
    public SceneObject Lock = null!;
}
