using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Finds the control that a player wants to reach by pushing a stick in a direction.</summary>
internal static class ControlSearch
{
    /// <summary>Beyond every screen.</summary>
    private const float FarAway = 1e6f;

    private static readonly List<Selectable> Passed = [];

    public static List<Selectable> Enabled { get; } = [];

    /// <summary>
    /// The first control in reading order that nothing covers; of the whole screen, or of a part of it. The way back and controls
    /// that commit the player to something come last.
    /// </summary>
    public static Selectable? First(Transform? within = null, Selectable? back = null)
    {
        Passed.Clear();
        while (true)
        {
            Selectable? best = null;
            var bestPlace = 0f;
            foreach (var candidate in Enabled)
            {
                if (!Takes(candidate) || within is not null && !IsBelow(candidate.Transform, within))
                    continue;
                // Reading order: a control counts as below another when it is lower by more than it is to the left.
                var center = candidate.RectTransform.ScreenRect.Center;
                var place = center.Y * 3 - center.X - (candidate.Commits ? 2 * FarAway : candidate == back ? FarAway : 0);
                if (best is not null && place <= bestPlace)
                    continue;
                (best, bestPlace) = (candidate, place);
            }
            if (best is null || IsReachable(best, null))
                return best;
            Passed.Add(best);
        }
    }

    public static Selectable? Towards(Selectable from, MoveDirection direction)
    {
        var way = direction switch
        {
            MoveDirection.Left => -Vector2.UnitX,
            MoveDirection.Right => Vector2.UnitX,
            MoveDirection.Up => Vector2.UnitY,
            _ => -Vector2.UnitY,
        };
        var start = from.RectTransform.ScreenRect;
        Passed.Clear();
        while (true)
        {
            Selectable? best = null;
            var bestScore = 0f;
            foreach (var candidate in Enabled)
            {
                if (candidate == from || !Takes(candidate))
                    continue;
                var score = Score(start, candidate.RectTransform.ScreenRect, way);
                if (score <= bestScore)
                    continue;
                (best, bestScore) = (candidate, score);
            }
            if (best is null || IsReachable(best, from))
                return best;
            Passed.Add(best);
        }
    }

    public static bool IsBelow(Transform place, Transform upper)
    {
        for (var node = place; node is not null; node = node.Parent)
        {
            if (node == upper)
                return true;
        }
        return false;
    }

    // Near and straight ahead is best. Distances count between edges, so that wide controls are as near as they look.
    private static float Score(Rect start, Rect end, Vector2 way)
    {
        var ahead = Vector2.Dot(end.Center - start.Center, way);
        if (ahead <= 1)
            return 0;
        var across = new Vector2(MathF.Abs(way.Y), MathF.Abs(way.X));
        var aside = Gap(Vector2.Dot(start.Min, across), Vector2.Dot(start.Max, across), Vector2.Dot(end.Min, across), Vector2.Dot(end.Max, across));
        var size = (Vector2.Dot(start.Size, Vector2.Abs(way)) + Vector2.Dot(end.Size, Vector2.Abs(way))) / 2;
        var distance = Math.Max(0, ahead - size) + 1;
        // A control that overlaps in this direction lies beside the start, not ahead of it.
        if (ahead < size * 0.5f && aside > 0)
            return 0;
        var drift = MathF.Abs(Vector2.Dot(end.Center - start.Center, across)) * 0.05f;
        return 1 / (distance + aside * 3 + drift);
    }

    private static float Gap(float a0, float a1, float b0, float b1) => Math.Max(0, Math.Max(b0 - a1, a0 - b1));

    private static bool Takes(Selectable candidate) =>
        candidate.IsInteractable && candidate.Navigation != NavigationMode.None && !Passed.Contains(candidate);

    // A control that a window covers is out of reach. One that a list has scrolled away can be reached from inside the list.
    public static bool IsReachable(Selectable candidate, Selectable? from)
    {
        var center = candidate.RectTransform.ScreenRect.Center;
        if (RectClip.Around(candidate.Transform.Parent) is { } clip && clip.Hides(center))
            return from is not null && RectClip.Around(from.Transform.Parent) == clip;
        if (EventSystem.Current is not { } system)
            return true;
        var hit = system.Raycast(center).SceneObject;
        if (hit is null || Delivery.FindUpwards<Selectable>(hit) == candidate.SceneObject)
            return true;
        // Parts of a card that react only to pointers don't hide the card.
        var control = hit.GetComponentInParent<Selectable>();
        return control == candidate || control is { Navigation: NavigationMode.None } && IsBelow(control.Transform, candidate.Transform);
    }
}
