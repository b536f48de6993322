using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// A window onto something larger. Fingers and mouse push the content, the wheel and the thumbs move it, and whatever
/// keys select inside it comes into sight.
/// </summary>
public class ScrollView : InterfaceBehaviour, IInitializePotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler
{
    private const float Friction = 0.02f;
    private const float SpringTime = 0.08f;

    /// <summary>
    /// After so many seconds, half of a dragged list's speed comes from the hand's latest movement. Counted in pictures, a list would stop or
    /// fly off on a fast screen, which shows several between two reports of a finger.
    /// </summary>
    private const float HalfLife = 1 / 60f;

    /// <summary>Units a second. A press on a list that scrolls faster is meant to stop it, not to press what passes by.</summary>
    private const float RunningSpeed = 60;

    private Vector2 _velocity;
    private Vector2 _grabbedAt;
    private Vector2 _contentAt;

    /// <summary>The pointer that pushes the content: the last one that began to. Others may rest on the list meanwhile.</summary>
    private int? _hand;

    private long _draggedInFrame;
    private Vector2 _told = new(-1);
    private SceneObject? _lastSelected;
    [Stored] private ScrollThumb? _horizontalThumb;
    [Stored] private ScrollThumb? _verticalThumb;

    /// <summary>The scrolled content; a list is built when there is none.</summary>
    [Stored] public RectTransform? Content { get; set; }

    [Stored] public bool Horizontal { get; set; }
    [Stored] public bool Vertical { get; set; } = true;

    /// <summary>Keeps scrolling for a while after a drag ends.</summary>
    [Stored] public bool Inertia { get; set; } = true;

    /// <summary>Units for one line of the wheel.</summary>
    [Stored] public float WheelStep { get; set; } = 90;

    [Stored] public bool ShowThumbs { get; set; } = true;

    /// <summary>Raised with the normalised position whenever it changes.</summary>
    [Stored] public EngineEvent<Vector2> OnValueChanged { get; } = new();

    /// <summary>0 0 shows the lower left end of the content, 1 1 the upper right.</summary>
    public Vector2 NormalizedPosition
    {
        get => new(Normalized(0), Normalized(1));
        set
        {
            SetNormalized(0, value.X);
            SetNormalized(1, value.Y);
        }
    }

    public float HorizontalNormalizedPosition
    {
        get => Normalized(0);
        set => SetNormalized(0, value);
    }

    public float VerticalNormalizedPosition
    {
        get => Normalized(1);
        set => SetNormalized(1, value);
    }

