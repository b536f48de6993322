using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// How far every place is from the edge of each kind of ground: negative inside, metres, up to 4 either way. The
/// four numbers of a point stand together, so that a shader can read them at once.
/// </summary>
public sealed class GroundMap
{
    private const int PointsPerMetre = 4;
    private const float Reach = 4;

    private readonly float _depth;

    public GroundMap(Vector2 size, IReadOnlyList<GroundStroke> strokes, float depth)
    {
        (Size, _depth) = (size, depth);
        var (width, height) = ((int)(size.X * PointsPerMetre), (int)(size.Y * PointsPerMetre));
        var lines = strokes.Select(static stroke => (stroke.Kind, Half: stroke.Width / 2, Line: stroke.Smooth())).ToArray();
        var numbers = new float[width * height * 4];
        Parallel.For(0, height, y =>
        {
            Span<float> distances = stackalloc float[4];
            for (var x = 0; x < width; x++)
            {
                distances.Fill(Reach);
                var place = new Vector2((x + 0.5f) / width - 0.5f, (y + 0.5f) / height - 0.5f) * size;
                foreach (var (kind, half, line) in lines)
                    distances[(int)kind] = Join(distances[(int)kind], Distance(place, line) - half);
                for (var kind = 0; kind < 4; kind++)
                    numbers[(y * width + x) * 4 + kind] = Math.Clamp(distances[kind], -Reach, Reach);
            }
        });
        Texture = new Texture(width, height, numbers) { Name = "Ground map" };
    }

    public Vector2 Size { get; }

    public Texture Texture { get; }

    public float DistanceTo(GroundKind kind, Vector2 place)
    {
        var at = (place / Size + new Vector2(0.5f)) * new Vector2(Texture.Width, Texture.Height) - new Vector2(0.5f);
        var (x, y) = (Math.Clamp(at.X, 0, Texture.Width - 1.001f), Math.Clamp(at.Y, 0, Texture.Height - 1.001f));
        var (column, row) = ((int)x, (int)y);
        var upper = float.Lerp(Read(column, row), Read(column + 1, row), x - column);
        var lower = float.Lerp(Read(column, row + 1), Read(column + 1, row + 1), x - column);
        return float.Lerp(upper, lower, y - row);

        float Read(int column, int row) => Texture.Numbers![(row * Texture.Width + column) * 4 + (int)kind];
    }

    /// <summary>The ground is level, but for the beds of rivers and lakes.</summary>
    public float HeightAt(Vector2 place)
    {
        return -_depth * Smooth(-DistanceTo(GroundKind.Water, place) / 1.6f) * Smooth(DistanceTo(GroundKind.Path, place) / 1.2f);

        static float Smooth(float t)
        {
            t = Math.Clamp(t, 0, 1);
            return t * t * (3 - 2 * t);
        }
    }

    // Where two ways meet, feet have rounded off the corners.
    private static float Join(float a, float b)
    {
        const float round = 2.2f;
        var overlap = round - MathF.Abs(a - b);
        return MathF.Min(a, b) - (overlap > 0 && a < Reach && b < Reach ? overlap * overlap / round / 4 : 0);
    }

    private static float Distance(Vector2 place, Vector2[] line)
    {
        if (line.Length == 0) return float.MaxValue;
        var nearest = Vector2.DistanceSquared(place, line[0]);
        for (var i = 1; i < line.Length; i++)
        {
            var way = line[i] - line[i - 1];
            var along = Math.Clamp(Vector2.Dot(place - line[i - 1], way) / MathF.Max(way.LengthSquared(), 1e-9f), 0, 1);
            nearest = MathF.Min(nearest, Vector2.DistanceSquared(place, line[i - 1] + way * along));
        }
        return MathF.Sqrt(nearest);
    }
}
