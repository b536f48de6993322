using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Driver;

/// <summary>Finds the texts on the screen that a player cannot read whole.</summary>
public static class TextFaults
{
    /// <summary>How many pixels a text may reach beyond its place.</summary>
    private const float Slack = 2;

    public static IEnumerable<string> Find() =>
        from text in Objects.FindAll<Text>()
        where text is { Enabled: true, IsVisible: true } && (CanvasGroup.Around(text.Transform)?.CombinedAlpha ?? 1) > 0.5f
        let fault = FaultOf(text)
        where fault is not null
        select $"\"{text.Value.ReplaceLineEndings(" ")}\" {fault} ({DrivenGame.PathOf(text.Transform)})";

    private static string? FaultOf(Text text)
    {
        var (bounds, room) = (text.TextBounds, text.RectTransform.Rect);
        var lineHeight = bounds.Height / text.LineCount;
        if (text.IsCut)
            return "is cut short";
        if (room.Width > 0 && bounds.Width > room.Width + Slack)
            return $"is {bounds.Width - room.Width:F0} wider than its place";
        if (text.LineCount > 1 && bounds.Height > room.Height + lineHeight / 2)
            return "has more lines than its place";

        // The bounds include some room above and below the letters, which may be cut off.
        var inked = new Rect(bounds.X, bounds.Y + lineHeight / 5, bounds.Width, bounds.Height - lineHeight * 2 / 5);
        var letters = Rect.Between(OnScreen(text, inked.Min), OnScreen(text, inked.Max));
        for (var around = text.Transform; around is not null; around = around.Parent)
        {
            if (MovesOutOfSight(around))
                return null;
            if (around.GetComponent<RectClip>() is { Enabled: true } clip && !Holds(clip.RectTransform.ScreenRect, letters))
                return clip.SceneObject.GetComponentInParent<ScrollView>() is null ? $"is cut off by {clip.Name}" : null;
        }
        return Holds(new(Vector2.Zero, Devices.ScreenSize), letters) ? null : "leaves the screen";
    }

    /// <summary>What scrolls, turns its pages or hangs over a figure in the world may leave the view.</summary>
    private static bool MovesOutOfSight(Transform place) => place.Name == "Floating"
        || place.GetComponent<ScrollView>() is not null || place.GetComponent<PagedView>() is not null || place.GetComponent<TextInput>() is not null;

    private static Vector2 OnScreen(Text text, Vector2 point) => text.RectTransform.ScreenRect.At(text.RectTransform.Rect.FractionOf(point));

    private static bool Holds(Rect outer, Rect inner) => outer.Grow(Slack).Contains(inner.Min) && outer.Grow(Slack).Contains(inner.Max);
}
