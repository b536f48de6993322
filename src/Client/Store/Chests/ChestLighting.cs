using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Gives the chest camera a light of its own, so that a chest looks the same in the menu and under a match's sun and fog.</summary>
public sealed class ChestLighting : Behaviour, ICameraListener
{
    public Vector3 TowardsSun = new(-0.45f, 0.85f, -0.6f);

    private (Vector3 Sun, bool Fog) _world;

    public void BeforeRendering(Camera camera)
    {
        _world = (Sun.Direction, FogOfWar.Enabled);
        (Sun.Direction, FogOfWar.Enabled) = (Vector3.Normalize(TowardsSun), false);
    }

    public void AfterRendering(Camera camera) => (Sun.Direction, FogOfWar.Enabled) = _world;
}
