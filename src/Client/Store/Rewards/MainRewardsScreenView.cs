using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>The screen on which every reward outside a match is revealed. It shows itself, not through the window manager.</summary>
public sealed class MainRewardsScreenView : WindowView
{
    private const float PromptDelaySeconds = 1;

    public Text screenTitleText = null!;
    public Text breadcrumbText = null!;

    /// <summary>The one input of the screen; it covers all of it.</summary>
    public Button continueButton = null!;

    public Text inputPromptText = null!;
    public CanvasGroup inputPromptGroup = null!;
    public AudioSource rewardSound = null!;

    /// <summary>Takes the colour of what is being revealed.</summary>
    public Graphic light = null!;

    /// <summary>Deals the cards of chests.</summary>
    public VirtualCurrencyUILoader VirtualCurrencyUILoader = null!;

    /// <summary>Shows a reward of the season, which has the screen to itself.</summary>
    public VirtualCurrencyUILoader seasonLoader = null!;

    public Image rewardImage = null!;
    public RewardHistory history = null!;

    private float _promptSeconds;
    private Routine? _popUp;

    /// <summary>Names what a press does next. The prompt stays away for a second, and then pulses.</summary>
    public void Prompt(string text) => (inputPromptText.Value, _promptSeconds) = (text, -PromptDelaySeconds);

    /// <summary>Lets the reward's picture rise and fade in, within a second.</summary>
    public void PopUpRewardImage() => this.RestartCoroutine(PopUp(), ref _popUp);

    /// <summary>Ends the rise, and shows the picture in the middle again.</summary>
    public void ResetRewardImage()
    {
        _popUp?.Stop();
        PlaceRewardImage(rise: 0, alpha: 1);
    }

    protected override void OnLateFrame()
    {
        if (!Content!.ActiveSelf)
            return;
        _promptSeconds += Clock.SmoothFrameTime;
        inputPromptGroup.Alpha = Math.Clamp(_promptSeconds * 4, 0, 1) * (0.8f + 0.2f * MathF.Cos(_promptSeconds * 4));
    }

    private IEnumerator PopUp()
    {
        for (var seconds = 0f; seconds < 1; seconds += Clock.SmoothFrameTime)
        {
            var eased = 1 + MathF.Pow(seconds - 1, 3);
            PlaceRewardImage(eased, eased);
            yield return null;
        }
        PlaceRewardImage(rise: 1, alpha: 1);
    }

    private void PlaceRewardImage(float rise, float alpha)
    {
        rewardImage.RectTransform.AnchorMin = rewardImage.RectTransform.AnchorMax = new Vector2(0.5f, 0.5f + 0.3f * rise);
        rewardImage.GetComponent<CanvasGroup>()!.Alpha = alpha;
    }
}
