using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A place that a flight shows, and what is said there.</summary>
[Storable]
public sealed class FlightStop
{
    public string Name = "";
    public Vector3 Position;
    public string Caption = "";
}

/// <summary>Flies the match's camera to the stop that each clip names. A clip without a name leads back to the player's hero.</summary>
public sealed class CameraFlightTrack : TimelineTrack
{
    /// <summary>How quickly the camera closes in, per second.</summary>
    private const float Pull = 3.5f;

    public List<FlightStop> stops = [];
    public DeviceText caption = null!;

    private Transform? _focus;
    private TimelineClip? _clip;
    private FlightStop? _stop;

    /// <summary>Moves to the stop first, and the focus follows it: so the flight starts as softly as it ends.</summary>
    private Vector3 _lead;

    [Stored] public EngineEvent OnEnded { get; } = new();

    private static Transform? Hero => ViewHelper.localPlayerView.OrNothing()?.Transform;

    protected override void OnEnabled()
    {
        _focus = new SceneObject("Flight focus").Transform;
        _focus.Position = _lead = Hero?.Position ?? default;
        _clip = null;
        CameraController.SetCameraTarget.Invoke(_focus);
    }

    protected override void OnDisabled()
    {
        CameraController.SetCameraTarget.Invoke(Hero);
        _focus.OrNothing()?.SceneObject.Destroy();
    }

    protected override void OnLateFrame()
    {
        if (GetComponent<Timeline>()!.IsPlaying)
            return;
        SceneObject.SetActive(false);
        OnEnded.Invoke();
    }

    protected override void ProcessClip(Timeline timeline, TimelineClip clip)
    {
        if (_clip != clip)
            Begin(clip);
        var step = 1 - MathF.Exp(-Pull * Clock.FrameTime);
        _lead = Vector3.Lerp(_lead, _stop?.Position ?? Hero?.Position ?? _lead, step);
        _focus!.Position = Vector3.Lerp(_focus.Position, _lead, step);
    }

    private void Begin(TimelineClip clip)
    {
        (_clip, _stop) = (clip, stops.Find(stop => stop.Name == clip.Name));
        if (_stop != null)
            caption.Source = _stop.Caption;
    }
}
