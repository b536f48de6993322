using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The light that marks a place to walk to. Its arrows on the ground reach halfway to the player.</summary>
public sealed class TutorialMoveToLocationObj : Behaviour
{
    public Transform arrowsHolder = null!;
    public SpriteRenderer arrowsSpriteRenderer = null!;

    private Transform? target;

    public void SetTarget(Transform? newTarget) => target = newTarget;

    protected override void OnLateFrame()
    {
        if (!target.IsAlive())
            return;
        var way = target.Position - Transform.Position;
        arrowsHolder.Rotation = Rotations.Euler(0, float.RadiansToDegrees(MathF.Atan2(way.X, way.Z)), 0);
        var length = way.Length() / 2;
        arrowsSpriteRenderer.Size = new Vector2(length, arrowsSpriteRenderer.Size.Y);
        arrowsSpriteRenderer.Transform.LocalPosition = arrowsSpriteRenderer.Transform.LocalPosition with { Z = length / 2 };
    }
}
