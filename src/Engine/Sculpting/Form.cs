using System.Numerics;

namespace Thornmaw.Engine;

internal enum FormKind { Limb, Box, Ring }

internal enum FormMode { Add, Cut, Paint }

/// <summary>One simple solid of a body: what it looks like, where it is and how softly it joins the others.</summary>
internal sealed record Form
{
    public required FormKind Kind { get; init; }
    public FormMode Mode { get; init; }
    public int Bone { get; init; }
    public byte Swatch { get; init; }

    /// <summary>Ends of a limb. Boxes and rings have their centre at <see cref="A"/>.</summary>
    public Vector3 A { get; init; }
    public Vector3 B { get; init; }

    /// <summary>Limb: radius at each end. Box: x is the rounding. Ring: radius and thickness.</summary>
    public float RadiusA { get; init; }
    public float RadiusB { get; init; }

    /// <summary>Half the edges of a box.</summary>
    public Vector3 Half { get; init; }

    /// <summary>Width of the blend with what is already there; 0 makes a piece of its own, with sharp edges.</summary>
    public float Soft { get; init; } = 0.05f;

    public bool IsPiece => Mode == FormMode.Add && Soft == 0;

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
        FormKind.Limb => (B - A).Length() / 2 + MathF.Max(RadiusA, RadiusB),
        FormKind.Box => Half.Length(),
        _ => RadiusA + RadiusB,
    };

    /// <summary>How thick it is where it is thickest, across its thinnest side.</summary>
    public float Thickness => 2 * MathF.Min(Squash.X, MathF.Min(Squash.Y, Squash.Z)) * Kind switch
    {
        FormKind.Limb => MathF.Max(RadiusA, RadiusB),
        FormKind.Box => MathF.Min(Half.X, MathF.Min(Half.Y, Half.Z)),
        _ => RadiusB,
    };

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
            FormKind.Limb => ToLimb(place),
            FormKind.Box => ToBox(place),
            _ => ToRing(place),
        };
        return Roughness == 0 ? distance : distance + Roughness * (Noise.At(point / RoughnessSize) * 2 - 1);
    }

    public Form Mirrored() => this with
    {
        A = A * new Vector3(-1, 1, 1),
        B = B * new Vector3(-1, 1, 1),
        Turn = new Quaternion(Turn.X, -Turn.Y, -Turn.Z, Turn.W),
    };

    public Form TurnedAboutAxis(float angle)
    {
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, angle);
        // The middle goes round; all else is left to the form's own turn.
        var way = Vector3.Transform(Middle, turn) - Middle;
        return this with { A = A + way, B = B + way, Turn = turn * Turn };
    }

    private float ToLimb(Vector3 place)
    {
        var axis = B - A;
        var fromA = place - A;
        var along = Math.Clamp(Vector3.Dot(fromA, axis) / MathF.Max(1e-6f, axis.LengthSquared()), 0, 1);
        return (fromA - axis * along).Length() - (RadiusA + (RadiusB - RadiusA) * along);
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
