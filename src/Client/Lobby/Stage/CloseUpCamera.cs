using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Makes the camera of its object see figures lit from the front, and without the fog of a match that runs beside it.</summary>
public sealed class CloseUpCamera : Behaviour, ICameraListener
{
    private static readonly Vector3 KeyLight = Vector3.Normalize(new(-0.5f, 0.8f, -0.7f));

    private Vector3 _sun;
    private bool _hadFog;

    public void BeforeRendering(Camera camera)
    {
        (_sun, _hadFog) = (Sun.Direction, FogOfWar.Enabled);
        (Sun.Direction, FogOfWar.Enabled) = (KeyLight, false);
    }

    public void AfterRendering(Camera camera) => (Sun.Direction, FogOfWar.Enabled) = (_sun, _hadFog);

    protected override void OnCreated() => GetComponent<Camera>()!.CloseUp = true;
}
