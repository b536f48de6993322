using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>Lets rewards fly out of the overlay's chest into a row, one shortly after the other, while the chest slides down.</summary>
public sealed class RewardChestUIAnimator : Behaviour
{
    /// <summary>The chest; a press plays the flights again.</summary>
    public Button OpenChestButton = null!;

    public CanvasGroup RewardCanvasGroup = null!;
    public CanvasGroup LoadingCanvasGroup = null!;

    /// <summary>Plays around the closed chest, until the rewards fly.</summary>
    public ParticleSystem? ChestParticleSystem;

    public Vector2 targetRewardOffsetCenter = new(0, 150);
    public Vector2 targetChestOffset = new(0, -90);
    public float awardAnimationDuration = 0.5f;

    /// <summary>How much of its flight a reward has completed when the next one starts, from 0 to 1.</summary>
    public float perAwardDelay = 0.25f;

    public Curve alphaCurve = Curve.Linear(0, 0, 1, 1);
    public Curve flyCurve = Curve.EaseInOut(0, 0, 1, 1);
    public Curve ChestOffsetCurve = Curve.EaseInOut(0, 0, 1, 1);
    public ChestRewardElement ChestRewardElementPrefab = null!;

    private readonly List<ChestRewardElement> awardItems = [];
    private int rewardCount;
    private Routine? handle;

    public EngineEvent<RewardChestUIAnimator> OnRewardAnimationComplete { get; } = new();

    public IEnumerable<ChestRewardElement> GetRewardElements() => awardItems.Take(rewardCount);

    public void SetupRewardIcons(IEnumerable<ChestRewardItemData> rewardData)
    {
        ChestParticleSystem?.EmissionEnabled = true;
        rewardCount = 0;
        foreach (var item in rewardData)
        {
            if (rewardCount == awardItems.Count)
                awardItems.Add(ChestRewardElementPrefab.Instantiate(Transform));
            awardItems[rewardCount++].LoadToUI(item with { RewardIcon = item.demoImage ?? item.RewardIcon, amount = item.PrintedAmount });
        }
        for (var i = 0; i < awardItems.Count; i++)
            awardItems[i].SceneObject.SetActive(i < rewardCount);
    }

    public void AnimateRewards()
    {
        ChestParticleSystem?.EmissionEnabled = false;
        this.RestartCoroutine(Animate(), ref handle);
    }

    public void ShowLoadingUI(bool isLoading)
    {
        LoadingCanvasGroup.Alpha = isLoading ? 1 : 0;
        (RewardCanvasGroup.Alpha, RewardCanvasGroup.Interactable) = (isLoading ? 0.5f : 1, !isLoading);
    }

    protected override void OnEnabled() => Listen(OpenChestButton.OnClick, AnimateRewards);

    protected override void OnDisabled() => ChestParticleSystem.OrNothing()?.EmissionEnabled = false;

    private IEnumerator Animate()
    {
        var flights = 1 + Math.Max(0, rewardCount - 1) * perAwardDelay;
        for (var time = 0f; time < flights && awardAnimationDuration > 0; time += Clock.FrameTime / awardAnimationDuration)
        {
            Show(time);
            yield return null;
        }
        Show(flights);
        foreach (var element in GetRewardElements())
            element.SetParticlesActive(true);
        OnRewardAnimationComplete.Invoke(this);
    }

    /// <param name="time">In units of one flight's duration.</param>
    private void Show(float time)
    {
        OpenChestButton.RectTransform.AnchoredPosition = targetChestOffset * ChestOffsetCurve.Evaluate(MathF.Min(time, 1));
        for (var i = 0; i < rewardCount; i++)
        {
            var (element, part) = (awardItems[i], Math.Clamp(time - i * perAwardDelay, 0, 1));
            var place = targetRewardOffsetCenter + new Vector2(element.rectTransform.Rect.Width * (i - (rewardCount - 1) / 2f), 0);
            element.rectTransform.AnchoredPosition = place * flyCurve.Evaluate(part);
            element.Alpha = alphaCurve.Evaluate(part);
        }
    }
}
