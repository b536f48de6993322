using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Vision;

/// <summary>Lifts the fog around its object for the team that the object belongs to.</summary>
public class FogOfWarRevealer : Behaviour
{
    /// <summary>Metres that the object sees beyond its range, as from a hill.</summary>
    public float UpVision;

    private FogRevealer? _Revealer;

    public virtual void Setup(Team team, float visionRange)
    {
        _Revealer ??= new(visionRange, (int)team, UpVision, SceneObject);
        (_Revealer.VisionRange, _Revealer.Faction, _Revealer.UpVision) = (visionRange, (int)team, UpVision);
        _Revealer.Register();
    }

    public virtual void ChangeFaction(Team team)
    {
        if (_Revealer == null)
            return;
        _Revealer.Unregister();
        _Revealer.Faction = (int)team;
        _Revealer.Register();
    }

    public void TurnOn() => _Revealer?.Register();

    public void TurnOff() => _Revealer?.Unregister();

    protected override void OnDisabled() => TurnOff();
}
