using System.Collections;
using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The strip of season rewards that the player has seen. Each flies into it; a long strip scrolls, so that its end is seen.</summary>
public sealed class RewardHistory : Behaviour
{
    private const float FlightSeconds = 0.5f;

    public RectTransform strip = null!;
    public ChestRewardElement rewardHistoryElementTemplate = null!;

    private readonly List<ChestRewardElement> _elements = [];

    public void Add(ChestRewardItemData item, Image shownAs)
    {
        if (shownAs.Sprite is null)
            return;
        var element = rewardHistoryElementTemplate.Instantiate(strip);
        element.LoadToUI(item with { RewardIcon = shownAs.Sprite, amount = item.PrintedAmount });
        var width = element.rectTransform.Rect.Width;
        element.rectTransform.AnchoredPosition = new(width * _elements.Count, 0);
        _elements.Add(element);
        var excess = MathF.Max(0, width * _elements.Count - ((RectTransform)Transform).Rect.Width);
        element.StartRoutine(Fly(element, shownAs.RectTransform, -(width * (_elements.Count - 1) + excess) / 2));
    }

    public void Clear()
    {
        foreach (var element in _elements)
            element.SceneObject.Destroy();
        _elements.Clear();
        strip.AnchoredPosition = Vector2.Zero;
    }

    private IEnumerator Fly(ChestRewardElement element, RectTransform origin, float stripX)
    {
        var (icon, start, stripStartX) = (element.contentImage!.RectTransform, origin.Position, strip.AnchoredPosition.X);
        var (home, startScale) = (icon.AnchoredPosition, origin.Rect.Width / icon.Rect.Width);
        for (var seconds = 0f; ; seconds += Clock.SmoothFrameTime)
        {
            var part = Blend.SmoothStep(0, 1, seconds / FlightSeconds);
            if (element == _elements[^1])
                strip.AnchoredPosition = new(float.Lerp(stripStartX, stripX, part), 0);
            icon.AnchoredPosition = home;
            icon.Position = Vector3.Lerp(start, icon.Position, part);
            icon.LocalScale = new(float.Lerp(startScale, 1, part));
            element.displayText!.Color = Color.White.WithAlpha(part * part);
            if (seconds >= FlightSeconds)
                yield break;
            yield return null;
        }
    }
}
