using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>Turns another object with this one, a quarter turn further to the right.</summary>
public sealed class CopyRotation : Behaviour
{
    public Transform? target;

    protected override void OnLateFrame()
    {
        if (target.IsAlive())
            target.Rotation = Rotations.Euler(Transform.Rotation.ToEuler() + new Vector3(0, 90, 0));
    }
}
