using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Turns the forms of a body into a skinned surface.</summary>
internal sealed class Sculptor
{
    private const int Block = 8;

    private readonly SolidField _field;
    private readonly SolidField _whole;
    private readonly Vector3 _origin;
    private readonly float _step;
    private readonly int _width, _height, _depth;
    private readonly float[] _distances;
    private readonly short _thinnerInk;

    private Sculptor(IReadOnlyList<Form> forms, IReadOnlyList<Bone> bones, int detail, SolidField? whole = null)
    {
        _field = new SolidField(bones, forms);
        _whole = whole ?? _field;
        var (lowest, highest) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var form in forms)
        {
            if (form.Mode != FormMode.Add)
                continue;
            var (low, high) = Box(form);
            lowest = Vector3.Min(lowest, low);
            highest = Vector3.Max(highest, high);
        }
        var size = highest - lowest;
        if (whole is not null)
            _thinnerInk = ThinnerInk(MathF.Min(size.X, MathF.Min(size.Y, size.Z)));
        _step = MathF.Max(size.X, MathF.Max(size.Y, size.Z)) / detail;
        _origin = lowest - new Vector3(_step * 2);
        (_width, _height, _depth) = ((int)(size.X / _step) + 5, (int)(size.Y / _step) + 5, (int)(size.Z / _step) + 5);
        _distances = new float[_width * _height * _depth];
    }

    public static (MeshVertex[] Vertices, ushort[] Indices) Sculpt(BodyPlan plan)
    {
        var vertices = new List<MeshVertex>();
        var indices = new List<int>();
        var melted = plan.Forms.FindAll(static form => !form.IsPiece);
        var body = new Sculptor(melted, plan.Bones, plan.Detail);
        var shade = (plan.Forms.Max(static form => form.Reach) + body._step * plan.Detail) * 0.12f;
        if (melted.Exists(static form => form.Mode == FormMode.Add))
            body.AddTo(vertices, indices, shade);
        // Pieces get a surface of their own: a claw stays sharp however long the beast's tail is.
        foreach (var form in plan.Forms.Where(static form => form.IsPiece))
        {
            if (Lathe.CanTurn(form))
                body.AddTurned(form, vertices, indices, shade);
            else
                new Sculptor([form], plan.Bones, CellsFor(form, body._step), body._field).AddTo(vertices, indices, shade);
        }
        return vertices.Count <= ushort.MaxValue
            ? ([.. vertices], [.. indices.Select(static index => (ushort)index)])
            : throw new InvalidDataException($"The surface needs {vertices.Count} vertices, 65,535 are possible: lower its detail from {plan.Detail}.");
    }

    private void AddTo(List<MeshVertex> vertices, List<int> indices, float shade)
    {
        Measure();
        var (places, triangles) = SurfaceNets.Build(_distances, _width, _height, _depth);
        foreach (var index in triangles)
            indices.Add(vertices.Count + index);
        vertices.AddRange(Finish(places, shade));
    }

    private void AddTurned(Form form, List<MeshVertex> vertices, List<int> indices, float shade)
    {
        var surface = new Lathe(form, form.IsFacial ? _step / 4 : _step > 0 ? _step : form.Reach / 16);
        foreach (var index in surface.Indices)
            indices.Add(vertices.Count + index);
        var sway = form.Sway > 0 ? (short)(short.MaxValue * MathF.Min(form.Sway, 1)) : ThinnerInk(form.IsFacial ? 0 : form.Thickness * 0.8f);
        foreach (var (place, normal) in surface.Vertices)
        {
            vertices.Add(new MeshVertex
            {
                Position = place,
                Normal = normal,
                Sway = sway,
                Swatch = form.Swatch,
                OtherSwatch = form.Swatch,
                Openness = (byte)(255 * Openness(place, normal, shade)),
                Bone0 = (byte)form.Bone,
                Weight0 = 255,
            });
        }
    }

    // The ink line of a large body would cover a small piece completely. A negative sway makes it thinner.
    private static short ThinnerInk(float thickness) => (short)(short.MaxValue * -Math.Clamp(1 - thickness * 4, 0, 1));

    // Claws and eyes need cells of their own size; large pieces none finer than the body's.
    private static int CellsFor(Form form, float bodyStep)
    {
        var (low, high) = Box(form);
        var size = high - low;
        var longest = MathF.Max(size.X, MathF.Max(size.Y, size.Z));
        var cell = Math.Clamp(form.Thickness / (form.Kind == FormKind.Ring ? 3.5f : 5), bodyStep * 0.45f, bodyStep * 1.3f);
        return (int)Math.Clamp(longest / cell, 7, 32);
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

    private MeshVertex[] Finish(List<Vector3> places, float shade)
    {
        var vertices = new MeshVertex[places.Count];
        Parallel.For(0, places.Count, i =>
        {
            var place = _origin + places[i] * _step;
            Span<short> near = stackalloc short[_field.FormCount];
            near = near[.._field.Near(place, _step * 3, near)];
            // Surface nets round off details that are finer than a cell. Moving the vertex along the normal brings them back.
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
            vertex.Sway = _thinnerInk != 0 ? _thinnerInk : (short)(short.MaxValue * Math.Clamp(_field.Sway(place, near), 0, 1));
            vertex.Openness = (byte)(255 * Openness(place, normal, shade));
        });
        return vertices;
    }

    private Vector3 Normal(Vector3 place, ReadOnlySpan<short> near) => _field.Normal(place, near, _step * 0.4f);

    // Ambient occlusion: a little way out from a fold or an underside, the surface is nearer than it would be in the open.
    private float Openness(Vector3 place, Vector3 normal, float reach)
    {
        Span<short> near = stackalloc short[_whole.FormCount];
        near = near[.._whole.Near(place, reach * 2, near)];
        var shade = 0f;
        for (var i = 1; i <= 3; i++)
        {
            var away = reach * i / 3;
            shade += MathF.Max(0, away - _whole.Distance(place + normal * away, near)) / away / (i + 1);
        }
        return Math.Clamp(1 - shade * 1.1f, 0, 1);
    }

    private static (Vector3 Low, Vector3 High) Box(Form form)
    {
        if (form.Kind != FormKind.Limb || !form.Turn.IsIdentity || form.IsCurved)
            return (form.Middle - new Vector3(form.Reach), form.Middle + new Vector3(form.Reach));
        var (a, b) = (new Vector3(form.RadiusA + form.Roughness), new Vector3(form.RadiusB + form.Roughness));
        var (low, high) = (Vector3.Min(form.A - a, form.B - b), Vector3.Max(form.A + a, form.B + b));
        return (form.Middle + (low - form.Middle) * form.Squash, form.Middle + (high - form.Middle) * form.Squash);
    }
}
