using System.Numerics;
using Thornmaw.Engine;
using Color = Thornmaw.Engine.Color;

namespace Thornmaw.Desktop;

/// <summary>Turns marks, ribbons, pictures and particles into quads, the farthest first.</summary>
internal sealed class SeeThroughList(QuadData quads)
{
    private const float AboveGround = 0.03f;

    // Light is drawn higher than other marks, so that it falls on the grass too.
    private const float AboveGrass = 0.25f;

    private readonly List<(float Order, Renderer Renderer)> _renderers = [];
    private readonly List<Bounds> _spots = [];
    private Vector3 _eye;
    private Vector3 _right;
    private Vector3 _up;

    public void Begin(Camera camera)
    {
        _renderers.Clear();
        _spots.Clear();
        quads.Clear();
        (_eye, _right, _up) = (camera.Transform.Position, camera.Transform.Right, camera.Transform.Up);
    }

    public void Add(Renderer renderer, in Bounds bounds)
    {
        // Marks on the ground are drawn first, below everything else, whatever their distance.
        var order = renderer is Projector ? float.MaxValue : Vector3.DistanceSquared(bounds.Center, _eye);
        _renderers.Add((order, renderer));
    }

    /// <summary>Adds a soft dark spot below a thing, where there is no shadow map.</summary>
    public void AddSpot(in Bounds bounds) => _spots.Add(bounds);

    public void Write()
    {
        quads.Begin(null, Vector2.Zero);
        foreach (var spot in _spots)
        {
            var (width, depth) = (MathF.Min(spot.Extents.X, spot.Size.Y) * 0.9f, MathF.Min(spot.Extents.Z, spot.Size.Y) * 0.9f);
            quads.Add(spot.Center with { Y = AboveGround }, new(width, 0, 0), new(0, 0, depth),
                new(QuadKinds.Of(GroundMark.Shadow), 1, 1, 0), new(0.08f, 0.1f, 0.25f), glows: false);
        }
        if (Quality.ThrowsLight)
            foreach (var (_, renderer) in _renderers)
                if (renderer is ParticleSystem { Look: ParticleLook.Flame } fire)
                    WriteLight(fire);
        _renderers.Sort(static (a, b) => b.Order != a.Order ? b.Order.CompareTo(a.Order) : a.Renderer.InstanceId.CompareTo(b.Renderer.InstanceId));
        foreach (var (_, renderer) in _renderers)
        {
            var material = renderer.SharedMaterial;
            if (material is null)
                continue;
            var direction = material.GetVector(ShaderProperty.Direction);
            quads.Begin(material.GetTexture(ShaderProperty.MainTexture), material.TextureOffset + new Vector2(direction.Z, 0));
            var tint = material.GetColor(ShaderProperty.Color);
            var glows = material.Shader == Shader.Glow;
            switch (renderer)
            {
                case Projector projector:
                    Write(projector, tint, glows);
                    break;
                case ParticleSystem particles:
                    Write(particles, tint, glows || particles.Glows);
                    break;
                case LineRenderer line:
                    Write(line, tint, glows || line.Glows);
                    break;
                case SpriteRenderer sprite:
                    Write(sprite, tint, glows);
                    break;
            }
        }
    }

    /// <summary>A fire lights the ground below the middle of its flames, in their colour, and flickers as they come and go.</summary>
    private void WriteLight(ParticleSystem fire)
    {
        var place = fire.LocalSpace ? fire.Transform.LocalToWorld : Matrix4x4.Identity;
        var (middle, light, spread) = (Vector3.Zero, Vector4.Zero, 0f);
        foreach (ref readonly var flame in fire.Live)
        {
            var tone = flame.Color * (fire.ColorOverLife?.Evaluate(flame.Age) ?? Color.White);
            var strength = flame.Size * tone.A * (1 - flame.Age);
            var at = fire.LocalSpace ? Vector3.Transform(flame.Position, place) : flame.Position;
            middle += at * strength;
            light += new Vector4(tone.R, tone.G, tone.B, 1) * strength;
            spread += at.LengthSquared() * strength;
        }
        if (light.W < 0.01f)
            return;
        middle /= light.W;
        var reach = 2.2f + 1.5f * MathF.Sqrt(MathF.Max(spread / light.W - middle.LengthSquared(), 0));
        // The light's colour is deeper than that of the flames, which are white with heat.
        var hue = light / light.W;
        hue *= hue;
        var color = new Color(hue.X, hue.Y, hue.Z, MathF.Min(light.W / 6, 0.55f));
        quads.Add(middle with { Y = AboveGrass }, new(reach, 0, 0), new(0, 0, reach), new(QuadKinds.Of(GroundMark.Light), 1, 1, 0), color, glows: false);
    }

