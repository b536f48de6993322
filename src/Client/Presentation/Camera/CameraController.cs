using System.Collections;
using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

public enum CameraMode
{
    Default = 0,
    TopDown = 1,
}

/// <summary>How a camera stands and sees.</summary>
[Storable]
public sealed class CameraComponetValues
{
    public Vector3 position;

    /// <summary>Degrees.</summary>
    public Vector3 rotation;

    public CameraMode cameraMode;
    public bool orthographic;

    /// <summary>Half the seen height, or the angle of view in degrees.</summary>
    public float sizeOrFOV = 42;

    public float nearClip = 0.3f;
    public float farClip = 200;
}

/// <summary>
/// The camera of the match. It follows the player's hero; with nobody to follow, players move it by dragging the world. Sounds
/// are heard from the place that it looks at.
/// </summary>
public sealed class CameraController : Behaviour
{
    /// <summary>From the point that is looked at to the camera.</summary>
    public Vector3 cameraOffset = new(0, 14, -10);

    /// <summary>Metres for a drag across the whole screen.</summary>
    public float dragMoveSpeedX = 35;

    public float dragMoveSpeedY = 1;

    /// <summary>Width, height and depth of the part of the world, around its middle, that can be looked at freely.</summary>
    public Vector3 cameraTargetBounds = new(10, 10, 10);

    public CameraComponetValues TopDownCamValues = new();
    public CameraComponetValues GameplayCamValues = new();

    /// <summary>Shows on the map what the camera looks at while it follows nobody.</summary>
    public MappableTransformEntity? mappableEntity;

    private Camera mainCam = null!;
    private CameraMode curCamMode;
    private Transform? followTarget;
    private Vector3 noFollowTargetPos;
    private Vector2? dragPosLastFrame;
    private Vector2 shakeVector;
    private Routine? ShakeRoutine;
    private SceneObject focalPointListener = null!;

    public static CameraController? instance { get; private set; }

    /// <summary>What to follow, or nothing.</summary>
    public static BrakkaAction<Transform?> SetCameraTarget { get; } = new();

    public static BrakkaAction<bool> ActivateTopDownCamera { get; } = new();
    public static BrakkaAction<CameraShakeData> CameraShakeSignal { get; } = new();

    /// <summary>The player's own hero is dead, so a tap on the world frees the camera from whom it follows.</summary>
    public static bool playerDead { get; set; }

    /// <summary>The player moves the camera on the small map, so nothing else moves it.</summary>
    public bool IsMapDragging { get; set; }

    public Transform? FollowTarget => followTarget.OrNothing();
    public bool IsFree => !followTarget.IsAlive();

    private static bool IsOnInterface => EventSystem.Current?.CurrentModule is BrakkaInputModule pointers
        ? pointers.IsHoveringOrDraggingElement
        : EventSystem.Current?.IsPointerOverObject() == true;

    private Vector3 Focus => Transform.Position - cameraOffset;

    public Camera GetCam() => mainCam;

    public void SetTarget(Transform? target) => followTarget = target;

    public void TopDownMode(bool on)
    {
        var values = on ? TopDownCamValues : GameplayCamValues;
        curCamMode = values.cameraMode;
        (Transform.Position, Transform.Rotation) = (values.position, Rotations.Euler(values.rotation.X, values.rotation.Y, values.rotation.Z));
        (mainCam.Orthographic, mainCam.FieldOfView, mainCam.OrthographicSize) = (values.orthographic, values.sizeOrFOV, values.sizeOrFOV);
        (mainCam.Near, mainCam.Far) = (values.nearClip, values.farClip);
    }

    /// <summary>Looks at a place at once, as the small map asks for.</summary>
    public void OverrideLocation(Vector3 place)
    {
        place = Bound(place);
        if (IsFree)
            noFollowTargetPos = place;
        Transform.Position = place + cameraOffset;
    }

