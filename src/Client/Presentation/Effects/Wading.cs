using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Lowers a body to the bed of rivers and lakes. In the match all ground is level.</summary>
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

    // None for bodies on the menu's stages, which stand above the arena and have a ground of their own.
    private static GroundMap? BedOf(Vector3 place) => LockstepGame.Running && place.Y < 1 ? Ground.Current?.Map : null;
}
