using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>One of a match's rewards, back in the menu: it shows its amount, then sends a stream of icons to its counter.</summary>
public sealed class RewardItemMenu : Behaviour
{
    private const float SecondsBetweenIcons = 0.05f;

    /// <summary>The opacity of a reward whose icons have flown. It must stay readable for a few seconds more.</summary>
    private const float PaidAlpha = 0.55f;

    public Image icon = null!;
    public Text amountText = null!;
    public IconFlyAnim iconFlyPrefab = null!;
    public CanvasGroup canvasGroup = null!;

    /// <param name="totalDivided">How much of the amount one flying icon stands for.</param>
    /// <param name="content">The parent of the flying icons.</param>
    public void InitReward(ChestRewardItemData itemData, Transform target, int totalDivided, Transform content, float delay, bool multiplyBy2)
    {
        var factor = multiplyBy2 ? 2 : 1;
        icon.Sprite = itemData.RewardIcon;
        amountText.Value = $"{factor * itemData.amount}";
        StartRoutine(Release(totalDivided == 0 ? 0 : itemData.amount / totalDivided * factor, target, content, delay));
    }

    private IEnumerator Release(int count, Transform target, Transform content, float delay)
    {
        // Time under a popup or a chest doesn't count, or the icons would fly behind it.
        yield return Wait.Until(() => (delay -= AfterSituationView.IsCovered ? 0 : Clock.FrameTime) <= 0);
        for (var i = 0; i < count; i++)
        {
            var flying = iconFlyPrefab.Instantiate(content);
            flying.SceneObject.SetActive(true);
            flying.Transform.Position = icon.Transform.Position;
            flying.InitIconFly(icon.Sprite, target);
            yield return Wait.Seconds(SecondsBetweenIcons);
        }
        canvasGroup.Alpha = PaidAlpha;
    }
}
