using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Sparks, dust and shots of the showcase. Each kind is one particle system that emits wherever it is needed.</summary>
internal static class Effects
{
    private static readonly Dictionary<string, ParticleSystem> Known = [];

    public static void ForgetAll() => Known.Clear();

    public static void Hit(Vector3 place)
    {
        Burst("Flash", place, 1, static flash =>
        {
            (flash.Look, flash.Glows, flash.StartColor) = (ParticleLook.Star, true, new(1, .85f, .45f));
            (flash.StartSize, flash.Lifetime, flash.StartSpeed) = (new(1.5f, 1.8f), new(.12f, .16f), default);
            flash.SizeOverLife = Curve.Parse("0 .4, .3 1, 1 .2");
        });
        Burst("Ring", place, 1, static ring =>
        {
            (ring.Look, ring.Glows, ring.StartColor) = (ParticleLook.Ring, true, new(1, .8f, .4f, .9f));
            (ring.StartSize, ring.Lifetime, ring.StartSpeed) = (new(1.7f), new(.26f), default);
            ring.SizeOverLife = Curve.Parse("0 .2 3, 1 1 0");
        });
        Burst("Sparks", place, 12, static sparks =>
        {
            (sparks.Look, sparks.Glows, sparks.StartColor, sparks.OtherStartColor) = (ParticleLook.Spark, true, new(1, .75f, .25f), new Color(1, .95f, .6f));
            (sparks.StartSize, sparks.Lifetime, sparks.StartSpeed) = (new(.09f, .16f), new(.25f, .5f), new(4, 8));
            (sparks.Shape, sparks.ShapeSize, sparks.Gravity, sparks.Drag, sparks.Stretch) = (EmitterShape.Ball, new(.1f), 9, 2, .05f);
            sparks.SizeOverLife = Curve.Parse("0 1, 1 0");
        });
        Burst("Chips", place, 4, static chips =>
        {
            (chips.Look, chips.StartColor, chips.OtherStartColor) = (ParticleLook.Shard, new(1, .8f, .4f), new Color(.95f, .45f, .25f));
            (chips.StartSize, chips.Lifetime, chips.StartSpeed, chips.Spin) = (new(.1f, .2f), new(.5f, .8f), new(2, 5), new(-500, 500));
            (chips.Shape, chips.ShapeSize, chips.Gravity) = (EmitterShape.Ball, new(.1f), 12);
            chips.SizeOverLife = Curve.Parse("0 1, .7 1, 1 0");
        });
        Sound("hit", place);
    }

    public static void Dust(Vector3 place, int count) => Burst("Dust", place + new Vector3(0, .1f, 0), count, static dust =>
    {
        (dust.Look, dust.StartColor, dust.OtherStartColor) = (ParticleLook.Puff, new(.93f, .82f, .62f), new Color(.84f, .72f, .52f));
        (dust.StartSize, dust.Lifetime, dust.StartSpeed) = (new(.35f, .7f), new(.45f, .9f), new(.5f, 1.8f));
        (dust.Shape, dust.ShapeSize, dust.Gravity, dust.Drag) = (EmitterShape.Circle, new(.35f), -.5f, 3);
        dust.SizeOverLife = Curve.Parse("0 .5, .3 1, 1 1.1");
    });

