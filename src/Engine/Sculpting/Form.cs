using System.Numerics;

namespace Thornmaw.Engine;

internal enum FormKind { Limb, Box, Ring }

internal enum FormMode { Add, Cut, Paint }

/// <summary>One simple solid of a body: what it looks like, where it is and how softly it joins the others.</summary>
internal sealed record Form
{
    private const int CurveSegments = 8;

    public required FormKind Kind { get; init; }
    public FormMode Mode { get; init; }
    public int Bone { get; init; }
    public byte Swatch { get; init; }

    /// <summary>The name by which a body that uses this one can leave it out; empty for none.</summary>
    public string Part { get; init; } = "";

    /// <summary>Ends of a limb. Boxes and rings have their centre at <see cref="A"/>.</summary>
    public Vector3 A { get; init; }
    public Vector3 B { get; init; }

    /// <summary>Limb: radius at each end. Box: x is the rounding. Ring: radius and thickness.</summary>
    public float RadiusA { get; init; }
    public float RadiusB { get; init; }

    /// <summary>How far the middle of a limb lies from the straight line between its ends.</summary>
    public Vector3 Bend { get; init; }

    /// <summary>How much thicker the middle of a limb is than a straight taper would make it.</summary>
    public float Swell { get; init; }

    public bool IsCurved => Bend != Vector3.Zero || Swell != 0;

    /// <summary>Half the edges of a box.</summary>
    public Vector3 Half { get; init; }

    /// <summary>Width of the blend with what is already there; 0 makes a piece of its own, with sharp edges.</summary>
    public float Soft { get; init; } = 0.05f;

    public bool IsPiece => Mode == FormMode.Add && Soft == 0;

    /// <summary>A piece of an eye: made finer than the rest, and without an ink line.</summary>
    public bool IsFacial { get; init; }

    public float Roughness { get; init; }
    public float RoughnessSize { get; init; } = 0.3f;

    /// <summary>How far the wind moves it, in metres.</summary>
    public float Sway { get; init; }

    /// <summary>Rotation and stretching about the middle.</summary>
    public Quaternion Turn { get; init; } = Quaternion.Identity;
    public Vector3 Squash { get; init; } = Vector3.One;

    public Vector3 Middle => (A + B) / 2;

    /// <summary>Radius of a ball about the middle that holds all of it.</summary>
    public float Reach => Roughness + MathF.Max(Squash.X, MathF.Max(Squash.Y, Squash.Z)) * Kind switch
    {
        FormKind.Limb => (B - A).Length() / 2 + Bend.Length() + WidestRadius,
        FormKind.Box => Half.Length(),
        _ => RadiusA + RadiusB,
    };

    /// <summary>How thick it is where it is thickest, across its thinnest side.</summary>
    public float Thickness => 2 * MathF.Min(Squash.X, MathF.Min(Squash.Y, Squash.Z)) * Kind switch
    {
        FormKind.Limb => WidestRadius,
        FormKind.Box => MathF.Min(Half.X, MathF.Min(Half.Y, Half.Z)),
        _ => RadiusB,
    };

    public float WidestRadius => MathF.Max(MathF.Max(RadiusA, RadiusB), RadiusAt(0.5f));

    /// <summary>A point on the axis of a limb, from 0 at one end to 1 at the other.</summary>
    public Vector3 AxisAt(float along) => Vector3.Lerp(A, B, along) + Bend * (4 * along * (1 - along));

    public float RadiusAt(float along) => float.Lerp(RadiusA, RadiusB, along) + Swell * (4 * along * (1 - along));

    /// <summary>Distance to the surface; negative inside.</summary>
    public float Distance(Vector3 point)
    {
        var shrink = 1f;
        var place = point;
        if (!Turn.IsIdentity || Squash != Vector3.One)
        {
            var middle = Middle;
            place = middle + Vector3.Transform(point - middle, Quaternion.Conjugate(Turn)) / Squash;
            shrink = MathF.Min(Squash.X, MathF.Min(Squash.Y, Squash.Z));
        }
        var distance = shrink * Kind switch
        {
            FormKind.Limb => IsCurved ? ToCurve(place) : ToRod(place, A, B, RadiusA, RadiusB),
            FormKind.Box => ToBox(place),
            _ => ToRing(place),
        };
        return Roughness == 0 ? distance : distance + Roughness * (Noise.At(point / RoughnessSize) * 2 - 1);
    }

    public Form Mirrored() => this with
    {
        A = A * new Vector3(-1, 1, 1),
        B = B * new Vector3(-1, 1, 1),
        Bend = Bend * new Vector3(-1, 1, 1),
        Turn = new Quaternion(Turn.X, -Turn.Y, -Turn.Z, Turn.W),
    };

    public Form TurnedAboutAxis(float angle)
    {
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, angle);
        // Both ends only move along with the middle; the form's own rotation turns them around it.
        var way = Vector3.Transform(Middle, turn) - Middle;
        return this with { A = A + way, B = B + way, Turn = turn * Turn };
    }

    private float ToCurve(Vector3 place)
    {
        var distance = float.MaxValue;
        for (var i = 0f; i < CurveSegments; i++)
        {
            var (from, to) = (i / CurveSegments, (i + 1) / CurveSegments);
            distance = MathF.Min(distance, ToRod(place, AxisAt(from), AxisAt(to), RadiusAt(from), RadiusAt(to)));
        }
        return distance;
    }

    private static float ToRod(Vector3 place, Vector3 from, Vector3 to, float firstRadius, float lastRadius)
    {
        var axis = to - from;
        var offset = place - from;
        var along = Math.Clamp(Vector3.Dot(offset, axis) / MathF.Max(1e-6f, axis.LengthSquared()), 0, 1);
        return (offset - axis * along).Length() - float.Lerp(firstRadius, lastRadius, along);
    }

    private float ToBox(Vector3 place)
    {
        var outside = Vector3.Abs(place - A) - Half + new Vector3(RadiusA);
        return Vector3.Max(outside, Vector3.Zero).Length()
            + MathF.Min(MathF.Max(outside.X, MathF.Max(outside.Y, outside.Z)), 0) - RadiusA;
    }

    private float ToRing(Vector3 place)
    {
        var from = place - A;
        var around = MathF.Sqrt(from.X * from.X + from.Z * from.Z) - RadiusA;
        return MathF.Sqrt(around * around + from.Y * from.Y) - RadiusB;
    }
}
