using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>What clips do to each part of a rig, relative to its rest pose.</summary>
internal sealed class Pose(int count)
{
    public readonly Quaternion[] Turns = new Quaternion[count];
    public readonly Vector3[] Moves = new Vector3[count];
    public readonly float[] Sizes = new float[count];
    public readonly float[] Opacities = new float[count];

    /// <summary>Target positions for feet and hands, relative to where they rest; W is the weight.</summary>
    public readonly Vector4[] Places = new Vector4[count];

    public int Count => Turns.Length;

    public void Rest()
    {
        Array.Fill(Turns, Quaternion.Identity);
        Array.Clear(Moves);
        Array.Fill(Sizes, 1);
        Array.Fill(Opacities, 1);
        Array.Clear(Places);
    }

    public void Copy(Pose other)
    {
        other.Turns.CopyTo(Turns, 0);
        other.Moves.CopyTo(Moves, 0);
        other.Sizes.CopyTo(Sizes, 0);
        other.Opacities.CopyTo(Opacities, 0);
        other.Places.CopyTo(Places, 0);
    }

    /// <summary>Goes part of the way to another pose; with a mask, only where it is set.</summary>
    public void Mix(Pose other, float part, bool[]? mask = null)
    {
        if (part <= 0)
            return;
        for (var i = 0; i < Count; i++)
        {
            if (mask is not null && !mask[i])
                continue;
            Turns[i] = Quaternion.Lerp(Turns[i], other.Turns[i], part);
            Moves[i] = Vector3.Lerp(Moves[i], other.Moves[i], part);
            Sizes[i] += (other.Sizes[i] - Sizes[i]) * part;
            Opacities[i] += (other.Opacities[i] - Opacities[i]) * part;
            Places[i] = Mix(Places[i], other.Places[i], part);
        }
    }

    // Weighted, so that a target which only one of the poses has isn't pulled towards zero by the other.
    private static Vector4 Mix(Vector4 from, Vector4 to, float part)
    {
        var weight = from.W + (to.W - from.W) * part;
        if (weight <= 0)
            return Vector4.Zero;
        var place = (from * (from.W * (1 - part)) + to * (to.W * part)) / weight;
        return place with { W = weight };
    }
}
