using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Turns the forms of a body into a skinned surface.</summary>
internal sealed class Sculptor
{
    private const int Block = 8;

    private readonly BodyPlan _plan;
    private readonly SolidField _field;
    private readonly Vector3 _origin;
    private readonly float _step;
    private readonly int _width, _height, _depth;
    private readonly float[] _distances;

    private Sculptor(BodyPlan plan)
    {
        _plan = plan;
        _field = new SolidField(plan);
        var (lowest, highest) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var form in plan.Forms.Where(static form => form.Mode == FormMode.Add))
        {
            var (low, high) = Box(form);
            lowest = Vector3.Min(lowest, low);
            highest = Vector3.Max(highest, high);
        }
        var size = highest - lowest;
        _step = MathF.Max(size.X, MathF.Max(size.Y, size.Z)) / plan.Detail;
        _origin = lowest - new Vector3(_step * 2);
        (_width, _height, _depth) = ((int)(size.X / _step) + 5, (int)(size.Y / _step) + 5, (int)(size.Z / _step) + 5);
        _distances = new float[_width * _height * _depth];
    }

    public static (MeshVertex[] Vertices, ushort[] Indices) Sculpt(BodyPlan plan)
    {
        var sculptor = new Sculptor(plan);
        sculptor.Measure();
        var (places, indices) = SurfaceNets.Build(sculptor._distances, sculptor._width, sculptor._height, sculptor._depth);
        if (places.Count > ushort.MaxValue)
            throw new InvalidDataException($"The surface needs {places.Count} corners, 65,535 are possible: lower its detail from {plan.Detail}.");
        return (sculptor.Finish(places), indices);
    }

    // Most of the grid is far from any form: each block of cells asks only those that can reach it.
    private void Measure()
    {
        var (blocksX, blocksY, blocksZ) = (Blocks(_width), Blocks(_height), Blocks(_depth));
        Parallel.For(0, blocksX * blocksY * blocksZ, index =>
        {
            var first = new Vector3(index % blocksX, index / blocksX % blocksY, index / blocksX / blocksY) * Block;
            var middle = _origin + (first + new Vector3(Block / 2f)) * _step;
            var radius = _step * (Block * 0.87f + 2);
            Span<short> near = stackalloc short[_field.FormCount];
            near = near[.._field.Near(middle, radius, near)];
            for (var z = (int)first.Z; z < Math.Min(first.Z + Block, _depth); z++)
                for (var y = (int)first.Y; y < Math.Min(first.Y + Block, _height); y++)
                    for (var x = (int)first.X; x < Math.Min(first.X + Block, _width); x++)
                        _distances[(z * _height + y) * _width + x] = near.IsEmpty ? 1 : _field.Distance(_origin + new Vector3(x, y, z) * _step, near);
        });

        static int Blocks(int cells) => (cells + Block - 1) / Block;
    }

    private MeshVertex[] Finish(List<Vector3> places)
    {
        var vertices = new MeshVertex[places.Count];
        var sky = _step * _plan.Detail * 0.16f;
        Parallel.For(0, places.Count, i =>
        {
            var place = _origin + places[i] * _step;
            Span<short> near = stackalloc short[_field.FormCount];
            near = near[.._field.Near(place, _step * 3, near)];
            // Nets round off what is finer than a cell; sliding along the normal brings it back.
            for (var pass = 0; pass < 2; pass++)
            {
                var distance = _field.Distance(place, near);
                place -= Normal(place, near) * Math.Clamp(distance, -_step * 0.5f, _step * 0.5f);
            }
            ref var vertex = ref vertices[i];
            var normal = Normal(place, near);
            vertex.Position = place;
            vertex.Normal = normal;
            (vertex.Swatch, vertex.OtherSwatch, vertex.Mix) = _field.Colours(place, near, _step * 0.7f);
            _field.Weigh(place, near, ref vertex);
            vertex.Openness = (byte)(255 * Openness(place, normal, sky));
        });
        return vertices;
    }

    private Vector3 Normal(Vector3 place, ReadOnlySpan<short> near)
    {
        var reach = _step * 0.4f;
        var a = new Vector3(1, -1, -1);
        var b = new Vector3(-1, -1, 1);
        var c = new Vector3(-1, 1, -1);
        var d = Vector3.One;
        var slope = a * _field.Distance(place + a * reach, near) + b * _field.Distance(place + b * reach, near)
            + c * _field.Distance(place + c * reach, near) + d * _field.Distance(place + d * reach, near);
        return slope.LengthSquared() > 1e-12f ? Vector3.Normalize(slope) : Vector3.UnitY;
    }

    // Folds and undersides lie in the shade of the body itself: the field a little way out is nearer than it should be.
    private float Openness(Vector3 place, Vector3 normal, float reach)
    {
        Span<short> near = stackalloc short[_field.FormCount];
        near = near[.._field.Near(place, reach * 2, near)];
        var shade = 0f;
        for (var i = 1; i <= 3; i++)
        {
            var out_ = reach * i / 3;
            shade += MathF.Max(0, out_ - _field.Distance(place + normal * out_, near)) / out_ / (i + 1);
        }
        return Math.Clamp(1 - shade * 1.1f, 0, 1);
    }

    private static (Vector3 Low, Vector3 High) Box(Form form)
    {
        if (form.Kind != FormKind.Limb || form.Squash != Vector3.One)
            return (form.Middle - new Vector3(form.Reach), form.Middle + new Vector3(form.Reach));
        var (a, b) = (new Vector3(form.RadiusA + form.Roughness), new Vector3(form.RadiusB + form.Roughness));
        return (Vector3.Min(form.A - a, form.B - b), Vector3.Max(form.A + a, form.B + b));
    }
}
