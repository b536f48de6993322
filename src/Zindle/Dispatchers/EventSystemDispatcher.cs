using Thornmaw.Engine;
using ZindleTools.Utilities;

namespace ZindleTools.Dispatchers;

/// <summary>
/// Hands one kind of input on to a wired event. When it is enabled it checks whether the scene can deliver such input at all,
/// and says in the log what is missing.
/// </summary>
public abstract class EventSystemDispatcher : Behaviour
{
    private Canvas? _canvas;
    private GraphicRaycaster? _graphicsRaycaster;
    private Collider? _myCollider;
    private Collider2D? _myCollider2d;
    private Graphic? _myImage;
    private PhysicsRaycaster? _physicsRaycaster;
    private Physics2DRaycaster? _physics2dRaycaster;
    private EventSystem? _eventSystem;

    protected Canvas? canvas => this.GetComponentInParent(ref _canvas);
    protected GraphicRaycaster? graphicsRaycaster => canvas.GetComponentInParent(ref _graphicsRaycaster);
    protected Collider? myCollider => this.GetComponent(ref _myCollider);
    protected Collider2D? myCollider2d => this.GetComponent(ref _myCollider2d);
    protected Graphic? myImage => this.GetComponent(ref _myImage);
    protected PhysicsRaycaster? physicsRaycaster => this.FindObjectOfType(ref _physicsRaycaster);
    protected Physics2DRaycaster? physics2dRaycaster => this.FindObjectOfType(ref _physics2dRaycaster);
    protected EventSystem? eventSystem => EventSystem.Current ?? this.Resource(ref _eventSystem);

    protected override void OnEnabled()
    {
        if (eventSystem is null)
            Log.Warning("There is no enabled Event System in the scene. Event System Dispatchers will not work.", this);
        else if (EventSystem.Current is null)
            Log.Warning("The current Event System is disabled it needs to be enabled for Event System Dispatchers to function", eventSystem);
        else
            OnValidate();
    }

    /// <summary>Checks whether input can reach this object, and logs what is missing.</summary>
    protected virtual void OnValidate()
    {
        if (!IsActiveAndEnabled)
            return;
        if (canvas is not null)
        {
            if (graphicsRaycaster is null)
                Log.Warning("This Canvas is missing a GraphicsRayCaster component. Event System Dispatchers will not work on this canvas", canvas);
            if (myImage is not { Enabled: true, RayTarget: true })
                Log.Warning("UI Elements using EventSystem Dispatchers must have an enabled Graphic component to function", this);
        }
        else if (myCollider is not null)
        {
            if (physicsRaycaster is null)
                Log.Warning("There are no enabled Physics Raycasters in the scene. Event System Dispatchers with 3D Colliders will not function without one",
                    this);
        }
        else if (myCollider2d is not null)
        {
            if (physics2dRaycaster is null)
                Log.Warning("There are no enabled 2D Physics Raycasters in the scene. Event System Dispatchers with 2D Colliders will "
                    + "not function without one", this);
        }
        else
            Log.Warning("This Sceneobject is missing a Collider. Colliders are needed in order for Event System Dispatchers to function", SceneObject);
    }
}
