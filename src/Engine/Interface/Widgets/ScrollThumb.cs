namespace Thornmaw.Engine;

/// <summary>The bar at the edge of a scroll view that shows which part is seen, and can be dragged.</summary>
internal sealed class ScrollThumb : Selectable, IDragHandler, IInitializePotentialDragHandler
{
    private const float Thickness = 10;
    private const float Inset = 6;

    [Stored] private ScrollView? _view;
    [Stored] private int _axis;

    public static ScrollThumb Make(ScrollView view, int axis)
    {
        var pin = axis == 0 ? Pin.FillBottom : Pin.FillRight;
        var image = Parts.Shape("Thumb", view.Transform, "Thumb", pin, axis == 0 ? new(-2 * Inset, Thickness) : new(Thickness, -2 * Inset));
        image.SceneObject.AddComponent<LayoutElement>().IgnoreLayout = true;
        image.RectTransform.AnchoredPosition = axis == 0 ? new(0, Inset) : new(-Inset, 0);
        var thumb = image.SceneObject.AddComponent<ScrollThumb>();
        (thumb._view, thumb._axis, thumb.Navigation) = (view, axis, NavigationMode.None);
        return thumb;
    }

    public void Show(float position, float visiblePart)
    {
        var length = Math.Max(0.08f, visiblePart);
        var start = Math.Clamp(position, 0, 1) * (1 - length);
        var (min, max) = (RectTransform.AnchorMin, RectTransform.AnchorMax);
        (min[_axis], max[_axis]) = (start, start + length);
        (RectTransform.AnchorMin, RectTransform.AnchorMax) = (min, max);
    }

    public void OnInitializePotentialDrag(PointerEventData data) => data.UseDragThreshold = false;

    public void OnDrag(PointerEventData data)
    {
        if (!_view.IsAlive())
            return;
        var free = _view.RectTransform.ScreenRect.Size[_axis] * (1 - Math.Max(0.08f, _view.VisiblePart(_axis)));
        if (free <= 0)
            return;
        var position = _view.NormalizedPosition;
        position[_axis] = Math.Clamp(position[_axis] + data.Delta[_axis] / free, 0, 1);
        _view.NormalizedPosition = position;
        _view.StopGliding();
    }
}
