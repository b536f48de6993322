using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shakes a camera of a cutscene. All cameras with this component shake at once.</summary>
public sealed class CameraShake : Behaviour
{
    /// <summary>This object when not set.</summary>
    public Transform? camTransform;

    public float decreaseFactor = 1;

    private Vector3 originalPos;

    /// <summary>Seconds left.</summary>
    public static float shakeDuration { get; set; }

    /// <summary>Metres; fades by itself.</summary>
    public static float shakeAmount { get; set; } = 0.7f;

    protected override void OnCreated() => camTransform ??= Transform;

    protected override void OnEnabled() => originalPos = camTransform!.LocalPosition;

    protected override void OnFrame()
    {
        var step = Clock.FrameTime * decreaseFactor;
        if (shakeDuration > 0)
        {
            camTransform!.LocalPosition = originalPos + Dice.InUnitSphere() * shakeAmount;
            shakeDuration -= step;
        }
        if (shakeAmount > 0)
        {
            shakeAmount -= step;
            return;
        }
        (shakeAmount, shakeDuration) = (0, 0);
        camTransform!.LocalPosition = originalPos;
    }
}
