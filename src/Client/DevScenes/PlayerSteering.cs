using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Hands a fighter to the player as soon as somebody touches the controls.</summary>
internal sealed class PlayerSteering : Behaviour
{
    private Fighter _fighter = null!;

    protected override void OnCreated() => _fighter = GetComponent<Fighter>()!;

    protected override void OnFrame()
    {
        var way = new Vector3(Devices.Axis("Horizontal"), 0, Devices.Axis("Vertical"));
        if (way.LengthSquared() > .01f || Devices.ButtonDown("Submit"))
            _fighter.IsSteered = true;
        if (!_fighter.IsSteered)
            return;
        _fighter.Go(way);
        if (Devices.ButtonHeld("Submit") || Devices.KeyHeld(Key.Space))
            _fighter.Attack();
    }
}