    public void OnCameraShake(CameraShakeData data)
    {
        var distance = Vector3.Distance(data.ShakeSourcePosition, IsFree ? noFollowTargetPos : followTarget!.Position);
        if (distance > data.CamShakeDistanceMax)
            return;
        var strength = 1 - Math.Clamp((distance - data.CamShakeDistanceMin) / (data.CamShakeDistanceMax - data.CamShakeDistanceMin), 0, 1);
        Haptics.Play(HapticType.LightImpact);
        ShakeCam(data.CamShakeTime, float.Lerp(data.CamShakeSpeedMin, data.CamShakeSpeedMax, strength),
            float.Lerp(data.CamShakeMagnitudeMin, data.CamShakeMagnitudeMax, strength));
    }

    public void ShakeCam(float duration, float speed, float magnitude) => this.RestartCoroutine(Shake(duration, speed, magnitude), ref ShakeRoutine);

    protected override void OnCreated()
    {
        instance = this;
        mainCam = GetComponent<Camera>()!;
        SetCameraTarget.AddListener(SetTarget);
        ActivateTopDownCamera.AddListener(TopDownMode);
        CameraShakeSignal.AddListener(OnCameraShake);
        focalPointListener = new SceneObject("FocalPointListener") { Tag = HapticEmitter.Player };
        focalPointListener.AddComponent<AudioListener>();
        focalPointListener.Transform.Position = Focus;
        playerDead = false;
        TopDownMode(false);
    }

    protected override void OnDestroyed()
    {
        SetCameraTarget.RemoveListener(SetTarget);
        ActivateTopDownCamera.RemoveListener(TopDownMode);
        CameraShakeSignal.RemoveListener(OnCameraShake);
        focalPointListener.Destroy();
        if (instance == this)
            instance = null;
    }

    protected override void OnLateFrame()
    {
        if (!IsMapDragging)
        {
            if (curCamMode == CameraMode.TopDown)
                return;
            // Also during a cutscene, whose camera is a child of this one.
            Move();
        }
        if (curCamMode != CameraMode.Default)
            return;
        focalPointListener.Transform.Position = Focus;
        if (!mappableEntity.IsAlive())
            return;
        mappableEntity.visible = IsFree;
        mappableEntity.Transform.Position = Focus;
    }

    private void Move()
    {
        // At the end of the match the camera shows the fallen nexus.
        var isHeld = Devices.MouseHeld(0) && CharacterView.GetLockstepGameState() != GameState.Ended;
        if (playerDead && isHeld && !IsOnInterface && EventSystem.Current?.SelectedObject == null)
            followTarget = null;
        if (!IsFree && LockstepGame.WatchingMatch && isHeld && !IsOnInterface)
        {
            (followTarget, dragPosLastFrame) = (null, null);
            return;
        }
        if (IsFree)
            Drag(isHeld);
        var place = IsFree ? noFollowTargetPos : followTarget!.Position;
        Transform.Position = place + cameraOffset + Transform.Right * shakeVector.X + Transform.Up * shakeVector.Y;
        if (!IsFree)
            noFollowTargetPos = Bound(place);
    }

    /// <summary>Moves the camera so that the world follows the finger.</summary>
    private void Drag(bool isHeld)
    {
        if (!isHeld || IsOnInterface)
        {
            dragPosLastFrame = null;
            return;
        }
        var pointer = Devices.MousePosition;
        if (dragPosLastFrame is { } last)
        {
            var way = (last - pointer) / Devices.ScreenSize;
            noFollowTargetPos = Bound(noFollowTargetPos + new Vector3(dragMoveSpeedX * way.X, 0, dragMoveSpeedY * way.Y));
        }
        dragPosLastFrame = pointer;
    }

    private Vector3 Bound(Vector3 place) => Vector3.Clamp(place, -cameraTargetBounds / 2, cameraTargetBounds / 2);

    private IEnumerator Shake(float duration, float speed, float magnitude)
    {
        var start = Random.Shared.NextSingle() * 2000 - 1000;
        for (var elapsed = 0f; elapsed < duration;)
        {
            elapsed += Clock.FrameTime;
            var part = elapsed / duration;
            var strength = magnitude * (1 - Math.Clamp(2 * part - 1, 0, 1));
            var place = start + part * speed;
            shakeVector = strength * new Vector2(2 * Noise.At(new(place, 0, 0)) - 1, 2 * Noise.At(new(0, place, 0)) - 1);
            yield return null;
        }
    }
}
