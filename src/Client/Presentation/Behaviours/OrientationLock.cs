using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Keeps its object turned the same way in the world, whatever its parent does.</summary>
public sealed class OrientationLock : Behaviour
{
    /// <summary>Degrees.</summary>
    public Vector3 orientation;

    protected override void OnLateFrame() => Transform.Angles = orientation;
}
