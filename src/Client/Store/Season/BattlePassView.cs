using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The season's tab that lays out the rewards of the pass, five levels to a page.</summary>
public sealed class BattlePassView : WindowView
{
    public PassLevelRewardView PassLevelRewardView = null!;
    public RectTransform PageMask = null!;
    public Text Title = null!;
    public Button CloseButton = null!;
    public Text Tier = null!;
    public Slider TierProgressSlider = null!;
    public Text TierProgressAmount = null!;
    public PagedView PagedView = null!;
    public CanvasGroup standardGroup = null!;
    public CanvasGroup battleGroup = null!;
}
