using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>An ability's shape on the ground while the ability is held. It is red while letting go would cancel.</summary>
public abstract class MobaShapePreview : MobaPreviewBase
{
    public Projector? preview;
    public Color validPreviewColor = new(0, 0.71f, 1, 0.29f);
    public Color cancelPreviewColor = new(1, 0, 0, 1);

    /// <summary>The size to show for an ability; null when the ability has another shape.</summary>
    protected abstract Vector2? SizeFor(int attackNum);

    protected override void OnEnabled()
    {
        MobaAbilityButtonsManager.PreviewAttackRange.AddListener(PreviewAttackRange);
        MobaAbilityButtonsManager.SkillShotCancel.AddListener(SkillShotCanceling);
        preview!.Enabled = false;
    }

    protected override void OnDisabled()
    {
        MobaAbilityButtonsManager.PreviewAttackRange.RemoveListener(PreviewAttackRange);
        MobaAbilityButtonsManager.SkillShotCancel.RemoveListener(SkillShotCanceling);
    }

    private void PreviewAttackRange(bool on, int attackNum)
    {
        var size = on ? SizeFor(attackNum) : null;
        preview!.Enabled = size != null;
        if (size == null)
            return;
        (preview.Size, preview.Color) = (size.Value, validPreviewColor);
    }

    private void SkillShotCanceling(bool cancel) => preview!.Color = cancel ? cancelPreviewColor : validPreviewColor;
}

/// <summary>The area of an ability that covers a circle. Its size is the radius, because its object is scaled by 2.</summary>
public sealed class MobaPreviewCircle : MobaShapePreview
{
    protected override Vector2? SizeFor(int attackNum) =>
        GetPreviewType(attackNum) == ShapeKind.Circle ? new(GetCircleRadius(attackNum)) : null;
}

/// <summary>The area of an ability with an outline of its own.</summary>
public class MobaPreviewPolygon : MobaShapePreview
{
    protected virtual bool TryShowPreview(bool show, int attackNum, PolygonColliderAsset? polygonAsset) => show;

    protected sealed override Vector2? SizeFor(int attackNum)
    {
        if (GetPreviewType(attackNum) != ShapeKind.Polygon)
            return null;
        var polygon = GetPolygonCollider(attackNum);
        return TryShowPreview(true, attackNum, polygon) ? polygon?.VisualSize ?? Vector2.One : null;
    }
}

/// <summary>The area of an ability that opens like a cone.</summary>
public sealed class MobaPreviewCone : MobaPreviewPolygon
{
    protected override bool TryShowPreview(bool show, int attackNum, PolygonColliderAsset? polygonAsset) =>
        show && polygonAsset?.PreviewShape == PreviewShape.Triangle;
}

/// <summary>The area of an ability that covers half a circle.</summary>
public sealed class MobaPreviewArc : MobaPreviewPolygon
{
    protected override bool TryShowPreview(bool show, int attackNum, PolygonColliderAsset? polygonAsset) =>
        show && polygonAsset?.PreviewShape == PreviewShape.HalfCircle;
}

/// <summary>The strip that an ability covers ahead of the hero.</summary>
public sealed class MobaPreviewRectangle : MobaShapePreview
{
    protected override Vector2? SizeFor(int attackNum) =>
        GetPreviewType(attackNum) == ShapeKind.Box ? GetImageScale(attackNum) : null;
}

/// <summary>How far an ability reaches. The range of the basic attack begins at the edge of the hero's body.</summary>
public sealed class MobaPreviewRing : MobaShapePreview
{
    protected override Vector2? SizeFor(int attackNum) =>
        new(2 * (GetLevelStats(attackNum).Range.AsFloat + (attackNum == 0 ? GetBodyRadius() : 0)));
}
