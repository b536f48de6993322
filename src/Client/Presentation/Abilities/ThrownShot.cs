using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Flies in an arc from the thrower to an area, and lands when it strikes. The match knows only the area.</summary>
public sealed unsafe class ThrownShot : Behaviour
{
    private const float HandHeight = 1.6f;

    /// <summary>Metres above the straight line.</summary>
    public float Height = 2.6f;

    /// <summary>Degrees that it turns on its way.</summary>
    public Vector3 Tumble = new(400, 0, 90);

    private Vector3 _from;
    private Vector3 _to;
    private double _start;
    private float _duration = 1;

    protected override void OnEnabled()
    {
        var root = SceneObject.GetComponentInParent<EntityPrefabRoot>();
        var ability = LockstepGame.Frame is { } frame && root.IsAlive() ? frame.GetAbility(root.EntityRef) : null;
        if (ability == null)
            return;
        _to = ability->Transform2D.Position.ToWorld();
        _from = (ability->Sender.TryGetPrefabInstance(out var sender) ? sender.Transform.Position : _to) + Vector3.UnitY * HandHeight;
        _start = Clock.Now - ability->AbilityResources.Timer.AsFloat;
        _duration = MathF.Max(ability->AbilityData.AttackSequenceData.RampUpDuration.AsFloat, 0.01f);
        // The parent is scaled to the size of the area, and the thrown thing must not be.
        Transform.LocalScale = Vector3.One / Transform.Parent!.WorldScale;
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        var part = Math.Clamp((float)(Clock.Now - _start) / _duration, 0, 1);
        Transform.Position = Vector3.Lerp(_from, _to, part) + Vector3.UnitY * (4 * Height * part * (1 - part));
        Transform.Rotation = Rotations.Euler(Tumble.X * part, Tumble.Y * part, Tumble.Z * part);
    }
}
