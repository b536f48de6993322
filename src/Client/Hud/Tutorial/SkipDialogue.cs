using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Remembers that the player wants to skip, until a clip is there to be skipped.</summary>
public sealed class SkipDialogueControl : Behaviour
{
    public bool Skip { get; set; }

    public void SkipDialogue() => Skip = true;
}

/// <summary>Marks the stretches of a timeline whose rest can be skipped. Its target carries the <see cref="SkipDialogueControl"/>.</summary>
public sealed class SkipDialogueTrack : TimelineTrack
{
    protected override void ProcessClip(Timeline timeline, TimelineClip clip)
    {
        if (Target.OrNothing()?.GetComponent<SkipDialogueControl>() is { Skip: true } control)
            (control.Skip, timeline.Time) = (false, float.Max(timeline.Time, clip.End));
    }
}
