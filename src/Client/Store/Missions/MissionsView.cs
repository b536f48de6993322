using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The window of the missions: lessons and tiers as cards, and the slides of a lesson that is read.</summary>
public sealed class MissionsView : WindowView
{
    public Button CloseButton = null!;
    public CanvasGroup MissionsPanel = null!;
    public MissionScreenListElement MissionListItemPrefab = null!;
    public Transform MissionList = null!;

    /// <summary>Opens to tell what a tier's chest holds.</summary>
    public SceneObject ChestDialog = null!;

    public TierChestView ChestContents = null!;

    public CanvasGroup SlideShowMissionCanvas = null!;
    public Button SlideshowNextButton = null!;
    public Button SlideshowPreviousButton = null!;
    public Button ExitSlideshowButton = null!;
    public Text SlideTitleText = null!;
    public Text SingleSlideLayoutParagraph = null!;
    public Image SingleSlideImage = null!;
    public Text SlideNumber = null!;

    /// <summary>The missions that can be begun by their index.</summary>
    public List<CampaignDataAsset> CampaignDataAssets = [];
}
