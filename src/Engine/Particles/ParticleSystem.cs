using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Emits particles and moves them. Equal seeds and steps give equal particles, with or without a window.</summary>
public sealed class ParticleSystem : Renderer
{
    private static int _nextSeed;

    private Color? _otherStartColor;
    private Particle[] _particles = [];
    private int _count;
    private uint _random;
    private float _owed;
    private float _ahead;
    private Vector3 _lastPlace;
    private bool _playing;
    private bool _started;

    public ParticleSystem()
    {
        SharedMaterial = new Material(Shader.Blend);
        CastsShadow = false;
    }

    [Stored] public ParticleLook Look { get; set; } = ParticleLook.Glow;
    [Stored] public bool PlayOnStart { get; set; } = true;

    /// <summary>What the look <see cref="ParticleLook.Picture"/> shows.</summary>
    [Stored]
    public Sprite? Picture
    {
        get => SharedMaterial?.Picture;
        set
        {
            // Copying a system sets this too. Only systems with a picture need a material of their own.
            if (value != Picture)
                Material.Picture = value;
        }
    }

    /// <summary>Adds its light to what lies behind instead of covering it.</summary>
    [Stored] public bool Glows { get; set; }

    /// <summary>Seconds of emission; loops begin again after them.</summary>
    [Stored] public float Duration { get; set; } = 1;
    [Stored] public bool Loops { get; set; } = true;
    [Stored] public float StartDelay { get; set; }

    /// <summary>Particles a second, and for each metre that the emitter moves.</summary>
    [Stored] public float Rate { get; set; } = 10;
    [Stored] public float RateByDistance { get; set; }
    [Stored] public List<ParticleBurst> Bursts { get; set; } = [];
    [Stored] public int MaximumCount { get; set; } = 200;

    /// <summary>Pairs are the lowest and highest of a random value.</summary>
    [Stored] public Vector2 Lifetime { get; set; } = new(0.6f, 1);
    [Stored] public Vector2 StartSpeed { get; set; } = new(1, 2);
    [Stored] public Vector2 StartSize { get; set; } = new(0.1f, 0.2f);
    [Stored] public Vector2 StartRotation { get; set; } = new(0, 360);
    [Stored] public Vector2 Spin { get; set; }
    [Stored] public float StartSizeMultiplier { get; set; } = 1;

    /// <summary>Particles grow with the scale of their object.</summary>
    [Stored] public bool Scales { get; set; }

    [Stored] public Color StartColor { get; set; } = Color.White;

    /// <summary>Particles start with a random colour between <see cref="StartColor"/> and this one, if it is set.</summary>
    [Stored]
    public Color OtherStartColor
    {
        get => _otherStartColor ?? StartColor;
        set => _otherStartColor = value;
    }

    [Stored] public Gradient? ColorOverLife { get; set; }
    [Stored] public Curve? SizeOverLife { get; set; }

    /// <summary>Downward acceleration in metres per second squared.</summary>
    [Stored] public float Gravity { get; set; }

    /// <summary>Part of the speed that is lost in a second.</summary>
    [Stored] public float Drag { get; set; }

    /// <summary>Strength of the eddies that carry particles around.</summary>
    [Stored] public float Turbulence { get; set; }

    /// <summary>Stretches particles along their path, by the distance that they cover in so many seconds.</summary>
    [Stored] public float Stretch { get; set; }

    /// <summary>Particles lie flat on the ground instead of facing the camera.</summary>
    [Stored] public bool LiesFlat { get; set; }

    /// <summary>Particles move with the emitter.</summary>
    [Stored] public bool LocalSpace { get; set; }

    [Stored] public EmitterShape Shape { get; set; } = EmitterShape.Cone;
    [Stored] public Vector3 ShapeSize { get; set; } = new(0.1f);

    /// <summary>Half the opening of a cone, in degrees.</summary>
    [Stored] public float ShapeAngle { get; set; } = 20;

    /// <summary>The surface to emit from, when <see cref="Shape"/> says so.</summary>
    [Stored] public MeshRenderer? Target { get; set; }

    /// <summary>Emits a burst of its own where a particle of this system ends.</summary>
    [Stored] public ParticleSystem? OnParticleEnd { get; set; }
    [Stored] public int CountOnParticleEnd { get; set; } = 4;

    /// <summary>Makes the random numbers repeatable; 0 gives each system different ones.</summary>
    [Stored] public int Seed { get; set; }

    public bool EmissionEnabled { get; set; } = true;

    /// <summary>Seconds since <see cref="Play"/>.</summary>
    public float Time { get; private set; }

