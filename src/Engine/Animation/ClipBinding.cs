using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Which parts of one rig a clip moves. "arm" means the arms of both sides; parts that the rig lacks are left out.
/// </summary>
internal sealed class ClipBinding
{
    private readonly List<(AnimationClip.Track Track, int Part, bool Mirrored)> _tracks = [];
    private readonly List<(AnimationClip.StepTrack Step, int Part)> _steps = [];

    public ClipBinding(AnimationClip clip, Func<string, int> partOf)
    {
        Clip = clip;
        foreach (var track in clip.Tracks)
        {
            if (partOf(track.Part) is >= 0 and var single)
            {
                _tracks.Add((track, single, false));
                continue;
            }
            if (partOf(track.Part + ".R") is >= 0 and var right)
                _tracks.Add((track, right, false));
            if (partOf(track.Part + ".L") is >= 0 and var left)
                _tracks.Add((track, left, true));
        }
        foreach (var step in clip.Steps)
            if (partOf(step.Part) is >= 0 and var part)
                _steps.Add((step, part));
    }

    public AnimationClip Clip { get; }

    /// <summary>Writes the whole pose at a time from 0 to 1. Feet step in the direction of <paramref name="way"/>.</summary>
    public void Sample(float time, Vector3 way, Pose pose)
    {
        pose.Rest();
        foreach (var (track, part, mirrored) in _tracks)
        {
            var value = track.At(time);
            switch (track.Channel)
            {
                case AnimationClip.Channel.Turn:
                    pose.Turns[part] = Rotations.Euler(mirrored ? new(value.X, -value.Y, -value.Z) : value);
                    break;
                case AnimationClip.Channel.Move:
                    pose.Moves[part] = mirrored ? value * new Vector3(-1, 1, 1) : value;
                    break;
                case AnimationClip.Channel.Size:
                    pose.Sizes[part] = value.X;
                    break;
                case AnimationClip.Channel.Opacity:
                    pose.Opacities[part] = value.X;
                    break;
                case AnimationClip.Channel.Place:
                    pose.Places[part] = new(mirrored ? value * new Vector3(-1, 1, 1) : value, 1);
                    break;
            }
        }
        foreach (var (step, part) in _steps)
        {
            var (ahead, up, tilt) = step.At(time);
            pose.Places[part] = new(way * ahead + new Vector3(0, up, 0), 1);
            pose.Turns[part] *= Rotations.Euler(tilt, 0, 0);
        }
    }
}
