namespace Thornmaw.Engine;

/// <summary>Opacity and interactivity of everything below it. Groups inside one another add up.</summary>
public sealed class CanvasGroup : InterfaceBehaviour
{
    private float _alpha = 1;
    private bool _interactable = true;
    private bool _blocksRaycasts = true;
    private bool _ignoreParentGroups;
    private bool _counts;

    [Stored]
    public float Alpha
    {
        get => _alpha;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_alpha == value)
                return;
            _alpha = value;
            Tell();
        }
    }

    /// <summary>Controls in this group react to players.</summary>
    [Stored]
    public bool Interactable
    {
        get => _interactable;
        set => Set(ref _interactable, value);
    }

    /// <summary>Pointers hit the graphics in this group; otherwise they pass through to what lies behind.</summary>
    [Stored]
    public bool BlocksRaycasts
    {
        get => _blocksRaycasts;
        set => Set(ref _blocksRaycasts, value);
    }

    [Stored]
    public bool IgnoreParentGroups
    {
        get => _ignoreParentGroups;
        set => Set(ref _ignoreParentGroups, value);
    }

    /// <summary>Opacity with that of all groups around.</summary>
    public float CombinedAlpha
    {
        get
        {
            var alpha = 1f;
            for (var group = this; group is not null; group = group.Outer)
                alpha *= group._alpha;
            return alpha;
        }
    }

    /// <summary>The nearest group at or above a place in the tree that is switched on.</summary>
    public static CanvasGroup? Around(Transform? place)
    {
        for (var node = place; node is not null; node = node.Parent)
            if (node.SceneObject.GetComponent<CanvasGroup>() is { _counts: true } group)
                return group;
        return null;
    }

    public static bool AllowsInteraction(Transform place)
    {
        for (var group = Around(place); group is not null; group = group.Outer)
            if (!group._interactable)
                return false;
        return true;
    }

    internal bool LetsRaysThrough
    {
        get
        {
            for (var group = this; group is not null; group = group.Outer)
                if (!group._blocksRaycasts)
                    return true;
            return false;
        }
    }

    protected override void OnEnabled() => Count(true);

    protected override void OnDisabled() => Count(false);

    private CanvasGroup? Outer => _ignoreParentGroups ? null : Around(Transform.Parent);

    private void Set(ref bool field, bool value)
    {
        if (field == value)
            return;
        field = value;
        Tell();
    }

    private void Count(bool counts)
    {
        _counts = counts;
        Canvas.Change(Transform);
        Tell();
    }

    private void Tell()
    {
        if (!SceneObject.ActiveInHierarchy)
            return;
        Canvas?.Redraw();
        RectTransform.TellAll(RectangleChange.CanvasGroup);
    }
}
