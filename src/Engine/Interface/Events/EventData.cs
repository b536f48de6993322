using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>What handlers are told about an event.</summary>
public class BaseEventData(EventSystem system)
{
    public EventSystem EventSystem { get; } = system;

    /// <summary>The selected object; setting it selects another one.</summary>
    public SceneObject? SelectedObject
    {
        get => EventSystem.SelectedObject;
        set => EventSystem.Select(value, this);
    }
}

public enum MoveDirection
{
    Left,
    Up,
    Right,
    Down,
    None,
}

/// <summary>A step from one control to the next, by keys or stick.</summary>
public sealed class AxisEventData(EventSystem system) : BaseEventData(system)
{
    public Vector2 MoveVector { get; set; }

    public MoveDirection MoveDirection { get; set; } = MoveDirection.None;
}

public enum PointerButton
{
    Left,
    Right,
    Middle,
}

/// <summary>One pointer: a mouse button, a finger or the virtual cursor. The same object lives as long as the pointer.</summary>
public sealed class PointerEventData(EventSystem system) : BaseEventData(system)
{
    /// <summary>The mouse: −1 for the left button, −2 right, −3 middle. A finger has its own id.</summary>
    public int PointerId { get; set; } = -1;

    public PointerButton Button { get; set; }

    /// <summary>Pixels of the screen from the bottom left.</summary>
    public Vector2 Position { get; set; }

    /// <summary>Movement since the last frame.</summary>
    public Vector2 Delta { get; set; }

    public Vector2 PressPosition { get; set; }

    /// <summary>The camera that saw what was pressed; nothing for canvases.</summary>
    public Camera? PressCamera { get; set; }

    public Vector2 ScrollDelta { get; set; }

    /// <summary>What lies under the pointer.</summary>
    public RaycastResult CurrentRaycast { get; set; }

    public RaycastResult PressRaycast { get; set; }

    /// <summary>The object under the pointer that was last entered.</summary>
    public SceneObject? PointerEnter { get; set; }

    /// <summary>The object that took the press.</summary>
    public SceneObject? PointerPress { get; set; }

    public SceneObject? PointerClick { get; set; }

    /// <summary>The object that is or may be dragged.</summary>
    public SceneObject? PointerDrag { get; set; }

    public bool Dragging { get; set; }

    /// <summary>False starts the drag with the first movement.</summary>
    public bool UseDragThreshold { get; set; } = true;

    /// <summary>False when the press can no longer become a click.</summary>
    public bool EligibleForClick { get; set; }

    /// <summary>The last press has become a click.</summary>
    public bool HasClicked { get; set; }

    /// <summary>Presses of the same object in quick succession.</summary>
    public int ClickCount { get; set; }

    public double ClickTime { get; set; }

    /// <summary>Everything that has been entered and not been left, from the inside out.</summary>
    public List<SceneObject> Hovered { get; } = [];

    internal SceneObject? LastPress;
}

/// <summary>Something that a pointer points at.</summary>
/// <param name="Distance">From the camera; 0 on canvases.</param>
public readonly record struct RaycastResult(SceneObject? SceneObject, Raycaster? Module, float Distance, Vector3 WorldPosition)
{
    public bool IsValid => SceneObject.IsAlive();
}
