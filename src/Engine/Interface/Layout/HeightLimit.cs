using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Keeps a rectangle that stretches with its parent from growing higher than <see cref="PerWidth"/> times its width. The rest of
/// the parent's height stays free above and below.
/// </summary>
public sealed class HeightLimit : InterfaceBehaviour
{
    [Stored] private float _left;

    [Stored] public float PerWidth { get; set; } = 1;

    protected override void OnEnabled() => Fit();

    protected override void OnSizeChanged() => Fit();

    private void Fit()
    {
        var size = RectTransform.Rect.Size;
        var left = MathF.Max(0, size.Y + _left - size.X * PerWidth);
        if (left == _left)
            return;
        RectTransform.SizeDelta -= new Vector2(0, left - _left);
        _left = left;
    }
}
