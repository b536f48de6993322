namespace Thornmaw.Engine;

/// <summary>Plays the tracks on its object side by side: a small film of movements, texts and whatever else tracks do.</summary>
public sealed class Timeline : Behaviour
{
    [Stored] public bool PlayOnStart { get; set; } = true;

    /// <summary>Seconds since the beginning. May be set at any time, also by a track while it is processed.</summary>
    public float Time { get; set; }

    public bool IsPlaying { get; private set; }

    /// <summary>The end of the last clip.</summary>
    public float Duration
    {
        get
        {
            var end = 0f;
            foreach (var track in Tracks)
                foreach (var clip in track.Clips)
                    end = MathF.Max(end, clip.End);
            return end;
        }
    }

    public void Play() => (IsPlaying, Time) = (true, IsPlaying ? Time : 0);

    public void Stop() => IsPlaying = false;

    protected override void OnEnabled()
    {
        if (PlayOnStart)
            Play();
    }

    protected override void OnDisabled() => Stop();

    protected override void OnFrame()
    {
        if (!IsPlaying)
            return;
        Time += Clock.FrameTime;
        foreach (var track in Tracks)
            if (track.IsActiveAndEnabled)
                track.Process(this);
        if (Time >= Duration)
            Stop();
    }

    private List<TimelineTrack> Tracks => SceneObject.GetComponents<TimelineTrack>();
}

/// <summary>A stretch of a track, in seconds.</summary>
[Storable]
public class TimelineClip
{
    public float Start;
    public float End;

    /// <summary>What the track plays here.</summary>
    public string Name = "";
}

/// <summary>One line of a timeline: clips that do something with an object while they play.</summary>
public abstract class TimelineTrack : Behaviour
{
    /// <summary>What the track acts on.</summary>
    [Stored] public SceneObject? Target { get; set; }

    [Stored] public List<TimelineClip> Clips { get; set; } = [];

    internal void Process(Timeline timeline)
    {
        foreach (var clip in Clips)
            if (timeline.Time >= clip.Start && timeline.Time < clip.End)
                ProcessClip(timeline, clip);
    }

    /// <summary>Runs in every frame in which the clip plays.</summary>
    protected abstract void ProcessClip(Timeline timeline, TimelineClip clip);
}

/// <summary>Plays movements by name on the target's <see cref="ClipPlayer"/>, stretched to the length of each clip.</summary>
public sealed class MovementTrack : TimelineTrack
{
    protected override void ProcessClip(Timeline timeline, TimelineClip clip) =>
        Target.OrNothing()?.GetComponent<ClipPlayer>()?.Sample(clip.Name, (timeline.Time - clip.Start) / (clip.End - clip.Start));
}
