using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Turns the hero on the stage when the player drags across it or pushes the right stick.</summary>
public sealed class DinoSpinner : Behaviour
{
    private const float PixelsPerDegree = -6;
    private const float StickDegreesPerSecond = -300;

    public Transform DinoObj = null!;

    private float initialRot;
    private bool dragging;
    private float startX;
    private float startRot;

    /// <summary>Turns the hero back to its rest yaw.</summary>
    public static BrakkaAction ResetRotation { get; } = new();

    /// <summary>Makes the present yaw the rest yaw.</summary>
    public static BrakkaAction SetRotation { get; } = new();

    /// <summary>Degrees about the vertical axis.</summary>
    public float Yaw
    {
        get => float.RadiansToDegrees(MathF.Atan2(DinoObj.Forward.X, DinoObj.Forward.Z));
        private set => DinoObj.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(value - Yaw)) * DinoObj.Rotation;
    }

    protected override void OnEnabled()
    {
        initialRot = Yaw;
        Listen(ResetRotation, () => Yaw = initialRot);
        Listen(SetRotation, () => initialRot = Yaw);
    }

    protected override void OnFrame()
    {
        // Mouse and stick belong to the popup that lies over the stage.
        if (EventSystem.IsModal)
        {
            dragging = false;
            return;
        }

        var x = Devices.MousePosition.X;

        // Dragging begins only with a press beside all controls, which has just cleared the selection.
        if (Devices.MouseDown(0))
            (dragging, startX, startRot) = (EventSystem.Current is { SelectedObject: null }, x, Yaw);
        if (dragging)
            Yaw = startRot + (x - startX) / PixelsPerDegree;
        if (Devices.Axis("AbilityHorizontal") is var push and not 0)
            Yaw += push * StickDegreesPerSecond * Clock.UnscaledFrameTime;
        if (Devices.MouseUp(0))
            dragging = false;
    }
}
