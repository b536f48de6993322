namespace Thornmaw.Engine;

/// <summary>How large a rectangle wants to be on one axis (0 width, 1 height), all its components taken together.</summary>
/// <param name="IsGiven">False when no component asks for a size: the rectangle keeps the one that it has.</param>
public readonly record struct LayoutSizes(float Min, float Preferred, float Flexible, bool IsGiven = true)
{
    public static LayoutSizes Of(RectTransform place, int axis)
    {
        var (min, preferred, flexible) = (0f, 0f, 0f);
        var (minRank, preferredRank, flexibleRank) = (int.MinValue, int.MinValue, int.MinValue);
        var components = place.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutElement element || components[i] is Behaviour { IsActiveAndEnabled: false })
                continue;
            var rank = element.LayoutPriority;
            Take(axis == 0 ? element.MinWidth : element.MinHeight, rank, ref min, ref minRank);
            Take(axis == 0 ? element.PreferredWidth : element.PreferredHeight, rank, ref preferred, ref preferredRank);
            Take(axis == 0 ? element.FlexibleWidth : element.FlexibleHeight, rank, ref flexible, ref flexibleRank);
        }
        return new(min, Math.Max(min, preferred), flexible, minRank != int.MinValue || preferredRank != int.MinValue);
    }

    // The highest priority wins; among equals the largest size.
    private static void Take(float value, int rank, ref float size, ref int sizeRank)
    {
        if (value < 0 || rank < sizeRank)
            return;
        size = rank > sizeRank ? value : Math.Max(size, value);
        sizeRank = rank;
    }
}
