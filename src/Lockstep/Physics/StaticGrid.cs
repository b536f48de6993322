using System.Runtime.InteropServices;

namespace Thornmaw.Lockstep;

/// <summary>
/// The static colliders of a map, sorted into square cells. It never changes, so all frames of all matches on a map
/// share one.
/// </summary>
public sealed unsafe class StaticGrid
{
    private const int MaxSide = 64;

    private readonly StaticCollider[] _colliders;
    private readonly ConvexShape[] _shapes;

    // Pinned, because the shapes point into it.
    private readonly Outline[] _outlines;
    private readonly int[] _layers;

    private readonly long _left, _bottom;
    private readonly int _columns, _rows, _cellBits;

    /// <summary>The colliders of cell c are the entries of _entries from _starts[c] up to _starts[c + 1].</summary>
    private readonly int[] _starts;
    private readonly int[] _entries;

    public StaticGrid(IEnumerable<StaticCollider> colliders)
    {
        _colliders = [.. colliders];
        _layers = [.. _colliders.Select(collider => collider.Layer)];
        _shapes = new ConvexShape[_colliders.Length];
        _outlines = GC.AllocateArray<Outline>(_colliders.Length, pinned: true);
        for (var i = 0; i < _colliders.Length; i++)
        {
            var collider = _colliders[i];
            var room = (Outline*)Marshal.UnsafeAddrOfPinnedArrayElement(_outlines, i);
            if (!ConvexShape.Place(collider.Shape, collider.Position, collider.Rotation, room, out _shapes[i]))
                throw new ArgumentException($"The static collider '{collider.Name}' at {collider.Position} has no shape.");
        }
        if (_shapes.Length == 0)
        {
            _starts = [0, 0];
            _entries = [];
            (_columns, _rows, _cellBits) = (1, 1, 32);
            return;
        }

        _left = _shapes.Min(shape => shape.X - shape.Radius);
        _bottom = _shapes.Min(shape => shape.Y - shape.Radius);
        var width = _shapes.Max(shape => shape.X + shape.Radius) - _left;
        var height = _shapes.Max(shape => shape.Y + shape.Radius) - _bottom;
        // Cells of two units, or larger ones on a map so wide that it would take too many.
        _cellBits = FP.FractionalBits + 1;
        while ((width >> _cellBits) >= MaxSide || (height >> _cellBits) >= MaxSide)
            _cellBits++;
        _columns = (int)(width >> _cellBits) + 1;
        _rows = (int)(height >> _cellBits) + 1;

        var cells = new List<int>[_columns * _rows];
        // Slightly larger than the cell, so that a collider that ends on its border is found from both sides.
        var half = (1L << _cellBits) / 2;
        var square = new Outline();
        var radius = square.SetBox(half + 4, half + 4, 0);
        for (var i = 0; i < cells.Length; i++)
        {
            cells[i] = [];
            var cell = new ConvexShape(
                _left + ((long)(i % _columns) << _cellBits) + half, _bottom + ((long)(i / _columns) << _cellBits) + half, radius, &square);
            for (var j = 0; j < _shapes.Length; j++)
            {
                if (Geometry.Overlap(cell, _shapes[j], out _, out _, out _))
                    cells[i].Add(j);
            }
        }
        _starts = new int[cells.Length + 1];
        for (var i = 0; i < cells.Length; i++)
            _starts[i + 1] = _starts[i] + cells[i].Count;
        _entries = [.. cells.SelectMany(cell => cell)];
    }

    public int Count => _colliders.Length;

    public StaticCollider this[int index] => _colliders[index];

    internal ref readonly ConvexShape Shape(int index) => ref _shapes[index];

    internal int Layer(int index) => _layers[index];

    /// <summary>The colliders in one cell; empty outside the map.</summary>
    internal ReadOnlySpan<int> Cell(int column, int row)
    {
        if ((uint)column >= (uint)_columns || (uint)row >= (uint)_rows)
            return default;
        var cell = row * _columns + column;
        return _entries.AsSpan(_starts[cell], _starts[cell + 1] - _starts[cell]);
    }

    /// <summary>The cells that an area reaches, cut to the grid; the last ones are included.</summary>
    internal (int Left, int Bottom, int Right, int Top) Cells(long x, long y, long radius) => (
        int.Clamp((int)((x - radius - _left) >> _cellBits), 0, _columns),
        int.Clamp((int)((y - radius - _bottom) >> _cellBits), 0, _rows),
        int.Clamp((int)((x + radius - _left) >> _cellBits), -1, _columns - 1),
        int.Clamp((int)((y + radius - _bottom) >> _cellBits), -1, _rows - 1));

    /// <summary>The columns that a line passes within one row of cells, a unit wider on both sides.</summary>
    internal (int Left, int Right) Columns(in CastLine line, long endX, long endY, int row)
    {
        var bottom = _bottom + ((long)row << _cellBits);
        var (from, to) = (AtHeight(line, endX, endY, bottom), AtHeight(line, endX, endY, bottom + (1L << _cellBits)));
        if (from > to)
            (from, to) = (to, from);
        return (
            int.Clamp((int)((from - 2 - _left) >> _cellBits), 0, _columns),
            int.Clamp((int)((to + 2 - _left) >> _cellBits), -1, _columns - 1));
    }

    private static long AtHeight(in CastLine line, long endX, long endY, long height)
    {
        var (low, high) = line.Y < endY ? (line.Y, endY) : (endY, line.Y);
        if (height <= low)
            return line.Y < endY ? line.X : endX;
        if (height >= high)
            return line.Y < endY ? endX : line.X;
        return line.X + (endX - line.X) * (height - line.Y) / (endY - line.Y);
    }
}
