namespace Thornmaw.Engine;

/// <summary>Puts children in a row or a column. Room that is left over goes to those that are flexible.</summary>
public abstract class LineLayout(int line) : LayoutGroup
{
    private float _spacing;
    private bool _expandWidth;
    private bool _expandHeight;

    [Stored]
    public float Spacing
    {
        get => _spacing;
        set => Change(ref _spacing, value);
    }

    /// <summary>Treats every child as flexible.</summary>
    [Stored]
    public bool ExpandWidth
    {
        get => _expandWidth;
        set => Change(ref _expandWidth, value);
    }

    [Stored]
    public bool ExpandHeight
    {
        get => _expandHeight;
        set => Change(ref _expandHeight, value);
    }

    protected override LayoutSizes Measure(int axis)
    {
        var (min, preferred, flexible) = (0f, 0f, 0f);
        for (var i = 0; i < Children.Count; i++)
        {
            var child = SizesOf(Children[i], axis);
            if (axis == line)
            {
                var gap = i == 0 ? 0 : _spacing;
                (min, preferred, flexible) = (min + child.Min + gap, preferred + child.Preferred + gap, flexible + child.Flexible);
            }
            else
            {
                (min, preferred, flexible) = (Math.Max(min, child.Min), Math.Max(preferred, child.Preferred), Math.Max(flexible, child.Flexible));
            }
        }
        return new(min + PaddingOn(axis), preferred + PaddingOn(axis), flexible);
    }

    protected override void Arrange(int axis)
    {
        var room = RectTransform.Rect.Size[axis] - PaddingOn(axis);
        if (axis == line)
            ArrangeAlong(axis, room);
        else
            ArrangeAcross(axis, room);
    }

    private void ArrangeAlong(int axis, float room)
    {
        var whole = Measure(axis);
        var (min, preferred) = (whole.Min - PaddingOn(axis), whole.Preferred - PaddingOn(axis));
        // If room is short, every child gives up the same fraction of the difference between preferred and minimum size.
        var part = preferred > min ? Math.Clamp((room - min) / (preferred - min), 0, 1) : 1;
        var share = whole.Flexible > 0 ? Math.Max(0, room - preferred) / whole.Flexible : 0;
        var at = StartOn(axis, whole.Flexible > 0 ? Math.Max(room, min) : min + (preferred - min) * part);
        foreach (var child in Children)
        {
            var sizes = SizesOf(child, axis);
            var size = float.Lerp(sizes.Min, sizes.Preferred, part) + sizes.Flexible * share;
            Place(child, axis, at, size);
            at += size + _spacing;
        }
    }

    private void ArrangeAcross(int axis, float room)
    {
        foreach (var child in Children)
        {
            var sizes = SizesOf(child, axis);
            var size = sizes.Flexible > 0 ? Math.Max(room, sizes.Min) : Math.Clamp(room, sizes.Min, sizes.Preferred);
            Place(child, axis, StartOn(axis, size), size);
        }
    }

    private LayoutSizes SizesOf(RectTransform child, int axis)
    {
        var sizes = LayoutSizes.Of(child, axis);
        var expand = axis == 0 ? _expandWidth : _expandHeight;
        if (!sizes.IsGiven)
        {
            var size = child.NaturalSize(axis);
            sizes = new(expand ? 0 : size, size, sizes.Flexible);
        }
        return expand ? sizes with { Flexible = Math.Max(1, sizes.Flexible) } : sizes;
    }
}

/// <summary>Puts children side by side, from left to right, and centres them vertically unless told otherwise.</summary>
public sealed class HorizontalLayout : LineLayout
{
    public HorizontalLayout() : base(0) => ChildAlign = ChildAlign.Left;
}

/// <summary>Puts children one below the other, from the top down, as wide as there is room unless told otherwise.</summary>
public sealed class VerticalLayout : LineLayout
{
    public VerticalLayout() : base(1) => ExpandWidth = true;
}
