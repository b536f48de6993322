using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>The parts that an animator moves: the bones of a body, or the objects below it.</summary>
internal abstract class Rig
{
    /// <summary>The bones of the body on an object or below it; without a body, the objects that the clips name.</summary>
    public static Rig Of(SceneObject owner, AnimatorController controller) =>
        owner.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true)?.Skeleton is { } skeleton
            ? new BodyRig(skeleton)
            : new ObjectRig(owner.Transform, controller.Clips.Values.SelectMany(static clip => clip.Tracks).Select(static track => track.Part));

    public abstract int Count { get; }

    public abstract int PartOf(string name);

    public abstract int ParentOf(int part);

    public abstract void Apply(Pose pose);
}

/// <summary>Poses a skinned body. Feet and hands with a target position reach it by bending the two bones above them.</summary>
internal sealed class BodyRig(Skeleton skeleton) : Rig
{
    private readonly Body _body = skeleton.Body;

    // Clips are written for a body whose hips are 1 high.
    private readonly float _unit = MathF.Max(skeleton.Body.Bones[0].Position.Y, 0.2f);

    public float HipHeight => _unit;

    public override int Count => _body.Bones.Count;

    public override int PartOf(string name) => _body.BoneIndex(name);

    public override int ParentOf(int part) => _body.Bones[part].Parent;

    public override void Apply(Pose pose)
    {
        pose.Turns.CopyTo(skeleton.Turns, 0);
        pose.Sizes.CopyTo(skeleton.Sizes, 0);
        for (var i = 0; i < pose.Count; i++)
            skeleton.Moves[i] = pose.Moves[i] * _unit;
        skeleton.Solve();
        // A long step needs low hips, or the foot would hang in the air.
        var drop = 0f;
        for (var i = 0; i < pose.Count; i++)
            if (pose.Places[i] is { W: > 0.5f, Y: < 0.01f })
                drop = MathF.Max(drop, Missing(i, pose.Places[i]));
        if (drop > 0)
        {
            skeleton.Moves[0].Y -= drop;
            skeleton.Solve();
        }
        var reached = false;
        for (var i = 0; i < pose.Count; i++)
            if (pose.Places[i].W > 0.01f)
                reached |= Reach(i, pose.Places[i]);
        if (reached)
            skeleton.Solve();
    }

    private float Missing(int end, Vector4 place)
    {
        var bones = _body.Bones;
        var middle = bones[end].Parent;
        if (middle < 0 || bones[middle].Parent < 0)
            return 0;
        var upper = bones[middle].Parent;
        var length = Vector3.Distance(bones[upper].Position, bones[middle].Position) + Vector3.Distance(bones[middle].Position, bones[end].Position) - 0.01f;
        var way = skeleton.PlaceOf(upper) - bones[end].Position - new Vector3(place.X, place.Y, place.Z) * _unit;
        return MathF.Min(way.Y - MathF.Sqrt(MathF.Max(length * length - way.X * way.X - way.Z * way.Z, 0)), _unit * 0.4f);
    }

    private bool Reach(int end, Vector4 place)
    {
        var bones = _body.Bones;
        var middle = bones[end].Parent;
        var upper = middle >= 0 ? bones[middle].Parent : -1;
        if (upper < 0 || bones[upper].Parent < 0)
            return false;
        var target = bones[end].Position + new Vector3(place.X, place.Y, place.Z) * _unit;
        var (restUpper, restLower) = (bones[middle].Position - bones[upper].Position, bones[end].Position - bones[middle].Position);
        var start = skeleton.PlaceOf(upper);
        var above = skeleton.RotationOf(bones[upper].Parent);
        var bend = Bend(restUpper, restLower);
        var joint = Joint(start, target, restUpper.Length(), restLower.Length(), Vector3.Transform(bend, above));

        var side = Vector3.Cross(bend, restUpper + restLower);
        var newSide = Vector3.Cross(joint - start, target - joint);
        if (newSide.LengthSquared() < 1e-8f)
            return false;
        if (Vector3.Dot(newSide, Vector3.Transform(side, above)) < 0)
            newSide = -newSide;
        var upperTurn = Turn(restUpper, side, joint - start, newSide);
        var lowerTurn = Turn(restLower, side, target - joint, newSide);

        skeleton.Turns[upper] = Quaternion.Lerp(skeleton.Turns[upper], Quaternion.Conjugate(above) * upperTurn, place.W);
        skeleton.Turns[middle] = Quaternion.Lerp(skeleton.Turns[middle], Quaternion.Conjugate(upperTurn) * lowerTurn, place.W);
        // The sole stays level, however the leg bends.
        skeleton.Turns[end] = Quaternion.Lerp(skeleton.Turns[end], Quaternion.Conjugate(lowerTurn) * skeleton.Turns[end], place.W);
        return true;
    }

