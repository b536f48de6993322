using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Shows an animated 3D model of a skin inside any screen, as large as its rectangle allows. Dragging turns it. The model and its
/// camera exist only while the picture is shown, far away from everything else in the scene.
/// </summary>
public sealed class LiveFigure : InterfaceBehaviour, IDragHandler
{
    public const float DefaultScale = 1.1f;

    /// <summary>The part of the picture's height that lies below the feet.</summary>
    private const float Floor = 0.13f;

    private const float FieldOfView = 22;
    private const float PitchDegrees = 9;
    private const float DegreesPerPixel = -1 / 3f;
    private const float FirstStudioX = 600;
    private const float StudioWidth = 40;

    private static readonly HashSet<int> TakenStudios = [];

    public CameraImage? Picture;

    /// <summary>Shadow and ring below the feet; hidden with the figure.</summary>
    public SceneObject? Stand;

    /// <summary>180 looks straight at the player; less, to the player's right.</summary>
    public float Yaw = 148;

    /// <summary>How much larger than in a side view the figure may be drawn. Turned sideways, it still fits.</summary>
    [NotStored] public float Scale = DefaultScale;

    [Stored] private SkinDataAsset? _skin;
    private string _pendingTrigger = "";
    private SceneObject? _studio;
    private int _studioNumber;

    static LiveFigure() => GameLoop.WasReset += TakenStudios.Clear;

    public SkinDataAsset? Skin => _skin;

    /// <summary>The model; null while no skin is shown.</summary>
    public Figure? Figure { get; private set; }

    /// <summary>Shows a skin, which greets the player with a movement if it is a new one. Null empties the picture.</summary>
    public void Show(SkinDataAsset? skin)
    {
        if (_skin == skin)
            return;
        (_skin, _pendingTrigger) = (skin, "Flourish");
        Rebuild();
    }

    /// <inheritdoc cref="Figure.Play"/>
    public void Play(string trigger) => _pendingTrigger = trigger;

    public void OnDrag(PointerEventData data)
    {
        if (Figure is null)
            return;
        Figure.Transform.LocalRotation *= Rotations.Euler(0, data.Delta.X * DegreesPerPixel, 0);
        Frame();
    }

    protected override void OnEnabled() => Rebuild();

    protected override void OnDisabled() => CloseStudio();

    protected override void OnSizeChanged() => Frame();

    protected override void OnFrame()
    {
        if (_pendingTrigger == "" || Figure is null)
            return;
        Figure.Play(_pendingTrigger);
        _pendingTrigger = "";
    }

    private void Rebuild()
    {
        CloseStudio();
        var isSeen = IsActiveAndEnabled && _skin?.GraphicPrefab is not null;
        if (isSeen)
            OpenStudio(_skin!);
        Picture!.SceneObject.SetActive(isSeen);
        Stand?.SetActive(isSeen);
    }

    private void OpenStudio(SkinDataAsset skin)
    {
        _studioNumber = 0;
        while (!TakenStudios.Add(_studioNumber))
            _studioNumber++;
        _studio = new SceneObject("Figure studio", null, active: false);
        Scenes.Move(_studio, SceneObject.Scene);
        _studio.Transform.Position = new(FirstStudioX + _studioNumber * StudioWidth, 0, 0);

        Figure = new SceneObject("Figure", _studio.Transform).AddComponent<Figure>();
        Figure.Transform.LocalRotation = Rotations.Euler(0, Yaw, 0);
        Figure.Dress(skin);

        var camera = new SceneObject("Camera", _studio.Transform).AddComponent<Camera>();
        (camera.FieldOfView, camera.Far, camera.Depth) = (FieldOfView, StudioWidth, -10);
        (camera.LayerMask, camera.ClearColor) = (1 << Figure.Layer, Color.Clear);
        camera.SceneObject.AddComponent<CloseUpCamera>();
        Picture!.Camera = camera;
        Frame();
        _studio.SetActive(true);
    }

    private void CloseStudio()
    {
        if (_studio is null)
            return;
        TakenStudios.Remove(_studioNumber);
        if (_studio.IsAlive())
            _studio.Destroy();
        (_studio, Figure) = (null, null);
    }

    // Leaves room above for a jump or a roar, and on both sides for a long tail, because the body turns about its feet.
    private void Frame()
    {
        if (Figure?.Surface.Mesh is not { } mesh || Picture!.Camera.OrNothing() is not { } camera)
            return;
        var size = Vector2.Max(RectTransform.Rect.Size, Vector2.One);
        var length = (mesh.Highest.Z - mesh.Lowest.Z) / 2 + Math.Max(mesh.Highest.Z, -mesh.Lowest.Z);
        var width = Math.Max(length * Math.Max(Math.Abs(Figure.Transform.Forward.X), 1 / Scale), mesh.Highest.X * 3 / Scale);
        var height = Math.Max(mesh.Highest.Y * 1.43f, width * size.Y / size.X);
        var distance = height / 2 / MathF.Tan(float.DegreesToRadians(FieldOfView / 2));
        var rotation = Rotations.Euler(PitchDegrees, 0, 0);
        camera.Transform.LocalRotation = rotation;
        camera.Transform.LocalPosition = new Vector3(0, height * (0.5f - Floor), 0) - Vector3.Transform(Vector3.UnitZ, rotation) * distance;
    }
}
