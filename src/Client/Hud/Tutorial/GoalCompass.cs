using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Points from the middle of the screen towards a mission's marker for as long as that is out of sight.</summary>
public sealed class GoalCompass : Behaviour
{
    /// <summary>How far from the middle a marker counts as seen, as parts of the screen. The text covers the lowest part.</summary>
    private static readonly Vector2 Seen = new(0.46f, 0.36f);

    /// <summary>Half the axes of the ellipse on which the needle runs.</summary>
    private static readonly Vector2 Orbit = new(430, 270);

    public CampaignUIManager campaign = null!;
    public RectTransform needle = null!;

    protected override void OnLateFrame()
    {
        var way = WayToHiddenGoal();
        needle.SceneObject.SetActive(way != null);
        if (way is not { } direction)
            return;
        needle.AnchoredPosition = direction * Orbit;
        // The picture points down.
        needle.LocalRotation = Rotations.Euler(0, 0, float.RadiansToDegrees(MathF.Atan2(direction.Y, direction.X)) + 90);
    }

    private Vector2? WayToHiddenGoal()
    {
        if (campaign.Goal is not { } goal || Camera.Main is not { } camera || ViewHelper.localPlayerView.OrNothing() is not { } hero)
            return null;
        var point = camera.WorldToViewport(goal.Position with { Y = 0 });
        if (point.Z > 0 && MathF.Abs(point.X - 0.5f) < Seen.X && MathF.Abs(point.Y - 0.5f) < Seen.Y)
            return null;
        var way = goal.Position - hero.Transform.Position;
        return Vector2.Normalize(new(way.X, way.Z));
    }
}
