namespace Thornmaw.Lockstep;

/// <summary>Where a thing stands on the ground plane and which way it faces, in radians from "up", counter-clockwise.</summary>
public struct Transform2D(FPVector2 position, FP rotation)
{
    public FPVector2 Position = position;
    public FP Rotation = rotation;
}
