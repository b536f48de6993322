using System.Numerics;

namespace Thornmaw.Client;

/// <summary>An upright rectangle on the ground.</summary>
internal static class GroundArea
{
    public static bool Holds(Vector2 lowest, Vector2 highest, Vector3 place) =>
        place.X > lowest.X && place.X < highest.X && place.Z > lowest.Y && place.Z < highest.Y;
}
