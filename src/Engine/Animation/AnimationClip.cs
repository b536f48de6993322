using System.Numerics;

namespace Thornmaw.Engine;

public enum ClipEnd
{
    /// <summary>Begins again.</summary>
    Loop,

    /// <summary>Comes back to the rest pose.</summary>
    Once,

    /// <summary>Stays as it ended.</summary>
    Hold,
}

/// <summary>A method that is called when a clip reaches <paramref name="Time"/>, a fraction of its length.</summary>
/// <param name="Line">File and line of the call, for error messages.</param>
public readonly record struct ClipCall(float Time, string Method, string? Argument, string Line);

/// <summary>Keyframes for named parts of a rig, at times from 0 to 1. Fits every rig that has parts of these names.</summary>
public sealed class AnimationClip : DataAsset
{
    private readonly ClipCall[] _calls;

    internal AnimationClip(string name, float length, ClipEnd end, List<Track> tracks, List<StepTrack> steps, List<ClipCall> calls)
    {
        (Name, Length, End, Tracks, Steps) = (name, length, end, tracks, steps);
        _calls = [.. calls.OrderBy(static call => call.Time)];
    }

    /// <summary>Seconds.</summary>
    public float Length { get; }

    public ClipEnd End { get; }

    public bool Loops => End == ClipEnd.Loop;

    public IReadOnlyList<ClipCall> Calls => _calls;

    internal List<Track> Tracks { get; }

    /// <summary>Feet whose movement is computed from the step's settings instead of keyframes.</summary>
    internal List<StepTrack> Steps { get; }

    /// <summary>How far one cycle of a walk carries a body whose hips are 1 high; 0 for clips that stay on the spot.</summary>
    internal float Stride => Steps.Count == 0 ? 0 : Steps[0].Reach / Steps[0].Ground;

    /// <summary>A part's scale, rotation and offset from its rest pose, at a time from 0 to 1.</summary>
    public Matrix4x4 PlaceOf(string part, float time)
    {
        var (size, turn, move) = (Matrix4x4.Identity, Matrix4x4.Identity, Vector3.Zero);
        foreach (var track in Tracks)
        {
            if (track.Part != part)
                continue;
            if (track.Channel == Channel.Size)
                size = Matrix4x4.CreateScale(track.At(time).X);
            else if (track.Channel == Channel.Turn)
                turn = Matrix4x4.CreateFromQuaternion(Rotations.Euler(track.At(time)));
            else if (track.Channel == Channel.Move)
                move = track.At(time);
        }
        return size * turn * Matrix4x4.CreateTranslation(move);
    }

    /// <summary>
    /// A time in clip lengths without most of its full rounds. One that counts for days gets so coarse that a loop limps, and then stands still.
    /// </summary>
    internal static float DropRounds(float time) => time < 64 ? time : 32 + time % 32;

    /// <summary>Calls the methods that are due between two times, which count in clip lengths.</summary>
    internal void CallBetween(float before, float now, SceneObject target)
    {
        foreach (var call in _calls)
        {
            // In a loop the same moment comes again in every round.
            var next = Loops ? MathF.Floor(before - call.Time) + 1 + call.Time : call.Time;
            if ((next > before && next <= now) || (before == 0 && call.Time == 0 && now > 0))
                target.SendMessage(call.Method, call.Argument, required: false);
        }
    }

    internal enum Channel { Turn, Move, Size, Opacity, Place }

    /// <summary>One value of one part over the length of the clip.</summary>
    internal sealed class Track(string part, Channel channel, (float Time, Vector3 Value)[] keys)
    {
        private readonly Vector3[] _slopes = [.. keys.Select((_, i) => SlopeAt(keys, i))];

        public string Part => part;

        public Channel Channel => channel;

        public Vector3 At(float time)
        {
            if (time <= keys[0].Time)
                return keys[0].Value;
            if (time >= keys[^1].Time)
                return keys[^1].Value;
            var next = 1;
            while (keys[next].Time <= time)
                next++;
            var (from, to) = (keys[next - 1], keys[next]);
            var span = to.Time - from.Time;
            var t = (time - from.Time) / span;
            var (t2, t3) = (t * t, t * t * t);
            return (2 * t3 - 3 * t2 + 1) * from.Value + (t3 - 2 * t2 + t) * span * _slopes[next - 1]
                + (3 * t2 - 2 * t3) * to.Value + (t3 - t2) * span * _slopes[next];
        }

        // The curve passes through every key smoothly and never overshoots it. X, Y and Z are treated separately.
        private static Vector3 SlopeAt((float Time, Vector3 Value)[] keys, int i)
        {
            if (i == 0 || i == keys.Length - 1)
                return Vector3.Zero;
            var before = (keys[i].Value - keys[i - 1].Value) / (keys[i].Time - keys[i - 1].Time);
            var after = (keys[i + 1].Value - keys[i].Value) / (keys[i + 1].Time - keys[i].Time);
            return new(Mean(before.X, after.X), Mean(before.Y, after.Y), Mean(before.Z, after.Z));

            static float Mean(float a, float b) => a * b <= 0 ? 0 : 2 * a * b / (a + b);
        }
    }

    /// <summary>A foot in a walk. It stands, moving back exactly as fast as the body advances, and then swings ahead.</summary>
    internal sealed record StepTrack(string Part, float Reach, float Lift, float After, float Ground)
    {
        /// <summary>How far ahead and how high the foot is, and how far its toes point down, in degrees.</summary>
        public (float Ahead, float Up, float Tilt) At(float time)
        {
            var phase = time + After;
            phase -= MathF.Floor(phase);
            if (phase < Ground)
                return (Reach * (0.5f - phase / Ground), 0, 0);
            var swing = (phase - Ground) / (1 - Ground);
            var eased = swing * swing * (3 - 2 * swing);
            return (Reach * (eased - 0.5f), Lift * MathF.Sin(MathF.PI * MathF.Pow(swing, 0.8f)), Reach * MathF.Sin(MathF.PI * swing) * (110 - 150 * swing));
        }
    }
}
