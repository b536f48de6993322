using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Finds the surface in a grid of distances: one vertex in each cell that it crosses, at the middle of the crossings,
/// and a square around each crossed grid edge.
/// </summary>
internal static class SurfaceNets
{
    public static (List<Vector3> Places, List<int> Indices) Build(float[] distances, int width, int height, int depth)
    {
        var vertexOfCell = new int[distances.Length];
        var places = new List<Vector3>();
        int[] offsets = [0, 1, width, width + 1, width * height, width * height + 1, width * height + width, width * height + width + 1];
        for (var z = 0; z < depth - 1; z++)
            for (var y = 0; y < height - 1; y++)
                for (var x = 0; x < width - 1; x++)
                {
                    var cell = (z * height + y) * width + x;
                    vertexOfCell[cell] = -1;
                    if (!Crossing(distances, cell, offsets, out var middle))
                        continue;
                    vertexOfCell[cell] = places.Count;
                    places.Add(new Vector3(x, y, z) + middle);
                }

        var indices = new List<int>(places.Count * 6);
        int[] strides = [1, width, width * height];
        for (var z = 1; z < depth - 1; z++)
            for (var y = 1; y < height - 1; y++)
                for (var x = 1; x < width - 1; x++)
                {
                    var cell = (z * height + y) * width + x;
                    for (var axis = 0; axis < 3; axis++)
                    {
                        var inside = distances[cell] < 0;
                        if (inside == distances[cell + strides[axis]] < 0)
                            continue;
                        var (u, v) = (strides[(axis + 1) % 3], strides[(axis + 2) % 3]);
                        var (a, b, c, d) = (vertexOfCell[cell - u - v], vertexOfCell[cell - v], vertexOfCell[cell], vertexOfCell[cell - u]);
                        if (inside)
                            (b, d) = (d, b);
                        indices.AddRange([a, b, c, a, c, d]);
                    }
                }
        return (places, indices);
    }

    private static bool Crossing(float[] distances, int cell, int[] offsets, out Vector3 middle)
    {
        middle = default;
        var inside = 0;
        for (var i = 0; i < 8; i++)
            if (distances[cell + offsets[i]] < 0)
                inside++;
        if (inside is 0 or 8)
            return false;
        var count = 0;
        for (var i = 0; i < 8; i++)
            for (var axis = 1; axis < 8; axis <<= 1)
            {
                if ((i & axis) != 0)
                    continue;
                var (from, to) = (distances[cell + offsets[i]], distances[cell + offsets[i | axis]]);
                if (from < 0 == to < 0)
                    continue;
                var start = new Vector3(i & 1, i >> 1 & 1, i >> 2);
                var way = new Vector3(axis & 1, axis >> 1 & 1, axis >> 2);
                middle += start + way * (from / (from - to));
                count++;
            }
        middle /= count;
        return true;
    }
}
