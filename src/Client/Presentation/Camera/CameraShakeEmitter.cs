using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>How something shakes the camera: the smaller values hold at the edge of its reach.</summary>
[Storable]
public sealed class CameraShakeData
{
    /// <summary>Metres.</summary>
    public float CamShakeMagnitudeMax;

    public float CamShakeMagnitudeMin;
    public float CamShakeSpeedMax;
    public float CamShakeSpeedMin;

    /// <summary>Seconds.</summary>
    public float CamShakeTime;

    /// <summary>Metres up to which the shaking has its full strength.</summary>
    public float CamShakeDistanceMin = 2;

    /// <summary>Metres beyond which nothing shakes.</summary>
    public float CamShakeDistanceMax = 10;

    [NotStored] public Vector3 ShakeSourcePosition;
}

/// <summary>Shakes the camera when its effect appears.</summary>
public sealed class CameraShakeEmitter : Behaviour
{
    public CameraShakeData CameraShakeData = new();

    public void Shake() => CameraController.CameraShakeSignal.Invoke(CameraShakeData);

    protected override void OnEnabled()
    {
        CameraShakeData.ShakeSourcePosition = Transform.Position;
        Shake();
    }
}
