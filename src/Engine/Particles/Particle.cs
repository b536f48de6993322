using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>One live particle. Code that steers particles changes them in place.</summary>
public struct Particle
{
    public Vector3 Position;
    public Vector3 Velocity;

    /// <summary>Seconds left to live.</summary>
    public float Remaining;

    public float Lifetime;
    public float Size;

    /// <summary>Degrees, and degrees a second.</summary>
    public float Rotation;
    public float Spin;

    public Color Color;

    /// <summary>A random value from 0 to 1, fixed for the life of the particle.</summary>
    public float Chance;

    /// <summary>How much of its life is over, 0 to 1.</summary>
    public readonly float Age => Lifetime <= 0 ? 1 : Math.Clamp(1 - Remaining / Lifetime, 0, 1);
}

/// <summary>What a particle looks like. All but the picture are drawn by the shader, sharp at any size.</summary>
public enum ParticleLook
{
    Picture,
    Glow,
    Disc,
    Puff,
    Spark,
    Ring,
    Star,
    Shard,
    Flame,
    Leaf,

    Bolt,
    Plus,
    Bubble,

    /// <summary>Something spilt or burnt; meant to lie flat.</summary>
    Splat,
}

/// <summary>Where new particles appear.</summary>
public enum EmitterShape
{
    Point,
    Ball,

    /// <summary>Out of a disc, in a cone around the object's forward axis.</summary>
    Cone,

    /// <summary>From a ring around the object's up axis, outwards.</summary>
    Circle,
    Box,

    /// <summary>From the surface of <see cref="ParticleSystem.Target"/>, also while its bones move.</summary>
    Surface,
}

/// <summary>Several particles at one moment.</summary>
[Storable]
public struct ParticleBurst
{
    public float Time;
    public int Count;

    public ParticleBurst(float time, int count) => (Time, Count) = (time, count);
}
