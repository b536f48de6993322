using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>Runs to the nearest enemy, strikes, gets hurt, falls and gets up again. No chance is involved.</summary>
internal sealed class Fighter : Behaviour
{
    private const int Health = 6;
    private const float Speed = 3.6f;

    private static readonly List<Fighter> Fighters = [];
    private static readonly int MoveSpeed = Animator.Hash("MoveSpeed");

    private Animator _animator = null!;
    private FogRevealer _sight = null!;
    private Fighter? _enemy;
    private Vector3 _home;
    private Vector3 _way;
    private float _pause;
    private float _down;
    private int _hurt;
    private int _blows;

    public int Team { get; set; }

    /// <summary>Metres from which the fighter strikes.</summary>
    public float Reach { get; set; } = 2.4f;

    /// <summary>The player steers the fighter.</summary>
    public bool IsSteered { get; set; }

    private bool IsDown => _down > 0;

    /// <summary>Called before a new fight, because the fighters of a scene that was dropped are still listed.</summary>
    public static void ForgetAll() => Fighters.Clear();

    public void Go(Vector3 way) => _way = IsDown ? Vector3.Zero : way;

    public void Attack()
    {
        if (IsDown || _pause > 0)
            return;
        _pause = 1.15f;
        _animator.SetInt("RandomInt", _blows++ * 37 % 100);
        _animator.SetTrigger("Attack");
    }

    protected override void OnCreated()
    {
        _animator = GetComponent<Animator>()!;
        _home = Transform.Position;
        _sight = new FogRevealer(9, Team, 0, SceneObject);
        _pause = (Transform.Position.X * 7 % 10 + 10) % 10 / 10;
    }

    protected override void OnEnabled()
    {
        Fighters.Add(this);
        _sight.Register();
    }

    protected override void OnDisabled()
    {
        Fighters.Remove(this);
        _sight.Unregister();
    }

    protected override void OnFrame()
    {
        var seconds = Clock.FrameTime;
        _pause -= seconds;
        if (IsDown)
        {
            _down -= seconds;
            if (!IsDown)
                GetUp();
            return;
        }
        if (_enemy is null || _enemy.IsDown || !_enemy.IsAlive())
            _enemy = Nearest();
        if (!IsSteered)
            Decide();
        Move(seconds);
    }

    private void Decide()
    {
        if (_enemy is null)
        {
            var home = _home - Transform.Position;
            _way = home.Length() > .4f ? Vector3.Normalize(home) * .5f : Vector3.Zero;
            return;
        }
        var way = _enemy.Transform.Position - Transform.Position;
        var distance = way.Length();
        _way = distance > Reach && _pause < .5f ? Vector3.Normalize(way) * MathF.Min(1, (distance - Reach) * 1.5f + .25f) : Vector3.Zero;
        if (distance <= Reach + .3f)
            Attack();
    }

    private void Move(float seconds)
    {
        var push = Vector3.Zero;
        foreach (var other in Fighters)
        {
            var apart = Transform.Position - other.Transform.Position;
            if (other != this && !other.IsDown && apart.Length() is > .01f and < 2.1f and var distance)
                push += apart / distance * (2.1f - distance);
        }
        var speed = MathF.Min(_way.Length(), 1);
        _animator.SetFloat(MoveSpeed, float.Lerp(_animator.GetFloat(MoveSpeed), speed, MathF.Min(1, seconds * 8)));
        Transform.Position += (_way * Speed * _animator.GetFloat(MoveSpeed) + push * 1.5f) * seconds;
        var look = IsSteered || _enemy is null ? _way : _enemy.Transform.Position - Transform.Position;
        if (look.LengthSquared() > .01f)
            Transform.Rotation = Rotations.RotateTowards(Transform.Rotation, Rotations.Look(look), seconds * 420);
    }

    // The clips call this at the moment of the hit.
    private void OnStrike()
    {
        if (_enemy is null || Vector3.Distance(_enemy.Transform.Position, Transform.Position) > Reach + 1.5f)
            return;
        if (Reach > 3)
            Effects.Shoot(this, _enemy.Transform, () => _enemy?.TakeHit(Transform.Position));
        else
            _enemy.TakeHit(Transform.Position);
    }

    private void TakeHit(Vector3 from)
    {
        if (IsDown)
            return;
        Effects.Hit(Transform.Position + Vector3.Normalize(from - Transform.Position + new Vector3(0, 0, -1)) * .9f + new Vector3(0, 1.4f, 0));
        if (++_hurt < Health)
        {
            _animator.SetTrigger("OnHit");
            return;
        }
        _down = 4.5f;
        _animator.SetBool("IsDead", true);
        Effects.Sound("die", Transform.Position);
    }

    private void SpawnDeathDustFX() => Effects.Dust(Transform.Position, 14);

    private void OnFootStepRight() => Step();

    private void OnFootStepLeft() => Step();

    private void Step()
    {
        if (_animator.GetFloat(MoveSpeed) > .6f)
            Effects.Dust(Transform.Position, 1);
    }

    private void GetUp()
    {
        _hurt = 0;
        Transform.Position = _home;
        _animator.SetBool("IsDead", false);
        Effects.Dust(_home, 10);
    }

    private Fighter? Nearest()
    {
        Fighter? nearest = null;
        foreach (var other in Fighters)
            if (other.Team != Team && !other.IsDown
                && (nearest is null || Distance(other) < Distance(nearest)))
                nearest = other;
        return nearest;

        float Distance(Fighter other) => Vector3.DistanceSquared(other.Transform.Position, Transform.Position);
    }
}