    // The direction in which a knee or elbow bends: as in the rest pose, or forwards where the limb is straight.
    private static Vector3 Bend(Vector3 upper, Vector3 lower)
    {
        var line = Vector3.Normalize(upper + lower);
        var outwards = upper - line * Vector3.Dot(upper, line);
        return outwards.Length() > 0.01f ? Vector3.Normalize(outwards) : Vector3.Normalize(Vector3.UnitZ - line * line.Z);
    }

    private static Vector3 Joint(Vector3 start, Vector3 target, float upper, float lower, Vector3 bend)
    {
        var way = target - start;
        var distance = Math.Clamp(way.Length(), MathF.Abs(upper - lower) + 0.01f, upper + lower - 0.002f);
        way = Vector3.Normalize(way);
        var along = (upper * upper - lower * lower + distance * distance) / (2 * distance);
        var aside = MathF.Sqrt(MathF.Max(upper * upper - along * along, 0));
        var outwards = bend - way * Vector3.Dot(bend, way);
        return start + way * along + (outwards.LengthSquared() > 1e-8f ? Vector3.Normalize(outwards) : Vector3.Zero) * aside;
    }

    private static Quaternion Turn(Vector3 fromWay, Vector3 fromSide, Vector3 toWay, Vector3 toSide) =>
        Quaternion.Normalize(Rotations.Look(toWay, toSide) * Quaternion.Conjugate(Rotations.Look(fromWay, fromSide)));
}

/// <summary>Moves the objects below an animator, relative to where they are when the rig is made.</summary>
internal sealed class ObjectRig : Rig
{
    private readonly Part[] _parts;

    public ObjectRig(Transform root, IEnumerable<string> names) => _parts = [.. names.Distinct()
        .Select(name => (name, Transform: name == "self" ? root : Find(root, name)))
        .Where(static found => found.Transform is not null)
        .Select(static found => new Part(found.name, found.Transform!))];

    public override int Count => _parts.Length;

    public override int PartOf(string name) => Array.FindIndex(_parts, part => part.Name == name);

    public override int ParentOf(int part) => -1;

    public override void Apply(Pose pose)
    {
        for (var i = 0; i < _parts.Length; i++)
            _parts[i].Apply(pose, i);
    }

    private static Transform? Find(Transform root, string name)
    {
        foreach (var child in root.Children)
            if (child.Name == name || Find(child, name) is not null)
                return child.Name == name ? child : Find(child, name);
        return null;
    }

    private sealed class Part(string name, Transform transform)
    {
        private readonly Vector3 _place = transform.LocalPosition;
        private readonly Vector2 _anchored = (transform as RectTransform)?.AnchoredPosition ?? default;
        private readonly Quaternion _rotation = transform.LocalRotation;
        private readonly Vector3 _scale = transform.LocalScale;
        private readonly CanvasGroup? _group = transform.GetComponent<CanvasGroup>();
        private readonly float _opacity = transform.GetComponent<CanvasGroup>()?.Alpha ?? 1;

        public string Name => name;

        public void Apply(Pose pose, int index)
        {
            if (!transform.IsAlive())
                return;
            if (transform is RectTransform rect)
                rect.AnchoredPosition = _anchored + new Vector2(pose.Moves[index].X, pose.Moves[index].Y);
            else
                transform.LocalPosition = _place + pose.Moves[index];
            transform.LocalRotation = _rotation * pose.Turns[index];
            transform.LocalScale = _scale * pose.Sizes[index];
            if (_group.IsAlive())
                _group.Alpha = _opacity * pose.Opacities[index];
        }
    }
}
