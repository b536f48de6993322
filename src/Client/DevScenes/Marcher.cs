using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Runs in small circles and strikes the air, to load the machine while frame times are measured.</summary>
internal sealed class Marcher : Behaviour
{
    private static readonly int Attack = Animator.Hash("Attack");

    private Animator _animator = null!;
    private Vector3 _home;
    private float _time;

    protected override void OnCreated()
    {
        _animator = GetComponent<Animator>()!;
        _animator.SetFloat("MoveSpeed", 1);
        _home = Transform.Position;
        _time = _home.X + _home.Z;
        new FogRevealer(6, 1, 0, SceneObject).Register();
    }

    protected override void OnFrame()
    {
        var before = MathF.Floor(_time);
        _time += Clock.FrameTime;
        var (x, z) = MathF.SinCos(_time * 2);
        Transform.Position = _home + new Vector3(x, 0, z) * 1.2f;
        Transform.Rotation = Rotations.Look(new(z, 0, -x));
        if (MathF.Floor(_time) > before)
            _animator.SetTrigger(Attack);
    }
}