    /// <summary>Moves the content by as little as it takes to see something in it.</summary>
    public void ScrollTo(RectTransform target)
    {
        if (!Content.IsAlive())
            return;
        Span<Vector3> corners = stackalloc Vector3[4];
        target.GetWorldCorners(corners);
        var toView = RectTransform.WorldToLocal;
        var box = Rect.Between(Flat(Vector3.Transform(corners[0], toView)), Flat(Vector3.Transform(corners[2], toView))).Grow(12);
        var view = RectTransform.Rect;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!(axis == 0 ? Horizontal : Vertical))
                continue;
            if (box.Max[axis] > view.Max[axis])
                Shift(axis, view.Max[axis] - box.Max[axis]);
            else if (box.Min[axis] < view.Min[axis])
                Shift(axis, view.Min[axis] - box.Min[axis]);
        }

        static Vector2 Flat(Vector3 point) => new(point.X, point.Y);
    }

    public void OnInitializePotentialDrag(PointerEventData data)
    {
        if (_velocity.Length() > RunningSpeed)
            data.EligibleForClick = false;
        _velocity = Vector2.Zero;
    }

    public virtual void OnBeginDrag(PointerEventData data)
    {
        if (data.Button != PointerButton.Left || !Content.IsAlive())
            return;
        _hand = RectTransform.TryScreenToLocal(data.PressPosition, out _grabbedAt) ? data.PointerId : null;
        _contentAt = Content.AnchoredPosition;
    }

    public virtual void OnDrag(PointerEventData data)
    {
        if (data.PointerId != _hand || !RectTransform.TryScreenToLocal(data.Position, out var local))
            return;
        _draggedInFrame = Clock.FrameCount;
        var wanted = _contentAt + local - _grabbedAt;
        for (var axis = 0; axis < 2; axis++)
        {
            if (!(axis == 0 ? Horizontal : Vertical))
                continue;
            var before = Content!.AnchoredPosition[axis];
            Shift(axis, wanted[axis] - before);
            // Beyond its end the content follows ever more slowly, so that the hand feels the end.
            var beyond = Beyond(axis);
            if (beyond != 0)
                Shift(axis, beyond - Rubber(beyond, RectTransform.Rect.Size[axis]));
            var seconds = Math.Max(Clock.UnscaledFrameTime, 0.001f);
            _velocity[axis] = float.Lerp((Content.AnchoredPosition[axis] - before) / seconds, _velocity[axis], PartKept(seconds));
        }
    }

    public virtual void OnEndDrag(PointerEventData data)
    {
        if (data.PointerId != _hand)
            return;
        _hand = null;
        if (!Inertia)
            _velocity = Vector2.Zero;
    }

    public virtual void OnScroll(PointerEventData data)
    {
        var axis = Vertical ? 1 : 0;
        var lines = data.ScrollDelta.Y != 0 ? data.ScrollDelta.Y : data.ScrollDelta.X;
        Shift(axis, (axis == 1 ? -lines : lines) * WheelStep);
        Shift(axis, Beyond(axis));
        _velocity = Vector2.Zero;
    }

    protected override void OnCreated()
    {
        if (GetComponent<Graphic>() is null)
            SceneObject.AddComponent<Image>().Color = Color.Clear;
        SceneObject.GetOrAddComponent<RectClip>();
        if (Content.IsAlive())
            return;
        if (Transform.Children.Count > 0)
        {
            Content = Transform.Children[0] as RectTransform;
            return;
        }
        var list = Parts.Add<VerticalLayout>("Content", Transform, Pin.FillTop);
        list.SceneObject.AddComponent<ContentFitter>().Height = FitMode.Preferred;
        Content = list.RectTransform;
    }

    protected override void OnLateFrame()
    {
        if (!Content.IsAlive())
            return;
        FollowSelection();
        if (_hand is null)
            Glide(Clock.UnscaledFrameTime);
        else if (_draggedInFrame != Clock.FrameCount)
            _velocity *= PartKept(Clock.UnscaledFrameTime);
        ShowThumb(ref _horizontalThumb, 0, Horizontal);
        ShowThumb(ref _verticalThumb, 1, Vertical);
        var position = NormalizedPosition;
        if (position == _told)
            return;
        _told = position;
        OnValueChanged.Invoke(position);
    }

    internal float VisiblePart(int axis)
    {
        var whole = Content.IsAlive() ? Content.Rect.Size[axis] : 0;
        return whole <= 0 ? 1 : Math.Min(1, RectTransform.Rect.Size[axis] / whole);
    }

    internal void StopGliding() => _velocity = Vector2.Zero;

    /// <summary>Never less than half: on a slow screen, the hand may have moved for only a part of the last picture.</summary>
    private static float PartKept(float seconds) => MathF.Pow(0.5f, MathF.Min(seconds / HalfLife, 1));

    private void Glide(float seconds)
    {
        for (var axis = 0; axis < 2; axis++)
        {
            if (!(axis == 0 ? Horizontal : Vertical))
                continue;
            var beyond = Beyond(axis);
            if (MathF.Abs(beyond) > 0.01f)
            {
                var back = MathF.Abs(beyond) < 0.5f ? beyond : beyond * (1 - MathF.Exp(-seconds / SpringTime));
                Shift(axis, back);
                _velocity[axis] = 0;
            }
            else if (_velocity[axis] != 0)
            {
                _velocity[axis] *= MathF.Pow(Friction, seconds);
                if (MathF.Abs(_velocity[axis]) < 4)
                    _velocity[axis] = 0;
                Shift(axis, _velocity[axis] * seconds);
            }
        }
    }

    private void FollowSelection()
    {
        var selected = EventSystem.Current?.SelectedObject;
        if (selected == _lastSelected)
            return;
        _lastSelected = selected;
        if (selected?.RectTransform is not { } target || Devices.LastController == ControllerType.Mouse)
            return;
        for (var node = target.Parent; node is not null; node = node.Parent)
            if (node == Content)
                ScrollTo(target);
    }

    private void ShowThumb(ref ScrollThumb? thumb, int axis, bool wanted)
    {
        var shown = wanted && ShowThumbs && VisiblePart(axis) < 0.999f;
        if (shown && !thumb.IsAlive())
            thumb = ScrollThumb.Make(this, axis);
        if (!thumb.IsAlive())
            return;
        thumb.SceneObject.SetActive(shown);
        if (shown)
            thumb.Show(Normalized(axis), VisiblePart(axis));
    }

    private float ContentStart(int axis) => Content!.LocalPosition[axis] + Content.Rect.Min[axis];

    /// <summary>How far the content has to move back if it was pulled beyond one of its ends.</summary>
    private float Beyond(int axis)
    {
        if (!Content.IsAlive())
            return 0;
        var (view, start, length) = (RectTransform.Rect, ContentStart(axis), Content.Rect.Size[axis]);
        var (atStart, atEnd) = (view.Min[axis] - start, view.Max[axis] - start - length);
        // Content that fits stays at its beginning: left, or at the top.
        if (length <= view.Size[axis])
            return axis == 0 ? atStart : atEnd;
        return atStart < 0 ? atStart : atEnd > 0 ? atEnd : 0;
    }

    private static float Rubber(float beyond, float view) =>
        MathF.Sign(beyond) * (1 - 1 / (MathF.Abs(beyond) * 0.55f / Math.Max(1, view) + 1)) * view;

    private float Normalized(int axis)
    {
        if (!Content.IsAlive())
            return 0;
        var hidden = Content.Rect.Size[axis] - RectTransform.Rect.Size[axis];
        return hidden <= 0 ? axis : (RectTransform.Rect.Min[axis] - ContentStart(axis)) / hidden;
    }

    private void SetNormalized(int axis, float value)
    {
        if (!Content.IsAlive())
            return;
        var hidden = Content.Rect.Size[axis] - RectTransform.Rect.Size[axis];
        if (hidden > 0)
            Shift(axis, RectTransform.Rect.Min[axis] - value * hidden - ContentStart(axis));
        _velocity[axis] = 0;
    }

    private void Shift(int axis, float by)
    {
        if (by == 0 || !Content.IsAlive())
            return;
        var at = Content.AnchoredPosition;
        at[axis] += by;
        Content.AnchoredPosition = at;
    }
}
