namespace Thornmaw.Engine;

public enum FitMode
{
    Free,
    Minimum,
    Preferred,
}

/// <summary>Makes a rectangle as large as what it holds: a label as its text, a list as its rows.</summary>
public sealed class ContentFitter : InterfaceBehaviour, ILayoutController
{
    private FitMode _width;
    private FitMode _height;

    [Stored]
    public FitMode Width
    {
        get => _width;
        set => Change(ref _width, value);
    }

    [Stored]
    public FitMode Height
    {
        get => _height;
        set => Change(ref _height, value);
    }

    public void SetLayoutHorizontal() => Fit(0, _width);

    public void SetLayoutVertical() => Fit(1, _height);

    protected override void OnEnabled() => LayoutRebuilder.Mark(RectTransform);

    protected override void OnSizeChanged() => LayoutRebuilder.Mark(RectTransform);

    private void Fit(int axis, FitMode mode)
    {
        if (mode == FitMode.Free)
            return;
        var sizes = LayoutSizes.Of(RectTransform, axis);
        if (sizes.IsGiven)
            RectTransform.SetSize(axis, mode == FitMode.Minimum ? sizes.Min : sizes.Preferred);
    }

    private void Change(ref FitMode field, FitMode value)
    {
        field = value;
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark(RectTransform);
    }
}