    /// <summary>Whether this system or one on a child object still emits, or has live particles.</summary>
    public bool IsPlaying
    {
        get
        {
            if (_playing || _count > 0)
                return true;
            for (var i = 0; i < Transform.Children.Count; i++)
                if (Transform.Children[i].GetComponent<ParticleSystem>() is { IsPlaying: true })
                    return true;
            return false;
        }
    }

    public bool IsEmitting => _playing && EmissionEnabled;

    /// <summary>The live particles, to read and to steer. Positions are the world's, or the object's with <see cref="LocalSpace"/>.</summary>
    public Span<Particle> Live => _particles.AsSpan(0, _count);

    public override Bounds Bounds
    {
        get
        {
            if (_count == 0)
                return new(Transform.Position, Vector3.Zero);
            var (lowest, highest) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
            foreach (ref readonly var particle in Live)
            {
                lowest = Vector3.Min(lowest, particle.Position - new Vector3(particle.Size));
                highest = Vector3.Max(highest, particle.Position + new Vector3(particle.Size));
            }
            var bounds = Bounds.Between(lowest, highest);
            return LocalSpace ? bounds.Transformed(Transform.LocalToWorld) : bounds;
        }
    }

    public void Play(bool withChildren = true)
    {
        if (!_playing || Time > StartDelay + Duration)
            (Time, _owed) = (0, 0);
        _playing = _started = true;
        _lastPlace = Transform.Position;
        if (_random == 0)
            _random = (uint)(Seed != 0 ? Seed : ++_nextSeed * 7919) * 2654435761 | 1;
        if (withChildren)
            for (var i = 0; i < Transform.Children.Count; i++)
                Transform.Children[i].GetComponent<ParticleSystem>()?.Play();
    }

    /// <summary>Ends the emission. Live particles remain until their time is over.</summary>
    public void Stop(bool withChildren = true)
    {
        _playing = false;
        if (withChildren)
            for (var i = 0; i < Transform.Children.Count; i++)
                Transform.Children[i].GetComponent<ParticleSystem>()?.Stop();
    }

    public void Clear(bool withChildren = true)
    {
        _count = 0;
        if (withChildren)
            for (var i = 0; i < Transform.Children.Count; i++)
                Transform.Children[i].GetComponent<ParticleSystem>()?.Clear();
    }

    /// <summary>Emits at once, whether the system plays or not.</summary>
    public void Emit(int count)
    {
        _started = true;
        for (var i = 0; i < count; i++)
            EmitOne(null);
    }

    /// <summary>Lets time pass, for effects that should begin in the middle.</summary>
    public void Advance(float seconds)
    {
        if (!IsActiveAndEnabled)
        {
            _ahead += seconds;
            return;
        }
        for (; seconds > 0; seconds -= 1 / 30f)
            Step(MathF.Min(seconds, 1 / 30f));
    }

