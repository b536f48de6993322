namespace Thornmaw.Engine;

/// <summary>Sizes for a layout that override those that the object would ask for by itself. −1 leaves a size as it is.</summary>
public sealed class LayoutElement : InterfaceBehaviour, ILayoutElement, ILayoutIgnorer
{
    private bool _ignoreLayout;
    private float _minWidth = -1;
    private float _minHeight = -1;
    private float _preferredWidth = -1;
    private float _preferredHeight = -1;
    private float _flexibleWidth = -1;
    private float _flexibleHeight = -1;
    private int _priority = 1;

    /// <summary>The layout group leaves the object where it is.</summary>
    [Stored]
    public bool IgnoreLayout
    {
        get => _ignoreLayout;
        set => Change(ref _ignoreLayout, value);
    }

    [Stored]
    public float MinWidth
    {
        get => _minWidth;
        set => Change(ref _minWidth, value);
    }

    [Stored]
    public float MinHeight
    {
        get => _minHeight;
        set => Change(ref _minHeight, value);
    }

    [Stored]
    public float PreferredWidth
    {
        get => _preferredWidth;
        set => Change(ref _preferredWidth, value);
    }

    [Stored]
    public float PreferredHeight
    {
        get => _preferredHeight;
        set => Change(ref _preferredHeight, value);
    }

    [Stored]
    public float FlexibleWidth
    {
        get => _flexibleWidth;
        set => Change(ref _flexibleWidth, value);
    }

    [Stored]
    public float FlexibleHeight
    {
        get => _flexibleHeight;
        set => Change(ref _flexibleHeight, value);
    }

    [Stored]
    public int LayoutPriority
    {
        get => _priority;
        set => Change(ref _priority, value);
    }

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() { }

    protected override void OnEnabled() => LayoutRebuilder.Mark(RectTransform);

    protected override void OnDisabled() => LayoutRebuilder.Mark(RectTransform);

    protected override void OnParentChanging() => LayoutRebuilder.Mark(RectTransform);

    protected override void OnParentChanged() => LayoutRebuilder.Mark(RectTransform);

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark(RectTransform);
    }
}
