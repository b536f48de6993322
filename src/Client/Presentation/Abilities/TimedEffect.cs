using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>
/// A stream of particles that its user aims for a while, such as flames. It ends early when the user turns away or when it
/// strikes somebody, around whom its particles then settle.
/// </summary>
public sealed unsafe class TimedEffect : Behaviour
{
    /// <summary>A turn by more degrees than this ends the effect.</summary>
    private const float LargestTurn = 15;

    private const float SettleRadius = 0.75f;

    /// <summary>Seconds for which the effect follows its user.</summary>
    public float _timeToShow = 0.3f;

    /// <summary>Seconds in which the last particles may fade; at 0 the effect vanishes at once.</summary>
    public float _particleSystemPostCooldown = 0.5f;

    /// <summary>The same when the user has turned away; at 0 the value above counts there too.</summary>
    public float _particleSystemExitEarlyCooldown;

    public bool _detachAfterSpawn;
    public bool _destroyOnHide;

    private readonly List<ParticleSystem> _systems = [];
    private EntityRef _ability;
    private Transform? _sender;
    private Quaternion _startRotation;
    private Team _myTeam;
    private double _end;
    private bool _isSettling;

    /// <param name="sender">Who aims the effect.</param>
    public void Follow(EntityRef ability, Transform sender, Team team) =>
        (_ability, _sender, _startRotation, _myTeam) = (ability, sender, sender.Rotation, team);

    protected override void OnCreated()
    {
        SceneObject.GetComponentsInChildren(_systems, includeInactive: true);
        // Added once for all uses of the pooled effect, because changing the list of listeners allocates memory.
        this.Listen<EventOnAbilityDestroyed>(OnAbilityDestroyed, Until.Destroyed);
        this.Listen<EventOnAbilityHit>(OnAbilityHit, Until.Destroyed);
    }

    protected override void OnEnabled()
    {
        (_isSettling, _end) = (false, Clock.Now + _timeToShow);
        foreach (var system in _systems)
            system.Play(withChildren: false);
    }

    protected override void OnFirstFrame()
    {
        if (_detachAfterSpawn)
            Transform.SetParent(null);
    }

    protected override void OnFrame()
    {
        if (_isSettling)
        {
            Settle();
            return;
        }
        if (_sender.IsAlive())
            Transform.Rotation = _sender.Rotation;
        var isLost = _sender.IsAlive() && MathF.Abs(MathF.IEEERemainder(_sender.Angles.Y - _startRotation.ToEuler().Y, 360)) > LargestTurn;
        if (!isLost && Clock.Now < _end)
            return;
        _sender = null;
        Stop(isLost && _particleSystemExitEarlyCooldown != 0 ? _particleSystemExitEarlyCooldown : _particleSystemPostCooldown);
    }

    protected override void OnDisabled()
    {
        (_sender, _ability) = (null, EntityRef.None);
        if (SceneObject.ActiveSelf)
            SceneObject.SetActive(false);
        if (_destroyOnHide)
            SceneObject.Destroy();
    }

    private void OnAbilityDestroyed(EventOnAbilityDestroyed destroyed)
    {
        if (IsOwn(destroyed.Ability) && !_isSettling)
            Stop(_particleSystemPostCooldown);
    }

    private void OnAbilityHit(EventOnAbilityHit hit)
    {
        if (!IsOwn(hit.Ability))
            return;
        var victim = LockstepGame.Frame!.GetCharacter(hit.entityHit);
        if (victim != null && victim->CharacterStatus.Team != _myTeam && hit.entityHit.TryGetPrefabInstance(out var view))
            _sender = view.Transform;
        // A tick's newest events come first, so the ability's end may have been reported already.
        if (!_isSettling)
            Stop(_particleSystemPostCooldown);
    }

    private bool IsOwn(EntityRef ability) => IsActiveAndEnabled && ability == _ability;

    private void Stop(float cooldown)
    {
        if (cooldown <= 0)
        {
            SceneObject.SetActive(false);
            return;
        }
        (_isSettling, _end) = (true, Clock.Now + cooldown);
        foreach (var system in _systems)
            system.Stop(withChildren: false);
    }

    private void Settle()
    {
        if (Clock.Now >= _end)
        {
            SceneObject.SetActive(false);
            return;
        }
        if (!_sender.IsAlive())
            return;
        var around = Flat(_sender.Position);
        foreach (var system in _systems)
        {
            foreach (ref var particle in system.Live)
            {
                if (Vector2.DistanceSquared(Flat(particle.Position), around) < SettleRadius * SettleRadius)
                    particle.Velocity *= Dice.Range(0.125f, 0.5f);
            }
        }
    }

    private static Vector2 Flat(Vector3 place) => new(place.X, place.Z);
}
