using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>An eye on the right side of a head, and the pieces that it is made of: lash line, white, iris, pupil, glint and lid.</summary>
/// <param name="Facing">The direction in which it looks out of the head.</param>
/// <param name="HalfSize">Half its width and height.</param>
internal sealed record Eye(Vector3 Centre, Vector3 Facing, Vector2 HalfSize)
{
    /// <summary>Degrees by which the outer corner is raised.</summary>
    public float Slant { get; init; }

    /// <summary>The pupil is an upright slit.</summary>
    public bool IsSlit { get; init; }

    /// <summary>The part of the eye that the iris fills.</summary>
    public float Iris { get; init; } = 0.7f;

    /// <summary>Where the lid hangs. It rests hidden in the eye, and shuts it when its bone grows to twice its size.</summary>
    public Vector3 LidHinge => Centre + Vector3.Transform(new Vector3(0, 0.9f, 0) * Radii, Turn);

    private Vector3 Radii => new(HalfSize, MathF.Min(HalfSize.X, HalfSize.Y) * 0.42f);

    private Quaternion Turn => Rotations.Look(Facing) * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, Slant * MathF.PI / 180);

    public IEnumerable<Form> Ball(byte white, byte iris, byte pupil)
    {
        // Eyes on the sides of a head still look ahead.
        var gaze = new Vector2(-0.3f * Facing.X, -0.04f);
        var round = new Vector2(MathF.Min(HalfSize.X, HalfSize.Y)) / HalfSize * new Vector2(1, 1.1f) * Iris;
        yield return Piece(new(0.02f, 0.08f, 0.05f), new(1.12f, 1.12f, 0.45f), pupil);
        yield return Piece(default, Vector3.One, white);
        yield return OnBall(gaze, round, 0.62f, 0.46f, iris);
        yield return OnBall(gaze, round * (IsSlit ? new Vector2(0.3f, 0.8f) : new Vector2(0.56f)), 0.9f, 0.26f, pupil);
        yield return OnBall(gaze + round * new Vector2(0.34f, 0.4f), round * 0.24f, 1.04f, 0.14f, white);
    }

    public IEnumerable<Form> Lid(byte skin, byte lashes) =>
        [Piece(new(0, 0.4f, 0), new(0.6f, 0.56f, 0.72f), skin), Piece(new(0, 0.27f, 0.42f), new(0.54f, 0.045f, 0.34f), lashes)];

    // A lens that lies on the eyeball, tilted as the ball is there.
    private Form OnBall(Vector2 spot, Vector2 size, float height, float depth, byte swatch)
    {
        var onBall = new Vector3(spot, MathF.Sqrt(MathF.Max(1 - spot.LengthSquared(), 0.1f)));
        var lens = Piece(onBall with { Z = onBall.Z - 1 + height }, new(size, depth), swatch);
        return lens with { Turn = Turn * Rotations.Look(Vector3.Normalize(onBall / Radii)) };
    }

    // Offset and size are given in radii of the eyeball.
    private Form Piece(Vector3 offset, Vector3 size, byte swatch)
    {
        var (centre, radii) = (Centre + Vector3.Transform(offset * Radii, Turn), size * Radii);
        return new()
        {
            Kind = FormKind.Limb,
            A = centre,
            B = centre,
            RadiusA = radii.X,
            RadiusB = radii.X,
            Squash = radii / radii.X,
            Turn = Turn,
            Swatch = swatch,
            Soft = 0,
            IsFacial = true,
        };
    }
}