    /// <summary>A ball of fire that flies to somebody and bursts.</summary>
    public static void Shoot(Fighter from, Transform to, Action arrived)
    {
        var ball = new SceneObject("Shot");
        ball.Transform.Position = from.Transform.TransformPoint(new(.3f, 1.35f, 1.3f));
        var flames = ball.AddComponent<ParticleSystem>();
        (flames.Look, flames.StartColor, flames.OtherStartColor) = (ParticleLook.Flame, new(1, .62f, .15f), new Color(1, .32f, .1f));
        (flames.Rate, flames.RateByDistance, flames.Lifetime, flames.StartSize, flames.StartSpeed) = (30, 9, new(.18f, .36f), new(.45f, .75f), new(0, .5f));
        (flames.Shape, flames.ShapeSize, flames.StartRotation, flames.Gravity) = (EmitterShape.Ball, new(.08f), new(-25, 25), -2);
        flames.SizeOverLife = Curve.Parse("0 1, 1 .25");
        var core = new SceneObject("Core", ball.Transform).AddComponent<ParticleSystem>();
        (core.Look, core.Glows, core.StartColor, core.LocalSpace) = (ParticleLook.Glow, true, new(1, .7f, .3f), true);
        (core.Rate, core.Lifetime, core.StartSize, core.StartSpeed, core.Shape) = (24, new(.1f, .14f), new(1.3f, 1.7f), default, EmitterShape.Point);
        var trail = ball.AddComponent<TrailRenderer>();
        (trail.StartWidth, trail.EndWidth, trail.Time, trail.Glows) = (.3f, 0, .22f, true);
        (trail.StartColor, trail.EndColor) = (new(1, .75f, .35f, .9f), new(1, .25f, .05f, 0));
        ball.AddComponent<Shot>().Fly(to, arrived);
        Sound("fireball", ball.Transform.Position);
    }

    /// <summary>Seeds that drift in the light.</summary>
    public static void Pollen()
    {
        var pollen = new SceneObject("Pollen").AddComponent<ParticleSystem>();
        pollen.Transform.Position = new(0, 2.2f, 0);
        (pollen.Look, pollen.Glows, pollen.StartColor) = (ParticleLook.Glow, true, new(1, .97f, .7f, .8f));
        (pollen.Rate, pollen.Lifetime, pollen.StartSize, pollen.StartSpeed) = (16, new(5, 8), new(.06f, .13f), new(0, .2f));
        (pollen.Shape, pollen.ShapeSize, pollen.Turbulence, pollen.Drag) = (EmitterShape.Box, new(26, 4, 18), .8f, .6f);
        pollen.ColorOverLife = Gradient.Parse("0 #FFFFFF00, .2 #FFFFFF, .8 #FFFFFF, 1 #FFFFFF00");
        pollen.Advance(6);
    }

    public static void Fountain(int count)
    {
        for (var i = 0; i < 4; i++)
        {
            var fountain = new SceneObject("Fountain").AddComponent<ParticleSystem>();
            fountain.Transform.Position = new(i * 5 - 8, .2f, 4);
            fountain.Transform.Rotation = Rotations.Euler(-90, 0, 0);
            (fountain.Look, fountain.MaximumCount, fountain.Rate) = ((ParticleLook)(i + 1), count / 4, count / 4);
            (fountain.Lifetime, fountain.StartSpeed, fountain.Gravity, fountain.ShapeAngle) = (new(1.1f, 1.3f), new(5, 7), 9, 25);
            fountain.ColorOverLife = Gradient.Parse("0 #FFFFFF, .7 #FFC060, 1 #FF603000");
            fountain.SizeOverLife = Curve.Parse("0 .3, .3 1, 1 .2");
            fountain.Advance(1.5f);
        }
    }

    public static void Sound(string name, Vector3 place)
    {
        if (Resources.Load<AudioClip>($"sounds/{name}") is { } clip)
            AudioSource.PlayAt(clip, place);
    }

    private static void Burst(string name, Vector3 place, int count, Action<ParticleSystem> describe)
    {
        if (!Known.TryGetValue(name, out var system) || !system.IsAlive())
        {
            Known[name] = system = new SceneObject(name).AddComponent<ParticleSystem>();
            system.Stop();
            describe(system);
        }
        system.Transform.Position = place;
        system.Emit(count);
    }

    private sealed class Shot : Behaviour
    {
        private Transform _target = null!;
        private Action _arrived = null!;

        public void Fly(Transform target, Action arrived) => (_target, _arrived) = (target, arrived);

        protected override void OnFrame()
        {
            var aim = _target.IsAlive() ? _target.Position + new Vector3(0, 1.2f, 0) : Transform.Position;
            var way = aim - Transform.Position;
            var step = 11 * Clock.FrameTime;
            if (way.Length() > step)
            {
                Transform.Position += Vector3.Normalize(way) * step;
                return;
            }
            _arrived();
            SceneObject.Destroy();
        }
    }
}
