namespace Thornmaw.Engine;

/// <summary>A moment of a gamepad's shaking, each strength from 0 to 1: the heavy motor thuds, the light one buzzes.</summary>
public readonly record struct Shake(float Heavy, float Light, float Seconds = 0);
