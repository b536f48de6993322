using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// A body's bones in one pose. In the rest pose no bone is turned, so the same turns fit every body whose bones have
/// the same names.
/// </summary>
public sealed class Skeleton
{
    private readonly Vector3[] _places;
    private readonly Quaternion[] _rotations;
    private readonly float[] _scales;

    public Skeleton(Body body)
    {
        Body = body;
        var count = body.Bones.Count;
        (Turns, Moves, Sizes) = (new Quaternion[count], new Vector3[count], new float[count]);
        (_places, _rotations, _scales) = (new Vector3[count], new Quaternion[count], new float[count]);
        SkinRows = new Vector4[count * 3];
        Rest();
        Solve();
    }

    public Body Body { get; }

    /// <summary>How each bone is turned against its parent.</summary>
    public Quaternion[] Turns { get; }

    /// <summary>How far each bone is moved from its place, along its parent's axes.</summary>
    public Vector3[] Moves { get; }

    public float[] Sizes { get; }

    /// <summary>Three matrix rows for each bone, which move a vertex from the rest pose into this one.</summary>
    public Vector4[] SkinRows { get; }

    public void Rest()
    {
        Array.Fill(Turns, Quaternion.Identity);
        Array.Clear(Moves);
        Array.Fill(Sizes, 1);
    }

    /// <summary>Computes each bone's transform from its local pose and its parent's.</summary>
    public void Solve()
    {
        var bones = Body.Bones;
        for (var i = 0; i < Turns.Length; i++)
        {
            var bone = bones[i];
            var parent = bone.Parent;
            if (parent < 0)
                (_places[i], _rotations[i], _scales[i]) = (bone.Position + Moves[i], Turns[i], Sizes[i]);
            else
            {
                _places[i] = _places[parent] + _scales[parent] * Vector3.Transform(bone.Position - bones[parent].Position + Moves[i], _rotations[parent]);
                _rotations[i] = _rotations[parent] * Turns[i];
                _scales[i] = _scales[parent] * Sizes[i];
            }
            Write(i, bone.Position);
        }
    }

    /// <summary>Position of a bone in the space of the body's object.</summary>
    public Vector3 PlaceOf(int bone) => _places[bone];

    public Quaternion RotationOf(int bone) => _rotations[bone];

    /// <summary>Transforms a point of the rest pose by a bone.</summary>
    public Vector3 Carry(Vector3 place, int bone) =>
        _places[bone] + _scales[bone] * Vector3.Transform(place - Body.Bones[bone].Position, _rotations[bone]);

    private void Write(int bone, Vector3 rest)
    {
        var turn = Matrix4x4.CreateFromQuaternion(_rotations[bone]) * _scales[bone];
        var moved = _places[bone] - Vector3.TransformNormal(rest, turn);
        SkinRows[bone * 3] = new(turn.M11, turn.M21, turn.M31, moved.X);
        SkinRows[bone * 3 + 1] = new(turn.M12, turn.M22, turn.M32, moved.Y);
        SkinRows[bone * 3 + 2] = new(turn.M13, turn.M23, turn.M33, moved.Z);
    }
}
