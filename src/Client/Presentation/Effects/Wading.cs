using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lets a body stand on the bed of rivers and lakes. In the match all ground is level.</summary>
public sealed class Wading : Behaviour
{
    /// <summary>Metres from the top of the bank to the water.</summary>
    private const float Bank = 0.4f;

    /// <summary>Whether somebody who stands there has wet feet.</summary>
    public static bool IsWet(Vector3 place) => BedOf(place) is { } map && map.DistanceTo(GroundKind.Water, new(place.X, place.Z)) < -Bank;

    protected override void OnLateFrame()
    {
        var place = Transform.Position;
        var depth = BedOf(place)?.HeightAt(new(place.X, place.Z)) ?? 0;
        if (depth != Transform.LocalPosition.Y)
            Transform.LocalPosition = new(0, depth, 0);
    }

    // The stages of the menu have a ground of their own, and stand above it.
    private static GroundMap? BedOf(Vector3 place) => LockstepGame.Running && place.Y < 1 ? Ground.Current?.Map : null;
}
