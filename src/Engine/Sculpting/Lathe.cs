using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Builds the exact surface of a single smooth form, loop by loop. A grid would leave horns faceted and brims ragged, with
/// several times the vertices.
/// </summary>
internal sealed class Lathe
{
    // Shading is stored in the vertices, and a box has none inside its faces: on a large box that would show.
    private const float LargestBox = 0.35f;

    private readonly Form _form;
    private readonly float _cell;
    private readonly int _columns;

    /// <param name="cell">The cell size of the body that the form belongs to; sets how fine the surface is.</param>
    public Lathe(Form form, float cell)
    {
        (_form, _cell) = (form, cell);
        var stretch = MathF.Max(form.Squash.X, MathF.Max(form.Squash.Y, form.Squash.Z));
        _columns = SegmentsAround(stretch * form.Kind switch { FormKind.Limb => form.WidestRadius, FormKind.Box => form.RadiusA, _ => form.RadiusB });
        if (form.Kind == FormKind.Limb)
            AddLimb();
        else if (form.Kind == FormKind.Ring)
            AddRing(SegmentsAround(form.RadiusA * stretch));
        else
            AddBox();
    }

    public List<(Vector3 Place, Vector3 Normal)> Vertices { get; } = [];

    public List<int> Indices { get; } = [];

    public static bool CanTurn(Form form) => form.Roughness == 0 && form.Half.Length() <= LargestBox;

    // A multiple of four, with chords that stray from the circle by a small part of a cell.
    private int SegmentsAround(float radius) => Math.Clamp((int)MathF.Ceiling(MathF.PI * MathF.Sqrt(radius / (_cell * 0.13f)) / 4), 2, 12) * 4;

    private void AddLimb()
    {
        var length = Vector3.Distance(_form.A, _form.B);
        var steps = length == 0 ? 0 : Math.Clamp((int)(length / _cell / 4), _form.IsCurved ? 8 : 1, 20);
        var quarter = _columns / 4;
        var forward = Heading(0);
        var side = Vector3.Normalize(Vector3.Cross(forward, MathF.Abs(forward.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitZ));

        for (var row = 1 - quarter; row < 0; row++)
            AddCapLoop(0, row);
        for (var step = 0; step <= steps; step++)
        {
            var along = step / (float)Math.Max(steps, 1);
            forward = Heading(along);
            side = Vector3.Normalize(side - forward * Vector3.Dot(side, forward));
            var taper = length == 0 ? 0 : (_form.RadiusAt(along - 0.01f) - _form.RadiusAt(along + 0.01f)) / (0.02f * length);
            AddLoop(_form.AxisAt(along), _form.RadiusAt(along), 1, taper);
        }
        for (var row = 1; row < quarter; row++)
            AddCapLoop(1, row);
        Close(_columns, (_form.A - Heading(0) * _form.RadiusA, -Heading(0)), (_form.B + forward * _form.RadiusB, forward));

        void AddCapLoop(float end, int row)
        {
            var (sine, cosine) = MathF.SinCos(row * MathF.PI / 2 / quarter);
            var radius = _form.RadiusAt(end);
            AddLoop(_form.AxisAt(end) + forward * (radius * sine), radius * cosine, cosine, sine);
        }

        void AddLoop(Vector3 centre, float radius, float normalOutward, float normalForward)
        {
            for (var column = 0; column < _columns; column++)
            {
                var (sine, cosine) = MathF.SinCos(column * MathF.Tau / _columns);
                var outward = side * cosine + Vector3.Cross(forward, side) * sine;
                Add(centre + outward * radius, outward * normalOutward + forward * normalForward);
            }
        }

        Vector3 Heading(float along) => length == 0 ? Vector3.UnitZ : Vector3.Normalize(_form.B - _form.A + _form.Bend * (4 - 8 * along));
    }

    private void AddRing(int loops)
    {
        for (var loop = 0; loop < loops; loop++)
        {
            var (z, x) = MathF.SinCos(loop * MathF.Tau / loops);
            for (var column = 0; column < _columns; column++)
            {
                var (up, outward) = MathF.SinCos(column * MathF.Tau / _columns);
                var normal = new Vector3(x * outward, up, z * outward);
                Add(_form.A + new Vector3(x, 0, z) * _form.RadiusA + normal * _form.RadiusB, normal);
            }
        }
        for (var loop = 0; loop < loops; loop++)
            Join(loop * _columns, (loop + 1) % loops * _columns, _columns);
    }

    // A ball cut into eighths, which are moved out to the corners.
    private void AddBox()
    {
        var quarter = _columns / 4;
        var inner = _form.Half - new Vector3(_form.RadiusA);
        for (var half = 0; half < 2; half++)
            for (var row = 0; row <= quarter; row++)
                for (var corner = 0; corner < 4; corner++)
                    for (var column = 0; column <= quarter; column++)
                    {
                        var (up, outward) = MathF.SinCos((half - 1 + row / (float)quarter) * MathF.PI / 2);
                        var (z, x) = MathF.SinCos((corner + column / (float)quarter) * MathF.PI / 2);
                        var normal = new Vector3(x * outward, up, z * outward);
                        var towards = new Vector3(corner is 0 or 3 ? 1 : -1, half * 2 - 1, corner < 2 ? 1 : -1);
                        Add(_form.A + inner * towards + normal * _form.RadiusA, normal);
                    }
        var top = Vector3.UnitY * _form.Half.Y;
        Close(4 * (quarter + 1), (_form.A - top, -Vector3.UnitY), (_form.A + top, Vector3.UnitY));
    }

    /// <summary>Joins all loops so far, and shuts the first and the last with a fan to a pole.</summary>
    private void Close(int columns, (Vector3 Place, Vector3 Normal) first, (Vector3 Place, Vector3 Normal) last)
    {
        var pole = Vertices.Count;
        Add(first.Place, first.Normal);
        Add(last.Place, last.Normal);
        for (var column = 0; column < columns; column++)
            AddTriangle(pole, (column + 1) % columns, column);
        for (var loop = 0; loop + columns < pole; loop += columns)
            Join(loop, loop + columns, columns);
        for (var column = 0; column < columns; column++)
            AddTriangle(pole + 1, pole - columns + column, pole - columns + (column + 1) % columns);
    }

    private void Join(int loop, int next, int columns)
    {
        for (var column = 0; column < columns; column++)
        {
            var beside = (column + 1) % columns;
            AddTriangle(loop + column, loop + beside, next + beside);
            AddTriangle(loop + column, next + beside, next + column);
        }
    }

    // The loops of a box run the other way round than those of limbs and rings, but all triangles must face outwards.
    private void AddTriangle(int a, int b, int c) => Indices.AddRange(_form.Kind == FormKind.Box ? [a, b, c] : [a, c, b]);

    private void Add(Vector3 place, Vector3 normal) => Vertices.Add((
        _form.Middle + Vector3.Transform((place - _form.Middle) * _form.Squash, _form.Turn),
        Vector3.Normalize(Vector3.Transform(normal / _form.Squash, _form.Turn))));
}
