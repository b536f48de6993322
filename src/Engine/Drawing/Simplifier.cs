using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Removes vertices of a surface where nobody would notice. A vertex merges into a neighbour when that moves shape, colours and
/// bones by less than a given length; the remaining vertices keep all their data.
/// </summary>
internal sealed class Simplifier
{
    private const int MostNeighbours = 32;

    private readonly MeshVertex[] _vertices;
    private readonly Planes[] _planes;
    private readonly ushort[] _indices;
    private int _length;

    // The triangles around vertex i are _around[_first[i].._first[i + 1]], each named by the offset of its first index.
    private readonly int[] _first;
    private readonly int[] _around;

    public Simplifier(MeshVertex[] vertices, ushort[] indices)
    {
        (_vertices, _indices, _length) = (vertices, [.. indices], indices.Length);
        (_planes, _first, _around) = (new Planes[vertices.Length], new int[vertices.Length + 1], new int[indices.Length]);
        for (var i = 0; i < indices.Length; i += 3)
        {
            var plane = Planes.Through(Place(indices[i]), Place(indices[i + 1]), Place(indices[i + 2]));
            for (var k = 0; k < 3; k++)
                _planes[indices[i + k]] += plane;
        }
    }

    /// <summary>
    /// Simplifies the surface, letting it deviate by up to <paramref name="tolerance"/> metres. Each call continues from the
    /// result of the one before.
    /// </summary>
    public (MeshVertex[] Vertices, ushort[] Indices) Reduce(float tolerance)
    {
        int before;
        do
        {
            before = _length;
            Sweep(tolerance * tolerance);
        }
        while (_length < before * 0.97f);
        return Pack();
    }

    // The neighbours of a merged vertex wait for the next sweep, because their lists of triangles are out of date.
    private void Sweep(float limit)
    {
        FindTriangles();
        var waits = new bool[_vertices.Length];
        Span<ushort> ring = stackalloc ushort[MostNeighbours];
        for (var vertex = 0; vertex < _vertices.Length; vertex++)
        {
            if (waits[vertex])
                continue;
            var neighbours = ring[..FindRing(vertex, ring)];
            if (Cheapest(vertex, neighbours, limit) is not { } target)
                continue;
            foreach (var triangle in Around(vertex))
                _indices.AsSpan(triangle, 3).Replace((ushort)vertex, target);
            _planes[target] += _planes[vertex];
            foreach (var neighbour in neighbours)
                waits[neighbour] = true;
        }
        var kept = 0;
        for (var i = 0; i < _length; i += 3)
        {
            var (a, b, c) = (_indices[i], _indices[i + 1], _indices[i + 2]);
            if (a != b && b != c && c != a)
                (_indices[kept++], _indices[kept++], _indices[kept++]) = (a, b, c);
        }
        _length = kept;
    }

    private ushort? Cheapest(int vertex, ReadOnlySpan<ushort> neighbours, float limit)
    {
        // A difference in colour, bones or normals is smeared over the distance by which the vertex moves.
        var smear = 0f;
        foreach (var neighbour in neighbours)
            smear = MathF.Max(smear, Unlikeness(_vertices[vertex], _vertices[neighbour]));
        ushort? best = null;
        foreach (var neighbour in neighbours)
        {
            var cost = (_planes[vertex] + _planes[neighbour]).MeanSquareTo(Place(neighbour))
                + smear * smear * Vector3.DistanceSquared(Place(vertex), Place(neighbour));
            if (cost < limit && !WouldFold(vertex, neighbour))
                (best, limit) = (neighbour, cost);
        }
        return best;
    }

    private bool WouldFold(int vertex, int target)
    {
        foreach (var triangle in Around(vertex))
        {
            var (b, c) = Others(triangle, vertex);
            if (b == target || c == target)
                continue;
            var before = Vector3.Cross(Place(b) - Place(vertex), Place(c) - Place(vertex));
            var after = Vector3.Cross(Place(b) - Place(target), Place(c) - Place(target));
            if (Vector3.Dot(before, after) < 0.3f * before.Length() * after.Length())
                return true;
            // Many small turns add up to a fold too. The cross product of a proper face points against its normals.
            if (Vector3.Dot(after, _vertices[target].Normal + _vertices[b].Normal + _vertices[c].Normal) >= 0)
                return true;
        }
        return false;
    }

