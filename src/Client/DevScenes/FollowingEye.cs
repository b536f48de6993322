using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>A camera that drifts after a hero, from one of three heights.</summary>
internal sealed class FollowingEye : Behaviour
{
    private static readonly Vector3[] Offsets = [new(0, 6.2f, -6.6f), new(0, 12.4f, -10.4f), new(0, 21, -15)];

    private Vector3 _target;
    private Vector3 _offset = Offsets[1];

    public Transform? Hero { get; set; }

    public int Height { get; set; } = 1;

    protected override void OnCreated()
    {
        _offset = Offsets[Height];
        Place(1);
    }

    protected override void OnLateFrame()
    {
        for (var i = 0; i < Offsets.Length; i++)
            if (Devices.KeyDown(Key.Digit1 + i))
                Height = i;
        Place(1 - MathF.Exp(-Clock.FrameTime * 2.5f));
    }

    private void Place(float part)
    {
        // Looks between the hero and the middle of the fight, where most can be seen.
        var wanted = Hero.IsAlive() ? Vector3.Lerp(Hero.Position, new(0, 0, .6f), .6f) : new Vector3(0, 0, .6f);
        _target = Vector3.Lerp(_target, wanted, part);
        _offset = Vector3.Lerp(_offset, Offsets[Height], part);
        var sway = new Vector3(MathF.Sin((float)Clock.Now * .35f), 0, 0) * _offset.Y * .04f;
        Transform.Position = _target + _offset + sway;
        Transform.Rotation = Rotations.Look(_target + new Vector3(0, .6f, 0) - Transform.Position);
    }
}
