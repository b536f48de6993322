namespace Thornmaw.Engine;

/// <summary>Where children stand in the room that a layout leaves them.</summary>
public enum ChildAlign
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

/// <summary>Arranges its active children, and wants to be as large as they need.</summary>
public abstract class LayoutGroup : InterfaceBehaviour, ILayoutElement, ILayoutGroup
{
    private readonly List<RectTransform> _children = [];
    private readonly LayoutSizes[] _own = new LayoutSizes[2];
    private Edges _padding;
    private ChildAlign _childAlign;

    [Stored]
    public Edges Padding
    {
        get => _padding;
        set => Change(ref _padding, value);
    }

    [Stored]
    public ChildAlign ChildAlign
    {
        get => _childAlign;
        set => Change(ref _childAlign, value);
    }

    public float MinWidth => _own[0].Min;
    public float PreferredWidth => _own[0].Preferred;
    public float FlexibleWidth => _own[0].Flexible;
    public float MinHeight => _own[1].Min;
    public float PreferredHeight => _own[1].Preferred;
    public float FlexibleHeight => _own[1].Flexible;
    public int LayoutPriority => 0;

    public void CalculateLayoutInputHorizontal()
    {
        _children.Clear();
        for (var i = 0; i < Transform.Children.Count; i++)
            if (Transform.Children[i] is RectTransform child && child.SceneObject.ActiveInHierarchy && !IsIgnored(child))
                _children.Add(child);
        _own[0] = Measure(0);
    }

    public void CalculateLayoutInputVertical() => _own[1] = Measure(1);

    public void SetLayoutHorizontal() => Arrange(0);

    public void SetLayoutVertical() => Arrange(1);

    protected IReadOnlyList<RectTransform> Children => _children;

    protected abstract LayoutSizes Measure(int axis);

    protected abstract void Arrange(int axis);

    protected float PaddingOn(int axis) => axis == 0 ? _padding.Horizontal : _padding.Vertical;

    /// <summary>Distance from the left or upper side at which children that need so much room begin.</summary>
    protected float StartOn(int axis, float needed)
    {
        var free = RectTransform.Rect.Size[axis] - PaddingOn(axis) - needed;
        var part = axis == 0 ? (int)_childAlign % 3 : (int)_childAlign / 3;
        return (axis == 0 ? _padding.Left : _padding.Top) + free * part / 2;
    }

    /// <summary>Places a child by its distance from the left or upper side.</summary>
    protected static void Place(RectTransform child, int axis, float start, float size)
    {
        var (min, max, at) = (child.AnchorMin, child.AnchorMax, child.AnchoredPosition);
        min[axis] = max[axis] = axis;
        (child.AnchorMin, child.AnchorMax) = (min, max);
        child.SetSizeForLayout(axis, size);
        var pivot = child.Pivot[axis];
        at[axis] = axis == 0 ? start + size * pivot : -start - size * (1 - pivot);
        child.AnchoredPosition = at;
    }

    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Mark();
    }

    protected override void OnEnabled() => Mark();

    protected override void OnDisabled() => Mark();

    protected override void OnSizeChanged() => Mark();

    protected override void OnParentChanging() => Mark();

    protected override void OnParentChanged() => Mark();

    private void Mark()
    {
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark(RectTransform);
    }

    private static bool IsIgnored(RectTransform child)
    {
        var components = child.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
            if (components[i] is ILayoutIgnorer { IgnoreLayout: true } and not Behaviour { Enabled: false })
                return true;
        return false;
    }
}
