using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// A rectangle of the interface. Anchors are fractions of the parent's rectangle, the pivot a fraction of its own;
/// y grows upwards, as everywhere.
/// </summary>
public sealed class RectTransform : Transform
{
    private Pin _pin;
    private Vector2 _anchorMin = new(0.5f, 0.5f);
    private Vector2 _anchorMax = new(0.5f, 0.5f);
    private Vector2 _pivot = new(0.5f, 0.5f);
    private Vector2 _anchoredPosition;
    private Vector2 _sizeDelta = new(100, 100);
    private Vector2 _size;
    private Vector2 _naturalSize = new(float.NaN);
    private bool _hasOwnSize;
    private bool _placed;
    private bool _waiting;

    /// <summary>The canvas that last drew this rectangle and has to draw again when it moves.</summary>
    internal Canvas? DrawnBy;

    /// <summary>The size that components have been told.</summary>
    internal Vector2 KnownSize;

    /// <summary>
    /// Anchors and pivot in one word: a corner, an edge's middle, or a stretch along the parent. Stretched sides have no
    /// size of their own until one is given.
    /// </summary>
    [Stored]
    public Pin Pin
    {
        get => _pin;
        set
        {
            _pin = value;
            if (value == Pin.Custom)
                return;
            (_anchorMin, _anchorMax, _pivot) = Pins.Of(value);
            if (!_hasOwnSize)
                _sizeDelta = new(_anchorMin.X == _anchorMax.X ? _sizeDelta.X : 0, _anchorMin.Y == _anchorMax.Y ? _sizeDelta.Y : 0);
            MarkMoved();
        }
    }

    [Stored]
    public Vector2 AnchorMin
    {
        get => _anchorMin;
        set => Change(ref _anchorMin, value);
    }

    [Stored]
    public Vector2 AnchorMax
    {
        get => _anchorMax;
        set => Change(ref _anchorMax, value);
    }

    [Stored]
    public Vector2 Pivot
    {
        get => _pivot;
        set => Change(ref _pivot, value);
    }

    /// <summary>Where the pivot lies, measured from the anchors' reference point.</summary>
    [Stored, FormerName("Position")]
    public Vector2 AnchoredPosition
    {
        get => _anchoredPosition;
        set => Change(ref _anchoredPosition, value);
    }

    /// <summary>Size added to the distance between the anchors: the whole size when they coincide.</summary>
    [Stored, FormerName("Size")]
    public Vector2 SizeDelta
    {
        get => _sizeDelta;
        set
        {
            _hasOwnSize = true;
            _naturalSize = new(float.NaN);
            Change(ref _sizeDelta, value);
        }
    }

    /// <summary>Lower left corner, measured from the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => _anchoredPosition - _sizeDelta * _pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>Upper right corner, measured from the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot);
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>The rectangle in its own space, where the pivot is the origin.</summary>
    public Rect Rect
    {
        get
        {
            Place();
            return new(-_pivot * _size, _size);
        }
    }