    private void Write(Projector projector, Color tint, bool glows)
    {
        var isLight = projector.Mark == GroundMark.Light;
        if (isLight && !Quality.ThrowsLight)
            return;
        var transform = projector.Transform;
        var (right, forward) = (Flat(transform.Right), Flat(transform.Forward));
        var size = projector.Size / 2 * new Vector2(transform.WorldScale.X, transform.WorldScale.Z);
        var middle = transform.Position with { Y = MathF.Max(transform.Position.Y, 0) + (isLight ? AboveGrass : AboveGround) };
        // Lanes and arrows begin at the object; all other marks lie around it.
        if (projector.Mark is GroundMark.Lane or GroundMark.Arrow)
            middle += forward * size.Y;
        var detail = projector.Mark == GroundMark.Sector ? projector.Angle * MathF.PI / 360 : size.Y;
        var look = projector.Mark == GroundMark.Picture ? Vector4.Zero : new(QuadKinds.Of(projector.Mark), size.X, detail, projector.Fill);
        quads.Add(middle, right * size.X, forward * size.Y, look, projector.Color * tint, glows);
    }

    private void Write(ParticleSystem system, Color tint, bool glows)
    {
        var place = system.LocalSpace ? system.Transform.LocalToWorld : Matrix4x4.Identity;
        foreach (ref readonly var particle in system.Live)
        {
            var age = particle.Age;
            var size = particle.Size * (system.SizeOverLife?.Evaluate(age) ?? 1) / 2;
            if (size <= 0)
                continue;
            var color = particle.Color * tint;
            if (system.ColorOverLife is { } colors)
                color *= colors.Evaluate(age);
            var middle = system.LocalSpace ? Vector3.Transform(particle.Position, place) : particle.Position;
            var (right, up) = system.LiesFlat ? (Vector3.UnitX, Vector3.UnitZ) : (_right, _up);
            if (system.Stretch > 0 && particle.Velocity.LengthSquared() > 0.01f)
                (right, up) = AlongWay(system, particle, middle, size);
            else
            {
                var (sine, cosine) = MathF.SinCos(particle.Rotation * MathF.PI / 180);
                (right, up) = ((right * cosine + up * sine) * size, (up * cosine - right * sine) * size);
            }
            quads.Add(middle, right, up, new(QuadKinds.Of(system.Look), age, particle.Chance, glows ? 1 : 0), color, glows);
        }
    }

    private (Vector3 Right, Vector3 Up) AlongWay(ParticleSystem system, in Particle particle, Vector3 middle, float size)
    {
        var way = system.LocalSpace ? Vector3.Transform(particle.Velocity, system.Transform.Rotation) : particle.Velocity;
        var side = Side(way, middle);
        return (side * size, Vector3.Normalize(way) * (size + way.Length() * system.Stretch / 2));
    }

    private void Write(LineRenderer line, Color tint, bool glows)
    {
        var points = line.Points;
        if (points.Count < 2)
            return;
        var length = 0f;
        for (var i = 1; i < points.Count; i++)
            length += Vector3.Distance(points[i - 1], points[i]);
        var (walked, side) = (0f, SideAt(0));
        for (var i = 1; i < points.Count; i++)
        {
            var step = Vector3.Distance(points[i - 1], points[i]);
            if (step < 1e-4f)
                continue;
            var (from, to) = (walked / length, (walked + step) / length);
            var next = SideAt(i);
            // Positions along the ribbon are measured in its widths, so that patterns keep their shape.
            var unit = 1 / MathF.Max(line.StartWidth, 0.01f);
            quads.AddStrip(points[i - 1], side * Width(from), points[i], next * Width(to),
                walked * unit, (walked + step) * unit, new(QuadKinds.Ribbon, line.Dashed ? 1 : 0, 0, 0),
                Color.Lerp(line.StartColor, line.EndColor, from) * tint, Color.Lerp(line.StartColor, line.EndColor, to) * tint, glows);
            (walked, side) = (walked + step, next);
        }

        float Width(float part) => (line.StartWidth + (line.EndWidth - line.StartWidth) * part) / 2;

        Vector3 SideAt(int i)
        {
            var way = points[Math.Min(i + 1, points.Count - 1)] - points[Math.Max(i - 1, 0)];
            return line.LiesFlat ? Flat(new(way.Z, 0, -way.X)) : Side(way, points[i]);
        }
    }

    private void Write(SpriteRenderer sprite, Color tint, bool glows)
    {
        var (right, up) = sprite.FacesCamera ? (_right, _up) : (sprite.Transform.Right, sprite.Transform.Up);
        var scale = sprite.Transform.WorldScale;
        quads.Add(sprite.Transform.Position, right * sprite.Size.X / 2 * scale.X, up * sprite.Size.Y / 2 * scale.Y, Vector4.Zero, sprite.Color * tint, glows);
    }

    private Vector3 Side(Vector3 way, Vector3 at)
    {
        var side = Vector3.Cross(way, _eye - at);
        return side.LengthSquared() > 1e-9f ? Vector3.Normalize(side) : _right;
    }

    private static Vector3 Flat(Vector3 way)
    {
        way.Y = 0;
        return way.LengthSquared() > 1e-9f ? Vector3.Normalize(way) : Vector3.UnitX;
    }
}