    /// <summary>
    /// Writes and counts the neighbours. Vertices on open edges and where surfaces meet have none, and so stay.
    /// </summary>
    private int FindRing(int vertex, Span<ushort> ring)
    {
        var triangles = Around(vertex);
        if (triangles.Length is <= 3 or > MostNeighbours)
            return 0;
        var count = 0;
        foreach (var triangle in triangles)
        {
            var next = Others(triangle, vertex).Next;
            if (ring[..count].Contains(next))
                return 0;
            ring[count++] = next;
        }
        foreach (var triangle in triangles)
            if (!ring[..count].Contains(Others(triangle, vertex).Last))
                return 0;
        return count;
    }

    private void FindTriangles()
    {
        Array.Clear(_first);
        for (var i = 0; i < _length; i++)
            _first[_indices[i]]++;
        for (var i = 1; i < _first.Length; i++)
            _first[i] += _first[i - 1];
        for (var i = 0; i < _length; i++)
            _around[--_first[_indices[i]]] = i - i % 3;
    }

    private (MeshVertex[], ushort[]) Pack()
    {
        var vertices = new List<MeshVertex>();
        var indices = new ushort[_length];
        var numbers = new int[_vertices.Length];
        for (var i = 0; i < _length; i++)
        {
            ref var number = ref numbers[_indices[i]];
            if (number == 0)
            {
                vertices.Add(_vertices[_indices[i]]);
                number = vertices.Count;
            }
            indices[i] = (ushort)(number - 1);
        }
        return ([.. vertices], indices);
    }

    private ReadOnlySpan<int> Around(int vertex) => _around.AsSpan(_first[vertex].._first[vertex + 1]);

    private (ushort Next, ushort Last) Others(int triangle, int vertex)
    {
        var own = _indices[triangle] == vertex ? 0 : _indices[triangle + 1] == vertex ? 1 : 2;
        return (_indices[triangle + (own + 1) % 3], _indices[triangle + (own + 2) % 3]);
    }

    private Vector3 Place(int vertex) => _vertices[vertex].Position;

    /// <summary>How different two vertices look, as the fraction of the distance between them that counts as an error.</summary>
    private static float Unlikeness(in MeshVertex a, in MeshVertex b)
    {
        var colour = Math.Max(Math.Abs(Share(a, a.Swatch) - Share(b, a.Swatch)), Math.Abs(Share(a, b.Swatch) - Share(b, b.Swatch)));
        var bones = Math.Abs(a.Weight0 - Pull(b, a.Bone0));
        return (colour * 0.3f + bones * 0.15f + Math.Abs(a.Openness - b.Openness) * 0.05f) / 255 + Vector3.Distance(a.Normal, b.Normal) * 0.02f;

        static int Share(in MeshVertex vertex, byte swatch) =>
            (vertex.Swatch == swatch ? 255 - vertex.Mix : 0) + (vertex.OtherSwatch == swatch ? vertex.Mix : 0);

        static int Pull(in MeshVertex vertex, byte bone) =>
            (vertex.Bone0 == bone ? vertex.Weight0 : 0) + (vertex.Bone1 == bone ? vertex.Weight1 : 0)
            + (vertex.Bone2 == bone ? vertex.Weight2 : 0) + (vertex.Bone3 == bone ? vertex.Weight3 : 0);
    }

    /// <summary>A sum of planes, weighted by area, which gives the mean squared distance of a point to all of them.</summary>
    private readonly record struct Planes(double XX, double XY, double XZ, double YY, double YZ,
        double ZZ, double X, double Y, double Z, double Rest, double Area)
    {
        public static Planes Through(Vector3 a, Vector3 b, Vector3 c)
        {
            var normal = Vector3.Cross(b - a, c - a);
            double area = normal.Length();
            if (area == 0)
                return default;
            var (x, y, z) = (normal.X / area, normal.Y / area, normal.Z / area);
            var d = -(x * a.X + y * a.Y + z * a.Z);
            return new(x * x * area, x * y * area, x * z * area, y * y * area, y * z * area,
                z * z * area, x * d * area, y * d * area, z * d * area, d * d * area, area);
        }

        public static Planes operator +(in Planes a, in Planes b) => new(
            a.XX + b.XX, a.XY + b.XY, a.XZ + b.XZ, a.YY + b.YY, a.YZ + b.YZ, a.ZZ + b.ZZ, a.X + b.X, a.Y + b.Y, a.Z + b.Z, a.Rest + b.Rest, a.Area + b.Area);

        public float MeanSquareTo(Vector3 p) => Area == 0 ? 0 : (float)Math.Abs(
            (XX * p.X * p.X + YY * p.Y * p.Y + ZZ * p.Z * p.Z
                + 2 * (XY * p.X * p.Y + XZ * p.X * p.Z + YZ * p.Y * p.Z + X * p.X + Y * p.Y + Z * p.Z) + Rest) / Area);
    }
}
