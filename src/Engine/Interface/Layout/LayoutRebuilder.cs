namespace Thornmaw.Engine;

/// <summary>
/// Gives every rectangle that asked for it a new layout, once a frame before drawing, and tells components of rectangles
/// whose size has changed.
/// </summary>
public static class LayoutRebuilder
{
    // Sizes that depend on wrapped text settle in two or three rounds. A layout that needs more contradicts itself.
    private const int MaximumRounds = 8;

    private static readonly List<RectTransform> Marked = [];
    private static readonly List<RectTransform> Current = [];
    private static List<RectTransform> _moved = [];
    private static List<RectTransform> _told = [];

    /// <summary>Asks for a new layout of whatever arranges this rectangle, and of everything below.</summary>
    public static void Mark(RectTransform? place)
    {
        if (!place.IsAlive())
            return;
        var root = RootOf(place);
        if (!Marked.Contains(root))
            Marked.Add(root);
    }

    /// <summary>Lays out this rectangle and everything below before it returns.</summary>
    public static void RebuildNow(RectTransform place)
    {
        Measure(place, 0);
        Arrange(place, 0);
        Measure(place, 1);
        Arrange(place, 1);
    }

    /// <summary>The rectangle was added, removed or reordered, so the group around it must arrange its children again.</summary>
    internal static void MarkGroupOf(RectTransform child)
    {
        if (child.Parent is RectTransform parent && Arranges(parent))
            Mark(parent);
    }

    internal static void Moved(RectTransform place) => _moved.Add(place);

    internal static void Update()
    {
        Canvases.FitToScreen();
        for (var round = 0; round < MaximumRounds; round++)
        {
            TellSizes();
            if (Marked.Count == 0)
                return;
            Current.AddRange(Marked);
            Marked.Clear();
            foreach (var place in Current)
                if (!place.IsDestroyed && place.SceneObject.ActiveInHierarchy)
                    RebuildNow(place);
            Current.Clear();
        }
        Marked.Clear();
    }

    internal static void Reset()
    {
        Marked.Clear();
        _moved.Clear();
    }

    private static void TellSizes()
    {
        (_moved, _told) = (_told, _moved);
        for (var i = 0; i < _told.Count; i++)
        {
            var place = _told[i];
            place.Listed();
            if (place.IsDestroyed)
                continue;
            var size = place.Rect.Size;
            if (size == place.KnownSize)
                continue;
            place.KnownSize = size;
            place.Tell(RectangleChange.Size);
        }
        _told.Clear();
    }

    // A layout inside another one depends on it: the outermost has to start.
    private static RectTransform RootOf(RectTransform place)
    {
        var root = place;
        while (root.Parent is RectTransform parent && Arranges(parent))
            root = parent;
        return root;
    }

    private static bool Arranges(RectTransform place)
    {
        var components = place.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
            if (components[i] is ILayoutGroup and Behaviour { IsActiveAndEnabled: true })
                return true;
        return false;
    }

    private static void Measure(RectTransform place, int axis)
    {
        if (!place.SceneObject.ActiveInHierarchy)
            return;
        for (var i = 0; i < place.Children.Count; i++)
            if (place.Children[i] is RectTransform child)
                Measure(child, axis);
        var components = place.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutElement element || components[i] is Behaviour { IsActiveAndEnabled: false })
                continue;
            if (axis == 0)
                element.CalculateLayoutInputHorizontal();
            else
                element.CalculateLayoutInputVertical();
        }
    }

    private static void Arrange(RectTransform place, int axis)
    {
        if (!place.SceneObject.ActiveInHierarchy)
            return;
        var components = place.SceneObject.Components;
        // Controllers that size their own object go first, since a group on the same object fills the resulting size.
        for (var round = 0; round < 2; round++)
        {
            for (var i = 0; i < components.Count; i++)
            {
                if (components[i] is not ILayoutController controller || components[i] is Behaviour { IsActiveAndEnabled: false })
                    continue;
                if (controller is ILayoutGroup == (round == 0))
                    continue;
                if (axis == 0)
                    controller.SetLayoutHorizontal();
                else
                    controller.SetLayoutVertical();
            }
        }
        for (var i = 0; i < place.Children.Count; i++)
            if (place.Children[i] is RectTransform child)
                Arrange(child, axis);
    }
}
