using System.Numerics;
using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>Hides what its children draw outside of this rectangle, and keeps pointers from reaching it there.</summary>
public sealed class RectClip : InterfaceBehaviour
{
    // Shadows and outlines reach over the rectangle that they belong to.
    private const float Overhang = 64;

    private float _radius;

    [Stored]
    public float Radius
    {
        get => _radius;
        set
        {
            _radius = value;
            Canvas?.Redraw();
        }
    }

    /// <summary>The nearest clip at or above a place in the tree, on the same canvas.</summary>
    internal static RectClip? Around(Transform? place)
    {
        for (var node = place; node is not null; node = node.Parent)
        {
            if (node.SceneObject.GetComponent<RectClip>() is { IsActiveAndEnabled: true } clip)
                return clip;
            if (node.SceneObject.GetComponent<Canvas>() is not null)
                return null;
        }
        return null;
    }

    internal void Apply(SKCanvas target)
    {
        Outer?.Apply(target);
        var before = target.TotalMatrix;
        target.Concat(RectTransform.DrawingMatrix());
        var size = RectTransform.Rect.Size;
        if (_radius > 0)
        {
            using var corners = new SKRoundRect(SKRect.Create(size.X, size.Y), _radius);
            target.ClipRoundRect(corners, antialias: true);
        }
        else
        {
            target.ClipRect(SKRect.Create(size.X, size.Y), antialias: true);
        }
        target.SetMatrix(before);
    }

    internal bool Hides(RectTransform graphic)
    {
        var visible = RectTransform.ScreenRect.Grow(Overhang * Math.Max(graphic.WorldScale.X, graphic.WorldScale.Y));
        return !visible.Overlaps(graphic.ScreenRect) || Outer?.Hides(graphic) == true;
    }

    internal bool Hides(Vector2 screen) => !RectTransform.ContainsScreenPoint(screen) || Outer?.Hides(screen) == true;

    protected override void OnEnabled() => Canvas.Change(Transform);

    protected override void OnDisabled() => Canvas.Change(Transform);

    private RectClip? Outer => SceneObject.GetComponent<Canvas>() is null ? Around(Transform.Parent) : null;
}
