using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Puts children of equal size into rows, as many in each as fit.</summary>
public sealed class GridLayout : LayoutGroup
{
    private Vector2 _cellSize = new(100, 100);
    private Vector2 _spacing;
    private int _columns;

    [Stored]
    public Vector2 CellSize
    {
        get => _cellSize;
        set => Change(ref _cellSize, value);
    }

    [Stored]
    public Vector2 Spacing
    {
        get => _spacing;
        set => Change(ref _spacing, value);
    }

    /// <summary>A fixed number of columns; 0 takes what the width allows.</summary>
    [Stored]
    public int Columns
    {
        get => _columns;
        set => Change(ref _columns, value);
    }

    /// <summary>Widens the cells until a full row fills the width.</summary>
    [Stored]
    public bool ExpandWidth
    {
        get;
        set => Change(ref field, value);
    }

    protected override LayoutSizes Measure(int axis)
    {
        if (axis == 0)
        {
            // Without a fixed number of columns, the grid prefers to be about square, and needs room for at least one column.
            var wanted = _columns > 0 ? _columns : (int)MathF.Ceiling(MathF.Sqrt(Children.Count));
            return new(Length(0, _columns > 0 ? _columns : 1), Length(0, wanted), 0);
        }
        var height = Length(1, (Children.Count + ColumnCount - 1) / ColumnCount);
        return new(height, height, 0);
    }

    protected override void Arrange(int axis)
    {
        var columns = ColumnCount;
        var count = axis == 0 ? Math.Min(columns, Children.Count) : (Children.Count + columns - 1) / columns;
        var start = StartOn(axis, Length(axis, count) - PaddingOn(axis));
        var size = _cellSize[axis];
        if (axis == 0 && ExpandWidth)
            (start, size) = (Padding.Left, (RectTransform.Rect.Width - PaddingOn(0) + _spacing.X) / columns - _spacing.X);
        for (var i = 0; i < Children.Count; i++)
        {
            var index = axis == 0 ? i % columns : i / columns;
            Place(Children[i], axis, start + index * (size + _spacing[axis]), size);
        }
    }

    private int ColumnCount
    {
        get
        {
            if (_columns > 0)
                return _columns;
            var room = RectTransform.Rect.Width - PaddingOn(0) + _spacing.X + 0.01f;
            return Math.Max(1, (int)(room / Math.Max(1, _cellSize.X + _spacing.X)));
        }
    }

    private float Length(int axis, int count) =>
        PaddingOn(axis) + Math.Max(0, count * (_cellSize[axis] + _spacing[axis]) - _spacing[axis]);
}
