using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// A distance field: how many metres every place is from the edge of each kind of ground, negative inside and up to 4 either way.
/// The four numbers of a point stand together, so that a shader can read them at once.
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
        var pieces = strokes.SelectMany(Cut).ToArray();
        var numbers = new Half[width * height * 4];
        Parallel.For(0, height, y =>
        {
            Span<float> distances = stackalloc float[4];
            // Leaves out the strokes that are too far from this row to matter.
            var row = ((y + 0.5f) / height - 0.5f) * size.Y;
            var near = Array.FindAll(pieces, piece => piece.Low.Y < row && row < piece.High.Y);
            for (var x = 0; x < width; x++)
            {
                distances.Fill(Reach);
                var place = new Vector2((x + 0.5f) / width - 0.5f, (y + 0.5f) / height - 0.5f) * size;
                for (var i = 0; i < near.Length;)
                {
                    var (stroke, kind, nearest) = (near[i].Stroke, (int)near[i].Kind, Reach);
                    for (; i < near.Length && near[i].Stroke == stroke; i++)
                        if (near[i].Low.X < place.X && place.X < near[i].High.X)
                            nearest = MathF.Min(nearest, near[i].DistanceTo(place));
                    distances[kind] = Join(distances[kind], nearest);
                }
                for (var kind = 0; kind < 4; kind++)
                    numbers[(y * width + x) * 4 + kind] = (Half)Math.Clamp(distances[kind], -Reach, Reach);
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

        float Read(int column, int row) => (float)Texture.Numbers![(row * Texture.Width + column) * 4 + (int)kind];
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

    // The smaller of two distances, with the corner rounded off where two strokes meet, as feet would wear it.
    private static float Join(float a, float b)
    {
        const float round = 2.2f;
        var overlap = round - MathF.Abs(a - b);
        return MathF.Min(a, b) - (overlap > 0 && a < Reach && b < Reach ? overlap * overlap / round / 4 : 0);
    }

    private static IEnumerable<Piece> Cut(GroundStroke stroke, int index)
    {
        var line = stroke.Smooth();
        for (var i = Math.Min(1, line.Length - 1); i < line.Length && line.Length > 0; i++)
        {
            var (from, to, edge) = (line[Math.Max(i - 1, 0)], line[i], new Vector2(stroke.Width / 2 + Reach));
            yield return new(index, stroke.Kind, stroke.Width / 2, from, to - from, Vector2.Min(from, to) - edge, Vector2.Max(from, to) + edge);
        }
    }

    /// <summary>A straight part of a stroke, and the box outside of which it doesn't matter.</summary>
    private readonly record struct Piece(int Stroke, GroundKind Kind, float Half, Vector2 From, Vector2 Way, Vector2 Low, Vector2 High)
    {
        public float DistanceTo(Vector2 place)
        {
            var along = Math.Clamp(Vector2.Dot(place - From, Way) / MathF.Max(Way.LengthSquared(), 1e-9f), 0, 1);
            return Vector2.Distance(place, From + Way * along) - Half;
        }
    }
}
