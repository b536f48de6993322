using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>The painted ground of a map around the world's middle, with its water, tufts and flowers.</summary>
public sealed class Ground : MeshRenderer
{
    private const float Cell = 0.5f;
    private const float Patch = 10;

    // Painting takes a second or two, and the next match is often on the same land.
    private static Painting? _last;

    public Ground()
    {
        SharedMaterial = new Material(Shader.Ground);
        CastsShadow = false;
    }

    /// <summary>The ground that is about to be drawn, or nothing.</summary>
    public static Ground? Current { get; private set; }

    /// <summary>Width and depth of the painted part; beyond it the edge goes on.</summary>
    [Stored] public Vector2 Size { get; set; } = new(80, 60);

    [Stored] public List<GroundStroke> Strokes { get; set; } = [];

    public GroundMap Map { get; private set; } = new(new(4, 4), [], 0);

    /// <summary>The part of the surface that lies below the meadow. Lifted to <see cref="WaterLevel"/>, it is all the water.</summary>
    public Mesh? Beds { get; private set; }

    /// <summary>Height of the water's surface.</summary>
    [Stored] public float WaterLevel { get; set; } = -0.2f;

    /// <summary>How far the beds of rivers and lakes lie below the meadow.</summary>
    [Stored] public float Depth { get; set; } = 0.85f;

    /// <summary>Paints anew after size or strokes were changed.</summary>
    public void Paint()
    {
        var plan = FormattableString.Invariant(
            $"{Size} {Depth} {string.Join(';', Strokes.Select(static stroke => $"{stroke.Kind} {stroke.Width} {string.Join(',', stroke.Points)}"))}");
        if (_last?.Plan != plan)
            _last = PaintNew(plan);
        (Map, Mesh, Beds) = (_last.Map, _last.Surface, _last.Beds);
        foreach (var child in Transform.Children.ToArray())
            if (child.Name == "Tufts")
                child.SceneObject.Destroy();
        foreach (var mesh in _last.Tufts)
            AddTufts(mesh);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Current = this;
        if (Mesh is null)
            Paint();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (Current == this)
            Current = null;
    }

    private Painting PaintNew(string plan)
    {
        Map = new GroundMap(Size, Strokes, Depth);
        var tufts = new List<Mesh>();
        for (var x = -Size.X / 2; x < Size.X / 2; x += Patch)
            for (var z = -Size.Y / 2; z < Size.Y / 2; z += Patch)
                if (Blades.Tufts(Map, new(x, z), Patch) is { } mesh)
                    tufts.Add(mesh);
        var surface = Surface();
        return new(plan, Map, surface, BedsOf(surface), tufts);
    }

    private static Mesh? BedsOf(Mesh surface)
    {
        ushort[] beds = [.. surface.Indices.Chunk(3).Where(corners => corners.Any(IsSunken)).SelectMany(static corners => corners)];
        return beds.Length > 0 ? new Mesh(surface.Vertices, beds) { Name = "Beds" } : null;

        bool IsSunken(ushort vertex) => surface.Vertices[vertex].Position.Y < -0.02f;
    }

    private void AddTufts(Mesh mesh)
    {
        var tufts = new SceneObject("Tufts", Transform).AddComponent<MeshRenderer>();
        tufts.SharedMaterial = Blades.Material;
        tufts.Mesh = mesh;
        tufts.CastsShadow = false;
    }

    // Vertices stand closer where the map is, and one last ring reaches far out to the horizon.
    private Mesh Surface()
    {
        var (columns, rows) = (Lines(Size.X), Lines(Size.Y));
        var vertices = new MeshVertex[columns.Length * rows.Length];
        for (var z = 0; z < rows.Length; z++)
            for (var x = 0; x < columns.Length; x++)
            {
                var place = new Vector2(columns[x], rows[z]);
                var slope = new Vector2(Map.HeightAt(place - new Vector2(0.3f, 0)) - Map.HeightAt(place + new Vector2(0.3f, 0)),
                    Map.HeightAt(place - new Vector2(0, 0.3f)) - Map.HeightAt(place + new Vector2(0, 0.3f))) / 0.6f;
                vertices[z * columns.Length + x] = new()
                {
                    Position = new(place.X, Map.HeightAt(place), place.Y),
                    Normal = Vector3.Normalize(new(slope.X, 1, slope.Y)),
                    Weight0 = 255,
                    Openness = 255,
                };
            }
        var indices = new List<ushort>();
        for (var z = 0; z < rows.Length - 1; z++)
            for (var x = 0; x < columns.Length - 1; x++)
            {
                var vertex = z * columns.Length + x;
                var (a, b, c, d) = ((ushort)vertex, (ushort)(vertex + 1), (ushort)(vertex + columns.Length), (ushort)(vertex + columns.Length + 1));
                indices.AddRange([a, b, c, b, d, c]);
            }
        // Only banks need so many.
        var (needed, triangles) = new Simplifier(vertices, [.. indices]).Reduce(0.002f);
        return new Mesh(needed, triangles) { Name = "Ground" };
    }

    private static float[] Lines(float size)
    {
        // 65,535 vertices are possible: large maps get larger cells.
        var count = Math.Min((int)(size / Cell), 240);
        return [-size / 2 - 150, .. Enumerable.Range(0, count + 1).Select(i => size * (i / (float)count - 0.5f)), size / 2 + 150];
    }

    private sealed record Painting(string Plan, GroundMap Map, Mesh Surface, Mesh? Beds, List<Mesh> Tufts);
}
