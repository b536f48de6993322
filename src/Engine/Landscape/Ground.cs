using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>The painted ground of a map around the world's middle, with its water, tufts and flowers.</summary>
public sealed class Ground : MeshRenderer
{
    private const float Cell = 0.5f;
    private const float WaterCell = 1;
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

    /// <summary>Width and depth of the painted part; beyond it, the ground continues as it is at the edge.</summary>
    [Stored] public Vector2 Size { get; set; } = new(80, 60);

    [Stored] public List<GroundStroke> Strokes { get; set; } = [];

    public GroundMap Map { get; private set; } = new(new(4, 4), [], 0);

    /// <summary>A flat mesh wherever there may be water, including fords, drawn at <see cref="WaterLevel"/>.</summary>
    public Mesh? Water { get; private set; }

    /// <summary>Height of the water's surface.</summary>
    [Stored] public float WaterLevel { get; set; } = -0.2f;

    /// <summary>How far the beds of rivers and lakes lie below the meadow.</summary>
    [Stored] public float Depth { get; set; } = 0.85f;

    /// <summary>Paints the ground again after its size or strokes were changed.</summary>
    public void Paint()
    {
        var plan = FormattableString.Invariant(
            $"{Size} {Depth} {string.Join(';', Strokes.Select(static stroke => $"{stroke.Kind} {stroke.Width} {string.Join(',', stroke.Points)}"))}");
        if (_last?.Plan != plan)
            _last = PaintNew(plan);
        (Map, Mesh, Water) = (_last.Map, _last.Surface, _last.Water);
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
        return new(plan, Map, Surface(), WaterOn(Map), tufts);
    }

    private static Mesh? WaterOn(GroundMap map)
    {
        var (columns, rows) = (Lines(map.Size.X, WaterCell), Lines(map.Size.Y, WaterCell));
        var vertices = new List<MeshVertex>();
        var indices = new List<ushort>();
        for (var z = 0; z < rows.Length - 1; z++)
            for (var x = 0; x < columns.Length - 1; x++)
            {
                var (low, high) = (new Vector2(columns[x], rows[z]), new Vector2(columns[x + 1], rows[z + 1]));
                if (map.DistanceTo(GroundKind.Water, (low + high) / 2) > WaterCell)
                    continue;
                foreach (var corner in (int[])[0, 1, 2, 1, 3, 2])
                    indices.Add((ushort)(vertices.Count + corner));
                foreach (var place in (Vector2[])[low, new(high.X, low.Y), new(low.X, high.Y), high])
                    vertices.Add(new() { Position = new(place.X, 0, place.Y) });
            }
        return indices.Count > 0 ? new Mesh([.. vertices], [.. indices]) { Name = "Water" } : null;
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
        var (columns, rows) = (Lines(Size.X, Cell), Lines(Size.Y, Cell));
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
        // Only the banks of rivers and lakes need vertices this close together.
        var (needed, triangles) = new Simplifier(vertices, [.. indices]).Reduce(0.002f);
        return new Mesh(needed, triangles) { Name = "Ground" };
    }

    private static float[] Lines(float size, float cell)
    {
        // 65,535 vertices are possible: large maps get larger cells.
        var count = Math.Min((int)(size / cell), 240);
        return [-size / 2 - 150, .. Enumerable.Range(0, count + 1).Select(i => size * (i / (float)count - 0.5f)), size / 2 + 150];
    }

    private sealed record Painting(string Plan, GroundMap Map, Mesh Surface, Mesh? Water, List<Mesh> Tufts);
}
