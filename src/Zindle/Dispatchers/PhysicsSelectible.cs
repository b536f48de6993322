using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.Events;
using ZindleTools.Utilities;

namespace ZindleTools.Dispatchers;

/// <summary>What the directions of keys and sticks mean for an object in the world.</summary>
public enum NavigationOrientation
{
    Camera = 0,
    World = 1,
    Local = 2,
}

/// <summary>An object in the world that players can point at, press and reach with keys, like a button of the interface.</summary>
public class PhysicsSelectible : EventSystemDispatcher, IDeselectHandler, IMoveHandler, IPointerDownHandler, IPointerEnterHandler,
    IPointerExitHandler, IPointerUpHandler, ISelectHandler
{
    private static readonly List<PhysicsSelectible> s_selectibles = [];

    [Stored] private bool m_interactible = true;
    [Stored] private Collider? m_collider;
    [Stored] private NavigationMode m_navigation;
    [Stored] private NavigationOrientation m_navigationOrientation;
    public PhysicsSelectible? selectOnLeft;
    public PhysicsSelectible? selectOnUp;
    public PhysicsSelectible? selectOnRight;
    public PhysicsSelectible? selectOnDown;
    public BaseEventDataEvent OnSelected = new("Event Data");
    public BaseEventDataEvent OnDeselected = new("Event Data");
    public PointerEventDataEvent OnEntered = new("Event Data");
    public PointerEventDataEvent OnExited = new("Event Data");
    private Renderer? m_renderer;
    private bool pointerIsInside;
    private bool pointerIsDown;
    private bool isSelected;

    public enum SelectionState
    {
        Normal = 0,
        Highlighted = 1,
        Pressed = 2,
        Disabled = 3,
    }

    /// <summary>Every enabled one, in the order of enabling.</summary>
    public static IReadOnlyList<PhysicsSelectible> allSelectibles => s_selectibles;

    /// <summary>Whether it may be selected and reached.</summary>
    public bool interactible
    {
        get => m_interactible;
        set
        {
            if (this.TrySetProperty(ref m_interactible, value))
                LoseSelectionWhenOff();
        }
    }

    public Collider? selectionCollider { get => m_collider; set => m_collider = value; }
    public NavigationMode navigation { get => m_navigation; set => m_navigation = value; }
    public NavigationOrientation orientation { get => m_navigationOrientation; set => m_navigationOrientation = value; }
    public SelectionState selectionState { get; private set; }
    public Renderer? Renderer => this.GetComponent(ref m_renderer);

    public bool IsInteractable() => m_interactible;
    public virtual bool IsActive() => IsActiveAndEnabled;
    public bool IsPressed() => IsActive() && pointerIsInside && pointerIsDown;

    public virtual void Select()
    {
        if (EventSystem.Current is { IsChangingSelection: false } system)
            system.Select(SceneObject);
    }

    public virtual PhysicsSelectible? FindSelectibleOnLeft() => Find(selectOnLeft, NavigationMode.Horizontal, -Axes().Right);
    public virtual PhysicsSelectible? FindSelectibleOnRight() => Find(selectOnRight, NavigationMode.Horizontal, Axes().Right);
    public virtual PhysicsSelectible? FindSelectibleOnUp() => Find(selectOnUp, NavigationMode.Vertical, Axes().Up);
    public virtual PhysicsSelectible? FindSelectibleOnDown() => Find(selectOnDown, NavigationMode.Vertical, -Axes().Up);

    public virtual void OnMove(AxisEventData data)
    {
        var next = data.MoveDirection switch
        {
            MoveDirection.Left => FindSelectibleOnLeft(),
            MoveDirection.Up => FindSelectibleOnUp(),
            MoveDirection.Right => FindSelectibleOnRight(),
            MoveDirection.Down => FindSelectibleOnDown(),
            _ => null,
        };
        if (next.IsAlive() && next.IsActive())
            data.SelectedObject = next.SceneObject;
    }

    public virtual void OnPointerDown(PointerEventData data)
    {
        if (data.Button != PointerButton.Left)
            return;
        if (IsInteractable() && m_navigation != NavigationMode.None && EventSystem.Current is { IsChangingSelection: false } system)
            system.Select(SceneObject, data);
        pointerIsDown = true;
        Refresh(data);
    }

    public virtual void OnPointerUp(PointerEventData data)
    {
        if (data.Button != PointerButton.Left)
            return;
        pointerIsDown = false;
        Refresh(data);
    }

    public virtual void OnPointerEnter(PointerEventData data)
    {
        pointerIsInside = true;
        Refresh(data);
        OnEntered.Invoke(data);
    }

    public virtual void OnPointerExit(PointerEventData data)
    {
        pointerIsInside = false;
        Refresh(data);
        OnExited.Invoke(data);
    }

    public virtual void OnSelect(BaseEventData data)
    {
        isSelected = true;
        Refresh(data);
        OnSelected.Invoke(data);
    }

    public virtual void OnDeselect(BaseEventData data)
    {
        isSelected = false;
        Refresh(data);
        OnDeselected.Invoke(data);
    }

    /// <summary>Forgets pointer and selection, and raises OnExited and OnDeselected if there were any.</summary>
    public virtual void InstantClearState()
    {
        var (wasInside, wasSelected) = (pointerIsInside, isSelected);
        (pointerIsInside, pointerIsDown, isSelected) = (false, false, false);
        if (EventSystem.Current is not { } system)
            return;
        var data = new PointerEventData(system);
        if (wasInside)
            OnExited.Invoke(data);
        if (wasSelected)
            OnDeselected.Invoke(data);
    }

    protected override void OnCreated() => this.RequireComponent<Collider, BoxCollider>(ref m_collider);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        s_selectibles.Add(this);
        selectionState = isSelected ? SelectionState.Highlighted : SelectionState.Normal;
    }

    protected override void OnDisabled()
    {
        s_selectibles.Remove(this);
        InstantClearState();
    }

    protected override void OnValidate()
    {
        base.OnValidate();
        if (IsActiveAndEnabled)
            LoseSelectionWhenOff();
    }

    private void LoseSelectionWhenOff()
    {
        if (!IsInteractable() && EventSystem.Current is { IsChangingSelection: false } system && system.SelectedObject == SceneObject)
            system.Select(null);
    }

    private (Vector3 Right, Vector3 Up) Axes() => (m_navigationOrientation, Camera.Main) switch
    {
        (NavigationOrientation.World, _) => (Vector3.UnitX, Vector3.UnitZ),
        (NavigationOrientation.Camera, { } camera) => (camera.Transform.Right, camera.Transform.Up),
        _ => (Transform.Right, Transform.Forward),
    };

    // The nearer a candidate and the straighter the way to it, the better.
    private PhysicsSelectible? Find(PhysicsSelectible? named, NavigationMode needed, Vector3 direction)
    {
        if (m_navigation == NavigationMode.Explicit)
            return named;
        if (!m_navigation.HasFlag(needed))
            return null;
        PhysicsSelectible? best = null;
        var bestScore = 0f;
        foreach (var candidate in s_selectibles)
        {
            if (candidate == this || !candidate.IsInteractable() || candidate.m_navigation == NavigationMode.None)
                continue;
            var way = candidate.Transform.Position - Transform.Position;
            var score = Vector3.Dot(direction, way) / way.LengthSquared();
            if (score > bestScore)
                (best, bestScore) = (candidate, score);
        }
        return best;
    }

    private void Refresh(BaseEventData data)
    {
        if (!IsActive() || !IsInteractable())
            return;
        selectionState = IsPressed() ? SelectionState.Pressed
            : isSelected || IsHighlightedBy(data) ? SelectionState.Highlighted
            : SelectionState.Normal;
    }

    // A press that began here keeps the highlight while the pointer strays; one that began elsewhere never gives it.
    private bool IsHighlightedBy(BaseEventData data)
    {
        if (data is not PointerEventData pointer)
            return pointerIsInside;
        var beganHere = pointer.PointerPress == SceneObject;
        return pointerIsDown ? !pointerIsInside && beganHere : pointerIsInside && (beganHere || pointer.PointerPress is null);
    }
}
