using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Scrolls from child to child of a scroll view by itself, and starts again after the last.</summary>
public sealed class ScrollViewAdWheel : Behaviour
{
    /// <summary>Seconds that a child stays.</summary>
    public float adTime = 4;

    /// <summary>Seconds from one to the next.</summary>
    public float scrollDuration = 0.2f;

    private ScrollView? scrollRect;
    private int currentAd;

    protected override void OnFirstFrame()
    {
        scrollRect = GetComponent<ScrollView>();
        if (scrollRect?.Content is not null)
            StartRoutine(Turn());
    }

    private IEnumerator Turn()
    {
        while (true)
        {
            yield return Wait.Seconds(adTime);
            var last = scrollRect!.Content!.Children.Count - 1;
            if (last < 1)
                continue;
            var from = (float)currentAd / last;
            currentAd = currentAd < last ? currentAd + 1 : 0;
            var to = (float)currentAd / last;
            for (var elapsed = 0f; elapsed < scrollDuration; elapsed += Clock.UnscaledFrameTime)
            {
                scrollRect.HorizontalNormalizedPosition = Blend.Lerp(from, to, elapsed / scrollDuration);
                yield return null;
            }
            scrollRect.HorizontalNormalizedPosition = to;
        }
    }
}
