using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// The map's surface. Its host decides what touching it does; the surface converts between map and world, shows the pings of
/// team mates, and switches between the small and the large map. Points go from (0, 0) at its lower left to (1, 1).
/// </summary>
public sealed partial class MiniMapCameraTap : InterfaceBehaviour, IPointerEnterHandler, IPointerExitHandler, IPointerDownHandler,
    IPointerUpHandler, IPointerClickHandler, IInitializePotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    private const string Target = "Minimap";
    private const string AlertClip = "MiniMapAlert";

    /// <summary>The cursor with which a killstreak is aimed by gamepad or arrow keys.</summary>
    public Image? KillstreakCursor;

    /// <summary>Width, height and depth of the part of the world, around its middle, that the map shows.</summary>
    public Vector3 mapBounds = new(10, 10, 10);

    /// <summary>The camera of the match when not set.</summary>
    public CameraController? cameraController;

    /// <summary>Open and close the map.</summary>
    public CanvasGroup? miniMapMessageButton;

    public CanvasGroup? miniMapMessageCancelButton;

    /// <summary>Marks the place of a ping.</summary>
    public ClipPlayer? miniMapPlayerAlertIcon;

    public Edges openMapPadding;
    public Edges closedMapPadding;
    public float closedMapIconScale = 1;
    public float openMapIconScale = 3;
    public LayoutGroup? minimapLayoutGroup;
    public MinimapLayoutElement? minimapLayoutElement;
    public MapIconManager? mapIconManager;

    private readonly List<ClipPlayer> _pings = [];

    private readonly DefaultMapHost m_defaultHost = new();

    private double _resizedAt = double.NegativeInfinity;

    public bool isPointerDown { get; set; }
    public bool isPointerInside { get; set; }
    public bool isDragging { get; set; }
    public bool IsMapOpen { get; private set; }

    /// <summary>Handles all input on the map while it is set.</summary>
    public IMapHost? Host { get; set; }

    public RectTransform MapTransform => RectTransform;

    private IMapHost CurrentHost => Host ?? m_defaultHost;

    /// <summary>Wired to the map's button.</summary>
    public void OpenMinimap()
    {
        if (IsMapOpen)
            return;
        Resize(openMapIconScale, openMapPadding, isOpen: true);
        CurrentHost.OnOpenMap(this);
        IsMapOpen = true;
    }

    public void CloseMinimap()
    {
        if (!IsMapOpen)
            return;
        CurrentHost.OnCloseMap(this);
        Resize(closedMapIconScale, closedMapPadding, isOpen: false);
        IsMapOpen = false;
    }

    public void ToggleMinimap()
    {
        if (IsMapOpen)
            CloseMinimap();
        else
            OpenMinimap();
    }

    public void PingMinimap(PointerEventData data) => CurrentHost.OnPingMap(this, data);

    /// <summary>Several places can flash at once.</summary>
    public void PingMap(Vector3 world)
    {
        if (!miniMapPlayerAlertIcon.IsAlive())
            return;
        var marker = _pings.Find(static ping => !ping.IsPlaying);
        if (marker == null)
            _pings.Add(marker = miniMapPlayerAlertIcon.SceneObject.Instantiate(miniMapPlayerAlertIcon.Transform.Parent).GetComponent<ClipPlayer>()!);
        Mark(marker, WorldToNormalized(world));
    }

    /// <summary>Shows a ping from the player's own team; those of others are ignored.</summary>
    public void Receive(Vector2 point, int team)
    {
        if (team == (int)ViewHelper.localTeam && point is { X: >= 0 and <= 1, Y: >= 0 and <= 1 })
            Mark(miniMapPlayerAlertIcon, point);
    }

    public Vector3 NormalizedPointToWorld(Vector2 point) => new((point.X - 0.5f) * mapBounds.X, 0, (point.Y - 0.5f) * mapBounds.Z);

    /// <summary>Places beyond the map are moved to its edge.</summary>
    public Vector2 WorldToNormalized(Vector3 world) =>
        Vector2.Clamp(new(world.X / mapBounds.X + 0.5f, world.Z / mapBounds.Z + 0.5f), Vector2.Zero, Vector2.One);

    /// <summary>From the map's pivot.</summary>
    public Vector2 NormalizedPointToLocal(Vector2 point) => MapTransform.Rect.At(point);

    public Vector2 WorldToRectLocal(Vector3 world) => NormalizedPointToLocal(WorldToNormalized(world));

    public void OnPointerEnter(PointerEventData data) => CurrentHost.OnPointerEnter(this, data);

    public void OnPointerExit(PointerEventData data) => CurrentHost.OnPointerExit(this, data);

    public void OnPointerDown(PointerEventData data) => CurrentHost.OnPointerDown(this, data);

    public void OnPointerUp(PointerEventData data) => CurrentHost.OnPointerUp(this, data);

    public void OnPointerClick(PointerEventData data)
    {
        if (data.ClickTime > _resizedAt)
            CurrentHost.OnPointerClick(this, data);
    }

    public void OnInitializePotentialDrag(PointerEventData data) => CurrentHost.OnInitializePotentialDrag(this, data);

    public void OnBeginDrag(PointerEventData data) => CurrentHost.OnBeginDrag(this, data);

    public void OnDrag(PointerEventData data) => CurrentHost.OnDrag(this, data);

    public void OnEndDrag(PointerEventData data) => CurrentHost.OnEndDrag(this, data);

    /// <summary>Lets a marker flash at a point of the map. It stays there when the map changes its size.</summary>
    internal static void Mark(ClipPlayer? marker, Vector2 point)
    {
        if (!marker.IsAlive())
            return;
        var place = (RectTransform)marker.Transform;
        (place.AnchorMin, place.AnchorMax, place.AnchoredPosition) = (point, point, Vector2.Zero);
        marker.Play(AlertClip);
    }

    /// <summary>Sends a ping to the other players in the room.</summary>
    internal static void Send(Vector2 point, Team team) => MatchServices.Relay?.Call(Target, nameof(Receive), [point.X, point.Y, (int)team]);

    protected override void OnEnabled()
    {
        if (MatchServices.Relay is { } relay)
            relay.CallReceived += Called;
    }

    protected override void OnDisabled()
    {
        if (MatchServices.Relay is { } relay)
            relay.CallReceived -= Called;
        // An open map may hold the arrow keys, and the next match needs them.
        CloseMinimap();
        (isPointerDown, isDragging) = (false, false);
        VirtualCursor.PointsAtMap = false;
        if (cameraController.IsAlive())
            cameraController.IsMapDragging = false;
    }

    protected override void OnFrame() => CurrentHost.OnUpdate(this);

    protected override void OnLateFrame()
    {
        CurrentHost.OnLateUpdate(this);
        VirtualCursor.PointsAtMap = IsMapOpen && Host == null;
        cameraController = cameraController.OrNothing() ?? CameraController.instance;
        if (cameraController == null)
            return;
        // On the large map a touch sends a ping, and doesn't move the camera. At the end of the match the camera shows the fallen nexus.
        var movesCamera = !IsMapOpen && CharacterView.GetLockstepGameState() != GameState.Ended;
        cameraController.IsMapDragging = isDragging && movesCamera;
        if (movesCamera && (isDragging || isPointerDown && isPointerInside))
            cameraController.OverrideLocation(CurrentHost.pointerWorldPosition);
    }

    private void Called(string target, string method, IReadOnlyList<object?> arguments, int sender)
    {
        // The team is that of the sender's seat, because the one in the message may be forged.
        if (target == Target && method == nameof(Receive) && arguments is [float x, float y, int]
            && LockstepGame.RuntimeConfig?.Players?.FirstOrDefault(player => player?.actorID == sender) is { } player)
            Receive(new(x, y), (int)player.Team);
    }

    private void Resize(float iconScale, Edges padding, bool isOpen)
    {
        // Whoever still holds the small map only looks around there, and has chosen no place of the large one.
        (_resizedAt, isPointerDown, isDragging) = (Clock.UnscaledNow, false, false);
        if (mapIconManager.IsAlive())
            mapIconManager.iconScaleFactor = iconScale;
        if (minimapLayoutGroup.IsAlive())
            minimapLayoutGroup.Padding = padding;
        if (minimapLayoutElement.IsAlive())
            minimapLayoutElement.IsOpen = isOpen;
    }
}
