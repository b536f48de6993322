using Thornmaw.Lockstep;

namespace Brakka.Helpers;

/// <summary>Directions and rotations on the ground: rotation 0 faces up the map, positive ones turn left.</summary>
public static class MathHelper
{
    public static FP RotationFromDirection(FPVector2 dir) => FPMath.Atan2(dir.Y, dir.X) - FP.PiOver2;

    public static FPVector2 DirectionFromRotation(FP rot) => new(-FPMath.Sin(rot), FPMath.Cos(rot));
}
