using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The screen on which every reward outside a match is revealed. It shows itself, not through the window manager.</summary>
public sealed class MainRewardsScreenView : WindowView
{
    private const float PromptDelaySeconds = 1;

    public Text screenTitleText = null!;
    public Text breadcrumbText = null!;

    /// <summary>The screen's only control, which covers all of it.</summary>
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

    /// <summary>Names what a press does next. The prompt appears after a second, and then pulses.</summary>
    public void Prompt(string text) => (inputPromptText.Value, _promptSeconds) = (text, -PromptDelaySeconds);

    protected override void OnLateFrame()
    {
        if (!Content!.ActiveSelf)
            return;
        _promptSeconds += Clock.SmoothFrameTime;
        inputPromptGroup.Alpha = Math.Clamp(_promptSeconds * 4, 0, 1) * (0.8f + 0.2f * MathF.Cos(_promptSeconds * 4));
    }
}
