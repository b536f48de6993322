using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>The distance to the surface of all forms together, and the colours, wind and bones of places on it.</summary>
internal sealed class SolidField(IReadOnlyList<Bone> bones, IEnumerable<Form> forms)
{
    private readonly Form[] _forms = [.. forms];

    /// <summary>Lists the forms that can matter within a ball; returns their number.</summary>
    public int Near(Vector3 centre, float radius, Span<short> near)
    {
        var count = 0;
        for (var i = 0; i < _forms.Length; i++)
        {
            var form = _forms[i];
            if ((centre - form.Middle).Length() - form.Reach < radius + form.Soft)
                near[count++] = (short)i;
        }
        return count;
    }

    public int FormCount => _forms.Length;

    public float Distance(Vector3 place, ReadOnlySpan<short> near)
    {
        var distance = 1e3f;
        foreach (var index in near)
        {
            var form = _forms[index];
            if (form.Mode == FormMode.Paint)
                continue;
            var own = form.Distance(place);
            if (form.Mode == FormMode.Add)
                distance = Join(distance, own, form.Soft);
            else
                distance = -Join(-distance, own, form.Soft);
        }
        return distance;
    }

    /// <summary>The point of the surface that lies nearest to a place, and the normal there.</summary>
    public (Vector3 Place, Vector3 Normal) Project(Vector3 place)
    {
        var all = Enumerable.Range(0, _forms.Length).Select(static index => (short)index).ToArray();
        var normal = Vector3.UnitY;
        for (var pass = 0; pass < 16; pass++)
        {
            normal = Normal(place, all, 0.005f);
            place -= normal * Distance(place, all);
        }
        return (place, normal);
    }

    /// <param name="reach">How far apart the distances are sampled.</param>
    public Vector3 Normal(Vector3 place, ReadOnlySpan<short> near, float reach)
    {
        var slope = Vector3.Zero;
        foreach (var way in (ReadOnlySpan<Vector3>)[new(1, -1, -1), new(-1, -1, 1), new(-1, 1, -1), Vector3.One])
            slope += way * Distance(place + way * reach, near);
        return slope.LengthSquared() > 1e-12f ? Vector3.Normalize(slope) : Vector3.UnitY;
    }

    /// <summary>The two strongest colours at a place on the surface; paint covers what lies below it.</summary>
    public (byte First, byte Second, byte Mix) Colours(Vector3 place, ReadOnlySpan<short> near, float edge)
    {
        Span<float> weights = stackalloc float[BodyReader.MostSwatches];
        weights.Clear();
        var nearest = float.MaxValue;
        foreach (var index in near)
            if (_forms[index].Mode != FormMode.Paint)
                nearest = MathF.Min(nearest, MathF.Abs(_forms[index].Distance(place)));
        foreach (var index in near)
        {
            var form = _forms[index];
            var own = form.Distance(place);
            if (form.Mode == FormMode.Paint)
            {
                var cover = Math.Clamp(0.5f - own / MathF.Max(form.Soft, edge), 0, 1);
                foreach (ref var weight in weights)
                    weight *= 1 - cover;
                weights[form.Swatch] += cover;
            }
            else
                weights[form.Swatch] = MathF.Max(weights[form.Swatch], MathF.Exp((nearest - MathF.Abs(own)) / edge));
        }
        var (first, second) = (0, 0);
        for (var i = 1; i < weights.Length; i++)
            if (weights[i] > weights[first])
                first = i;
        for (var i = 0; i < weights.Length; i++)
            if (i != first && (second == first || weights[i] > weights[second]))
                second = i;
        return ((byte)first, (byte)second, (byte)(255 * weights[second] / MathF.Max(weights[first] + weights[second], 1e-9f)));
    }

    /// <summary>How far the wind moves a place: as far as the nearest form, with soft transitions.</summary>
    public float Sway(Vector3 place, ReadOnlySpan<short> near)
    {
        var (sum, weights) = (0f, 0f);
        foreach (var index in near)
        {
            var form = _forms[index];
            if (form.Mode != FormMode.Add)
                continue;
            var weight = MathF.Exp(-8 * MathF.Max(form.Distance(place), 0));
            (sum, weights) = (sum + form.Sway * weight, weights + weight);
        }
        return weights > 0 ? sum / weights : 0;
    }

    /// <summary>Weights a vertex by its distance to each bone's forms. Only neighbouring bones share a vertex.</summary>
    public void Weigh(Vector3 place, ReadOnlySpan<short> near, ref MeshVertex vertex)
    {
        Span<float> distances = stackalloc float[BodyReader.MostBones];
        distances.Fill(float.MaxValue);
        var main = -1;
        foreach (var index in near)
        {
            var form = _forms[index];
            if (form.Mode != FormMode.Add)
                continue;
            ref var distance = ref distances[form.Bone];
            distance = MathF.Min(distance, form.Distance(place));
            if (main < 0 || distance < distances[main])
                main = form.Bone;
        }
        if (main < 0)
            main = 0;
        Span<(int Bone, float Weight)> shares = [(main, 1), (0, 0), (0, 0), (0, 0)];
        for (var i = 0; i < bones.Count; i++)
        {
            if (i == main || (bones[i].Parent != main && bones[main].Parent != i) || distances[i] == float.MaxValue)
                continue;
            var weight = MathF.Exp((distances[main] - distances[i]) * 24);
            var slot = 3;
            if (weight <= shares[slot].Weight)
                continue;
            for (; slot > 1 && weight > shares[slot - 1].Weight; slot--)
                shares[slot] = shares[slot - 1];
            shares[slot] = (i, weight);
        }
        Store(shares, ref vertex);
    }

    private static void Store(ReadOnlySpan<(int Bone, float Weight)> shares, ref MeshVertex vertex)
    {
        var sum = shares[0].Weight + shares[1].Weight + shares[2].Weight + shares[3].Weight;
        (vertex.Bone1, vertex.Weight1) = ((byte)shares[1].Bone, (byte)(255 * shares[1].Weight / sum));
        (vertex.Bone2, vertex.Weight2) = ((byte)shares[2].Bone, (byte)(255 * shares[2].Weight / sum));
        (vertex.Bone3, vertex.Weight3) = ((byte)shares[3].Bone, (byte)(255 * shares[3].Weight / sum));
        (vertex.Bone0, vertex.Weight0) = ((byte)shares[0].Bone, (byte)(255 - vertex.Weight1 - vertex.Weight2 - vertex.Weight3));
    }

    private static float Join(float a, float b, float soft)
    {
        var overlap = soft - MathF.Abs(a - b);
        return overlap <= 0 ? MathF.Min(a, b) : MathF.Min(a, b) - overlap * overlap / soft / 4;
    }
}
