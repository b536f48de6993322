using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Points with the cursor that a gamepad moves over the screen.</summary>
public sealed class VirtualCursorInputModule : CursorInputModule
{
    public bool HoveringOverSceneobject => FocusedObject != null;

    // Checked before the frame's clicks, so that the first click after a return to the mouse counts where the mouse is.
    public override bool ShouldActivate => !VirtualCursor.IsOutdone;
}

/// <summary>
/// The pointer for players with a gamepad. It appears when they use the gamepad, in scenes that allow it, and goes when they
/// use the mouse or a finger.
/// </summary>
public sealed class VirtualCursor : Behaviour
{
    /// <summary>The scenes whose screens need a pointer.</summary>
    private static readonly string[] MenuScenes = ["splash", "Menu"];

    public VirtualCursorInputModule? virtualCursorInputModule;
    public Animator? animator;

    /// <summary>Shown with the cursor.</summary>
    public Canvas? Canvas;

    public RectTransform? cursor;

    /// <summary>Canvas pixels that a fully pushed stick crosses in a second.</summary>
    public float cursorSpeed = 10;

    [ControlName] public string horizontalAxisName = "Horizontal";
    [ControlName] public string verticalAxisName = "Vertical";

    /// <summary>Move the cursor over the open map, while the other stick goes on walking.</summary>
    public string mapHorizontalAxisName = "AbilityHorizontal";

    public string mapVerticalAxisName = "AbilityVertical";

    private bool isActive;

    static VirtualCursor() => GameLoop.WasReset += () => (AllowInScene, PointsAtMap) = (true, false);

    /// <summary>Screens set it when they need the cursor; loading a scene resets it.</summary>
    public static bool AllowInScene { get; set; } = true;

    /// <summary>The map is open for a ping.</summary>
    public static bool PointsAtMap { get; set; }

    /// <summary>Somebody points with the mouse or a finger.</summary>
    internal static bool IsOutdone => Devices.LastController == ControllerType.Mouse || Devices.Touches.Count > 0;

    private static bool IsFreeToPoint => AllowInScene || LockstepGame.Running && LockstepGame.WatchingMatch;

    // In a popup the stick moves the selection.
    private static bool IsWanted => (IsFreeToPoint || PointsAtMap) && !EventSystem.IsModal;

    protected override void OnEnabled() => Scenes.Loaded += SceneLoaded;

    protected override void OnDisabled() => Scenes.Loaded -= SceneLoaded;

    protected override void OnFrame()
    {
        if (!isActive)
        {
            if (!IsWanted || Devices.LastController != ControllerType.Joystick)
                return;
            SetActive(true);
            cursor!.AnchoredPosition = Vector2.Zero;
        }
        else if (IsOutdone || !IsWanted)
        {
            SetActive(false);
            return;
        }
        Move();
    }

    private static void SceneLoaded(Scene scene, SceneLoadMode mode) => AllowInScene = Array.IndexOf(MenuScenes, scene.Name) >= 0;

    private void SetActive(bool active)
    {
        isActive = active;
        virtualCursorInputModule!.Enabled = active;
        Canvas!.Enabled = active;
    }

    private void Move()
    {
        animator.OrNothing()?.SetBool("Hovering", virtualCursorInputModule!.HoveringOverSceneobject);
        var half = ((RectTransform)Transform).Rect.Size / 2;
        var (horizontal, vertical) = IsFreeToPoint ? (horizontalAxisName, verticalAxisName) : (mapHorizontalAxisName, mapVerticalAxisName);
        var step = Devices.Player(0).Axis2D(horizontal, vertical) * cursorSpeed * Clock.UnscaledFrameTime;
        cursor!.AnchoredPosition = Vector2.Clamp(cursor.AnchoredPosition + step, -half, half);
    }
}
