using System.Numerics;
using Thornmaw.Engine;
using ZindleTools.API;
using ZindleTools.Attributes;

namespace ZindleTools.Utilities;

/// <summary>A value on its way, with everything that says how it gets there.</summary>
[Storable]
public abstract class InterpelationState<T>
{
    /// <summary>The value as last calculated.</summary>
    public T current = default!;

    [MultiField] public T from = default!;
    [MultiField] public T to = default!;

    /// <summary>With two or more points, they take the place of both ends.</summary>
    public T[]? points;

    public InterpelationType mode = InterpelationType.SmoothStep;
    public Curve? curve;

    /// <summary>Follows <see cref="to"/>, which may keep moving, and arrives after about so many seconds.</summary>
    public T SmoothDamp(float smoothTime) => SmoothDamp(smoothTime, float.PositiveInfinity);

    public T SmoothDamp(float smoothTime, float maxSpeed) => SmoothDamp(smoothTime, maxSpeed, Clock.FrameTime);

    public abstract T SmoothDamp(float smoothTime, float maxSpeed, float deltaTime);

    public abstract T Interpelate(float time);

    public abstract bool ReachedTarget();
}

public sealed class FloatInterpelationState : InterpelationState<float>
{
    public float velocity;

    public override float SmoothDamp(float smoothTime, float maxSpeed, float deltaTime) =>
        current = Blend.SmoothDamp(current, to, ref velocity, smoothTime, maxSpeed, deltaTime);

    public override float Interpelate(float time) => current = points is { Length: > 1 }
        ? Interpelation.Interpelate(points, time, mode, curve)
        : Interpelation.Interpelate(from, to, time, mode, curve);

    public override bool ReachedTarget() => MathF.Abs(to - current) < float.Epsilon;
}

public sealed class Vector3InterpelationState : InterpelationState<Vector3>
{
    public Vector3 velocity;

    public override Vector3 SmoothDamp(float smoothTime, float maxSpeed, float deltaTime) =>
        current = Blend.SmoothDamp(current, to, ref velocity, smoothTime, maxSpeed, deltaTime);

    public override Vector3 Interpelate(float time) => current = points is { Length: > 1 }
        ? Interpelation.Interpelate(points, time, mode, curve)
        : Interpelation.Interpelate(from, to, time, mode, curve);

    public override bool ReachedTarget() => (to - current).LengthSquared() < float.Epsilon;
}

public sealed class QuaternionInterpelationState : InterpelationState<Quaternion>
{
    public Vector3 fowardVelocity;
    public Vector3 upVelocity;

    public QuaternionInterpelationState() => current = from = to = Quaternion.Identity;

    public override Quaternion SmoothDamp(float smoothTime, float maxSpeed, float deltaTime) =>
        current = Interpelation.SmoothDamp(current, to, ref fowardVelocity, ref upVelocity, smoothTime, maxSpeed, deltaTime);

    public override Quaternion Interpelate(float time) => current = points is { Length: > 1 }
        ? Interpelation.Interpelate(points, time, mode, curve)
        : Interpelation.Interpelate(from, to, time, mode, curve);

    public override bool ReachedTarget() => Quaternion.Dot(to, current) > 0.999f;
}
