using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Makes grass: blades with a few vertices each, dark at the foot, bright and loose at the tip.</summary>
internal static class Blades
{
    private static readonly Swatch[] Palette =
    [
        Green("foot", "#2C6B3B"), Green("middle", "#5FA23F"), Green("tip", "#B4DA5C"), Green("dry tip", "#DCE277"),
        Green("white", "#FFFBEF"), Green("yellow", "#FFD84A"), Green("pink", "#F78FB3"), Green("blue", "#8FB4FF"),
    ];

    public static Material Material { get; } = new(Shader.Grass) { Name = "Grass", Palette = Palette };

    /// <summary>Tall blades that fill an area with round corners.</summary>
    public static Mesh Brush(Vector2 size, float height, float density, int seed)
    {
        var random = new Random(seed);
        var count = Math.Min((int)(size.X * size.Y * 0.85f * density), ushort.MaxValue / 5);
        var shape = new Builder(count);
        for (var i = 0; i < count; i++)
        {
            var angle = random.NextSingle() * MathF.Tau;
            // An uneven outline, because a smooth edge would look mown.
            var edge = 0.92f + 0.08f * MathF.Sin(angle * 5 + seed) + 0.05f * MathF.Sin(angle * 11);
            var away = MathF.Sqrt(random.NextSingle());
            var corner = MathF.Pow(MathF.Pow(MathF.Abs(MathF.Cos(angle)), 4) + MathF.Pow(MathF.Abs(MathF.Sin(angle)), 4), -0.25f);
            var place = new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * corner * edge * away * size / 2;
            var blade = height * (0.7f + 0.5f * random.NextSingle()) * (1.05f - 0.3f * away * away);
            shape.Blade(random, new(place.X, 0, place.Y), blade, 0.085f);
            // Each brush blooms in a colour of its own, which tells it from the meadow at a glance.
            if (i % 36 == 0)
                shape.Flower(random, new(place.X, blade * 0.8f, place.Y), (byte)(4 + (seed & 3)), 1.8f);
        }
        return shape.Build("Brush");
    }

    /// <summary>Low tufts and flowers on the open meadow of a square; nothing where there is no meadow.</summary>
    public static Mesh? Tufts(GroundMap map, Vector2 corner, float edge)
    {
        var random = new Random((int)(corner.X * 131 + corner.Y * 17));
        var shape = new Builder(0);
        for (var i = 0; i < edge * edge * 1.5f; i++)
        {
            var place = corner + new Vector2(random.NextSingle(), random.NextSingle()) * edge;
            var lush = Noise.At(new(place.X * 0.3f, 0, place.Y * 0.3f));
            if (random.NextSingle() > lush * 1.5f - 0.25f || !IsMeadow(map, place))
                continue;
            var spot = new Vector3(place.X, 0, place.Y);
            for (var blade = 0; blade < 5; blade++)
                shape.Blade(random, spot + new Vector3(random.NextSingle() - 0.5f, 0, random.NextSingle() - 0.5f) * 0.22f,
                    0.2f + 0.3f * random.NextSingle(), 0.065f);
            if (random.NextSingle() < 0.3f)
                shape.Flower(random, spot, (byte)(4 + (int)(Noise.At(new(place.X * 0.13f, 7, place.Y * 0.13f)) * 3.99f)));
        }
        return shape.IsEmpty ? null : shape.Build("Tufts");
    }

    private static bool IsMeadow(GroundMap map, Vector2 place) =>
        map.DistanceTo(GroundKind.Path, place) > 0.25f && map.DistanceTo(GroundKind.Water, place) > 0.5f && map.DistanceTo(GroundKind.Paving, place) > 0.2f;

    private static Swatch Green(string name, string color) => new(name, Color.TryParse(color, out var value) ? value : Color.White, 0);

    private sealed class Builder(int blades)
    {
        private const int Petals = 5;

        private readonly List<MeshVertex> _vertices = new(blades * 5);
        private readonly List<ushort> _indices = new(blades * 9);

        public bool IsEmpty => _vertices.Count == 0;

        public void Blade(Random random, Vector3 foot, float height, float width)
        {
            if (_vertices.Count > ushort.MaxValue - 5)
                return;
            var angle = random.NextSingle() * MathF.Tau;
            var side = new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * width;
            var lean = new Vector3(random.NextSingle() - 0.5f, 0, random.NextSingle() - 0.5f) * height * 0.7f;
            var tip = (byte)(random.Next(5) == 0 ? 3 : 2);
            var first = (ushort)_vertices.Count;
            var middle = foot + lean * 0.35f + new Vector3(0, height * 0.55f, 0);
            AddVertex(foot - side * 0.8f, 0, 0, 0, 0);
            AddVertex(foot + side * 0.8f, 0, 0, 0, 0);
            AddVertex(middle - side, 1, tip, (byte)random.Next(60), height * 0.3f);
            AddVertex(middle + side, 1, tip, (byte)random.Next(60), height * 0.3f);
            AddVertex(foot + lean + new Vector3(0, height, 0), tip, 1, (byte)random.Next(90), height * 0.8f);
            _indices.AddRange([first, (ushort)(first + 1), (ushort)(first + 2), (ushort)(first + 1), (ushort)(first + 3), (ushort)(first + 2),
                (ushort)(first + 2), (ushort)(first + 3), (ushort)(first + 4)]);
        }

        public void Flower(Random random, Vector3 foot, byte color, float scale = 1)
        {
            if (_vertices.Count > ushort.MaxValue - Petals * 2 - 1)
                return;
            var top = foot + new Vector3(0, 0.2f + 0.15f * random.NextSingle(), 0);
            var first = (ushort)_vertices.Count;
            var size = (0.055f + 0.035f * random.NextSingle()) * scale;
            AddVertex(top, color, 5, 130, 0.15f);
            for (var i = 0; i < Petals * 2; i++)
            {
                // Each petal is a triangle, with a narrow gap to the next one.
                var angle = (i / 2 + (i & 1) * 0.72f) * MathF.Tau / Petals;
                AddVertex(top + new Vector3(MathF.Cos(angle), 0.35f, MathF.Sin(angle)) * size, color, 4, 40, 0.15f);
                if ((i & 1) == 1)
                    _indices.AddRange([first, (ushort)(first + i), (ushort)(first + i + 1)]);
            }
        }

        public Mesh Build(string name) => new([.. _vertices], [.. _indices]) { Name = name };

        private void AddVertex(Vector3 place, byte color, byte other, byte mix, float sway) => _vertices.Add(new()
        {
            Position = place,
            Normal = Vector3.Normalize(new(place.X * 0.01f, 1, place.Z * 0.01f)),
            Swatch = color,
            OtherSwatch = other,
            Mix = mix,
            Openness = 255,
            Weight0 = 255,
            Sway = (short)(Math.Clamp(sway, 0, 1) * short.MaxValue),
        });
    }
}