    internal static void ResetSeeds() => _nextSeed = 0;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (PlayOnStart)
            Play(withChildren: false);
        Advance(_ahead);
        _ahead = 0;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        _count = 0;
        _playing = false;
    }

    protected override void OnLateFrame()
    {
        if (_started && (_playing || _count > 0))
            Step(Clock.FrameTime);
    }

    private void Step(float seconds)
    {
        Move(seconds);
        if (!_playing)
            return;
        var before = Time - StartDelay;
        Time += seconds;
        var now = Time - StartDelay;
        if (now <= 0)
            return;
        if (EmissionEnabled)
            EmitBetween(MathF.Max(before, 0), now, seconds);
        if (now < Duration)
            return;
        if (!Loops)
        {
            _playing = false;
            return;
        }
        Time -= Duration;
        // This frame reaches into the next loop already, so the bursts at its start are due too.
        if (EmissionEnabled && now > Duration)
            EmitBursts(0, now - Duration);
    }

    private void EmitBursts(float before, float now)
    {
        foreach (var burst in Bursts)
            if ((burst.Time > before || (burst.Time == 0 && before == 0)) && burst.Time <= now)
                Emit(burst.Count);
    }

    private void EmitBetween(float before, float now, float seconds)
    {
        EmitBursts(before, now);
        var place = Transform.Position;
        _owed += seconds * Rate + Vector3.Distance(place, _lastPlace) * RateByDistance;
        var count = (int)_owed;
        // Spread along the way, or a fast emitter would leave heaps.
        for (var i = 0; i < count; i++)
            EmitOne(Vector3.Lerp(_lastPlace, place, (i + 1f) / count) - place);
        _owed -= count;
        _lastPlace = place;
    }

    private void Move(float seconds)
    {
        var keep = MathF.Exp(-Drag * seconds);
        for (var i = 0; i < _count; i++)
        {
            ref var particle = ref _particles[i];
            particle.Remaining -= seconds;
            if (particle.Remaining <= 0)
            {
                OnParticleEnd?.EmitAt(LocalSpace ? Transform.TransformPoint(particle.Position) : particle.Position, CountOnParticleEnd);
                _particles[i--] = _particles[--_count];
                continue;
            }
            particle.Velocity.Y -= Gravity * seconds;
            if (Turbulence != 0)
                particle.Velocity += Eddy(particle.Position, particle.Chance) * (Turbulence * seconds);
            particle.Velocity *= keep;
            particle.Position += particle.Velocity * seconds;
            particle.Rotation += particle.Spin * seconds;
        }
    }

    private void EmitAt(Vector3 place, int count)
    {
        _started = true;
        for (var i = 0; i < count; i++)
            EmitOne(place - Transform.Position);
    }

    private void EmitOne(Vector3? offset)
    {
        if (_count >= MaximumCount)
            return;
        if (_random == 0)
            _random = (uint)(Seed != 0 ? Seed : ++_nextSeed * 7919) * 2654435761 | 1;
        if (_count == _particles.Length)
            Array.Resize(ref _particles, Math.Clamp(_particles.Length * 2, 16, Math.Max(MaximumCount, 16)));
        var (place, way) = Spot();
        // Points on a surface are in world space, those of all other shapes in the object's own.
        if (LocalSpace && Shape == EmitterShape.Surface)
            place = Transform.InverseTransformPoint(place);
        else if (!LocalSpace && Shape != EmitterShape.Surface)
        {
            place = Transform.TransformPoint(place);
            way = Vector3.Transform(way, Transform.Rotation);
        }
        var life = Between(Lifetime);
        _particles[_count++] = new Particle
        {
            Position = place + (LocalSpace ? Vector3.Zero : offset ?? Vector3.Zero),
            Velocity = way * Between(StartSpeed),
            Lifetime = life,
            Remaining = life,
            Size = Between(StartSize) * StartSizeMultiplier * (Scales ? Transform.WorldScale.X : 1),
            Rotation = Between(StartRotation),
            Spin = Between(Spin),
            Color = Color.Lerp(StartColor, OtherStartColor, NextRandom()),
            Chance = NextRandom(),
        };
    }

    private (Vector3 Place, Vector3 Way) Spot()
    {
        switch (Shape)
        {
            case EmitterShape.Ball:
                var outwards = InBall();
                return (outwards * ShapeSize, Direction(outwards));
            case EmitterShape.Circle:
                var angle = NextRandom() * MathF.Tau;
                var way = new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle));
                return (way * ShapeSize, way);
            case EmitterShape.Box:
                return ((new Vector3(NextRandom(), NextRandom(), NextRandom()) - new Vector3(0.5f)) * ShapeSize, Vector3.UnitZ);
            case EmitterShape.Cone:
                var (turn, part) = (NextRandom() * MathF.Tau, MathF.Sqrt(NextRandom()));
                var side = new Vector3(MathF.Cos(turn), MathF.Sin(turn), 0) * part;
                var tilt = ShapeAngle * MathF.PI / 180 * part;
                return (side * ShapeSize, Direction(side) * MathF.Sin(tilt) + Vector3.UnitZ * MathF.Cos(tilt));
            case EmitterShape.Surface when Target is { RoughMesh.Vertices.Length: > 0 } target && target.IsAlive():
                return target.SurfacePoint((int)(NextRandom() * target.RoughMesh.Vertices.Length));
            default:
                return (Vector3.Zero, Vector3.UnitZ);
        }
    }

    private Vector3 InBall()
    {
        while (true)
        {
            var point = new Vector3(NextRandom(), NextRandom(), NextRandom()) * 2 - Vector3.One;
            if (point.LengthSquared() <= 1)
                return point;
        }
    }

    private float Between(Vector2 range) => range.X + (range.Y - range.X) * NextRandom();

    private float NextRandom()
    {
        _random ^= _random << 13;
        _random ^= _random >> 17;
        _random ^= _random << 5;
        return (_random >> 8) / 16777216f;
    }

    private static Vector3 Direction(Vector3 way) => way.LengthSquared() > 1e-9f ? Vector3.Normalize(way) : Vector3.UnitY;

    private static Vector3 Eddy(Vector3 place, float chance)
    {
        var p = place * 1.3f + new Vector3(chance * 2);
        return new(MathF.Sin(p.Y * 1.7f + p.Z), MathF.Sin(p.Z * 1.3f + p.X * 1.1f) * 0.6f, MathF.Sin(p.X * 1.5f + p.Y));
    }
}
