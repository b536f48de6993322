using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Ways to get from one value to another. Lerp stays between both ends here; use .NET's own float.Lerp and Vector3.Lerp to go
/// beyond them.
/// </summary>
public static class Blend
{
    public static float Lerp(float from, float to, float t) => from + (to - from) * Math.Clamp(t, 0, 1);

    public static Vector2 Lerp(Vector2 from, Vector2 to, float t) => Vector2.Lerp(from, to, Math.Clamp(t, 0, 1));

    public static Vector3 Lerp(Vector3 from, Vector3 to, float t) => Vector3.Lerp(from, to, Math.Clamp(t, 0, 1));

    public static Vector4 Lerp(Vector4 from, Vector4 to, float t) => Vector4.Lerp(from, to, Math.Clamp(t, 0, 1));

    /// <summary>Where a value lies between two others, from 0 to 1.</summary>
    public static float InverseLerp(float from, float to, float value) =>
        from == to ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);

    /// <summary>Starts and ends gently.</summary>
    public static float SmoothStep(float from, float to, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return from + (to - from) * t * t * (3 - 2 * t);
    }

    /// <summary>Runs up from 0 to a length, down again, and so on.</summary>
    public static float PingPong(double time, float length)
    {
        if (length <= 0)
            return 0;
        var round = (float)(time % (2 * length));
        return round <= length ? round : 2 * length - round;
    }

    /// <summary>Moves towards the target by at most <paramref name="step"/>, and never past it.</summary>
    public static float MoveTowards(float from, float to, float step) =>
        MathF.Abs(to - from) <= step ? to : from + MathF.Sign(to - from) * step;

    public static Vector2 MoveTowards(Vector2 from, Vector2 to, float step)
    {
        var distance = Vector2.Distance(from, to);
        return distance <= step || distance == 0 ? to : from + (to - from) * (step / distance);
    }

    public static Vector3 MoveTowards(Vector3 from, Vector3 to, float step)
    {
        var distance = Vector3.Distance(from, to);
        return distance <= step || distance == 0 ? to : from + (to - from) * (step / distance);
    }

    /// <summary>The shortest way from one direction to another, in degrees from -180 to 180.</summary>
    public static float AngleBetween(float from, float to)
    {
        var turn = (to - from) % 360;
        return turn > 180 ? turn - 360 : turn < -180 ? turn + 360 : turn;
    }

    public static float LerpAngle(float from, float to, float t) => from + AngleBetween(from, to) * Math.Clamp(t, 0, 1);

    /// <summary>
    /// Follows a target like a spring that never swings past it, and arrives after about <paramref name="time"/> seconds.
    /// The caller keeps the velocity.
    /// </summary>
    public static float SmoothDamp(
        float current, float target, ref float velocity, float time, float maxSpeed = float.PositiveInfinity, float? step = null)
    {
        var speed = new Vector3(velocity, 0, 0);
        var next = SmoothDamp(new Vector3(current, 0, 0), new Vector3(target, 0, 0), ref speed, time, maxSpeed, step);
        velocity = speed.X;
        return next.X;
    }

    /// <inheritdoc cref="SmoothDamp(float, float, ref float, float, float, float?)"/>
    public static Vector3 SmoothDamp(
        Vector3 current, Vector3 target, ref Vector3 velocity, float time, float maxSpeed = float.PositiveInfinity, float? step = null)
    {
        var seconds = step ?? Clock.FrameTime;
        if (seconds <= 0)
            return current;
        time = MathF.Max(time, 0.0001f);
        var omega = 2 / time;
        var x = omega * seconds;
        var decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
        var change = current - target;
        var longest = maxSpeed * time;
        if (change.LengthSquared() > longest * longest)
            change = Vector3.Normalize(change) * longest;
        var pull = (velocity + omega * change) * seconds;
        velocity = (velocity - omega * pull) * decay;
        var next = current - change + (change + pull) * decay;
        if (Vector3.Dot(target - current, next - target) <= 0)
            return next;
        velocity = Vector3.Zero;
        return target;
    }
}