    /// <summary>Degrees about the axis out of the screen.</summary>
    public float Angle
    {
        get => MathF.Atan2(2 * (LocalRotation.W * LocalRotation.Z + LocalRotation.X * LocalRotation.Y),
            1 - 2 * (LocalRotation.Y * LocalRotation.Y + LocalRotation.Z * LocalRotation.Z)) * 180 / MathF.PI;
        set => LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, value * MathF.PI / 180);
    }

    /// <summary>Gives the rectangle a size on one axis (0 width, 1 height), whatever its anchors are.</summary>
    public void SetSize(int axis, float size)
    {
        var delta = SizeDelta;
        delta[axis] = size - ParentRect.Size[axis] * (_anchorMax[axis] - _anchorMin[axis]);
        SizeDelta = delta;
    }

    /// <summary>Fills the parent, leaving so much free at every side.</summary>
    public void Fill(float margin = 0)
    {
        Pin = Pin.Fill;
        AnchoredPosition = Vector2.Zero;
        SizeDelta = new(-2 * margin);
    }

    /// <summary>Lower left, upper left, upper right, lower right, in the world.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var (rect, matrix) = (Rect, LocalToWorld);
        corners[0] = Vector3.Transform(new(rect.Min, 0), matrix);
        corners[1] = Vector3.Transform(new(rect.Min.X, rect.Max.Y, 0), matrix);
        corners[2] = Vector3.Transform(new(rect.Max, 0), matrix);
        corners[3] = Vector3.Transform(new(rect.Max.X, rect.Min.Y, 0), matrix);
    }

    /// <summary>The upright rectangle on the screen that holds all four corners.</summary>
    public Rect ScreenRect
    {
        get
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            GetWorldCorners(corners);
            var min = Vector3.Min(Vector3.Min(corners[0], corners[1]), Vector3.Min(corners[2], corners[3]));
            var max = Vector3.Max(Vector3.Max(corners[0], corners[1]), Vector3.Max(corners[2], corners[3]));
            return new(new(min.X, min.Y), new(max.X - min.X, max.Y - min.Y));
        }
    }

    /// <summary>A pixel of the screen as a point of this rectangle's own space; false if the rectangle is seen edge-on.</summary>
    public bool TryScreenToLocal(Vector2 screen, out Vector2 local)
    {
        var m = LocalToWorld;
        var determinant = m.M11 * m.M22 - m.M12 * m.M21;
        local = default;
        if (MathF.Abs(determinant) < 1e-9f)
            return false;
        var (x, y) = (screen.X - m.M41, screen.Y - m.M42);
        local = new((x * m.M22 - y * m.M21) / determinant, (y * m.M11 - x * m.M12) / determinant);
        return true;
    }

    public bool ContainsScreenPoint(Vector2 screen) => TryScreenToLocal(screen, out var local) && Rect.Contains(local);

    /// <summary>The size that the rectangle had before a layout stretched or squeezed it.</summary>
    internal float NaturalSize(int axis) => float.IsNaN(_naturalSize[axis]) ? Rect.Size[axis] : _naturalSize[axis];

    internal void SetSizeForLayout(int axis, float size)
    {
        var natural = new Vector2(NaturalSize(0), NaturalSize(1));
        SetSize(axis, size);
        _naturalSize = natural;
    }

    internal void Tell(RectangleChange change)
    {
        var components = SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
            (components[i] as Behaviour)?.Tell(change);
    }

    internal void TellAll(RectangleChange change)
    {
        if (!SceneObject.ActiveInHierarchy)
            return;
        Tell(change);
        for (var i = 0; i < Children.Count; i++)
            (Children[i] as RectTransform)?.TellAll(change);
    }

    internal void Listed() => _waiting = false;

    private Rect ParentRect => Parent is RectTransform parent ? parent.Rect : default;

    private protected override void Place()
    {
        if (_placed)
            return;
        _placed = true;
        var parent = ParentRect;
        _size = parent.Size * (_anchorMax - _anchorMin) + _sizeDelta;
        PlaceAt(Reference(parent) + _anchoredPosition);
    }

    private protected override void OnPlaced(Vector3 localPosition) =>
        _anchoredPosition = new Vector2(localPosition.X, localPosition.Y) - Reference(ParentRect);

    private protected override void OnMoved()
    {
        _placed = false;
        DrawnBy?.Follow();
        if (_waiting)
            return;
        _waiting = true;
        LayoutRebuilder.Moved(this);
    }

    internal override void OnActiveChanged() => LayoutRebuilder.MarkGroupOf(this);

    private protected override void OnReordered()
    {
        Canvas.Change(this);
        LayoutRebuilder.MarkGroupOf(this);
    }

    private protected override void BeforeParentChange()
    {
        TellAll(RectangleChange.ParentChanging);
        LayoutRebuilder.MarkGroupOf(this);
        Canvas.Change(this);
    }

    private protected override void AfterParentChange()
    {
        Canvas.Change(this);
        LayoutRebuilder.MarkGroupOf(this);
        TellAll(RectangleChange.ParentChanged);
        TellAll(RectangleChange.CanvasGroup);
    }

    private Vector2 Reference(Rect parent) => parent.At(_anchorMin + (_anchorMax - _anchorMin) * _pivot);

    private void SetOffsets(Vector2 min, Vector2 max)
    {
        SizeDelta = max - min;
        AnchoredPosition = min + _sizeDelta * _pivot;
    }
}
