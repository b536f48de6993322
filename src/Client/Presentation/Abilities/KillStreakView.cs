using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;
using Thornmaw.Vision;

namespace Thornmaw.Client;

/// <summary>The vehicle or gun of a killstreak. It exists all match long, and is visible while the killstreak runs.</summary>
public sealed unsafe class KillStreakView : Behaviour
{
    private static readonly int LifeState = Animator.Hash("LifeState");

    /// <summary>The visible body.</summary>
    public SceneObject? mesh;

    /// <summary>When there is one, it plays the end and calls <see cref="Despawn"/>.</summary>
    public Animator? m_animator;

    private EntityPrefabRoot entityPrefabRoot = null!;
    private FogOfWarRevealer? vision;
    private bool _isCalled;
    private bool _isEnding;

    /// <summary>Ends the view of a killstreak whose time is over.</summary>
    public void Expire() => End(1);

    /// <summary>Ends the view of a killstreak that was shot down.</summary>
    public void ShootDown()
    {
        var killstreak = LockstepGame.Frame is { } frame ? frame.GetKillstreak(entityPrefabRoot.EntityRef) : null;
        if (killstreak != null && Looks.Of<KillstreakDataAsset>(killstreak->killstreakBehaviour)?.explodePrefab is { } template)
        {
            var place = entityPrefabRoot.transformTarget.OrNothing() ?? Transform;
            var explosion = PoolController.SpawnInstance(template);
            (explosion.Transform.Position, explosion.Transform.Rotation) = (place.Position, place.Rotation);
            PoolController.SetInstanceActive(explosion, true);
        }
        End(2);
    }

    public void Despawn()
    {
        vision?.TurnOff();
        mesh?.SetActive(false);
        GetComponent<AudioSource>()?.Stop();
    }

    protected override void OnCreated()
    {
        entityPrefabRoot = GetComponent<EntityPrefabRoot>()!;
        vision = GetComponent<FogOfWarRevealer>();
        Despawn();
    }

    protected override void OnEnabled() => this.Listen<EventKillstreakDestroyedEvent>(DespawnKillstreak);

    /// <summary>Follows the state, not events: late joiners have missed them, and a predicted call may be taken back.</summary>
    protected override void OnFrame()
    {
        var frame = LockstepGame.Frame;
        var killstreak = frame == null ? null : frame.GetKillstreak(entityPrefabRoot.EntityRef);
        var isCalled = killstreak != null && killstreak->killstreakState.active;
        if (isCalled == _isCalled)
            return;
        _isCalled = isCalled;
        if (isCalled)
            Appear(killstreak, frame!.GetCharacter(killstreak->owner));
        else if (!_isEnding)
            Despawn();
    }

    private void Appear(Killstreak* killstreak, Character* owner)
    {
        _isEnding = false;
        Transform.Position = killstreak->Transform3D.Position.ToWorld();
        if (owner != null && killstreak->killstreakBehaviour.sightRange > 0)
        {
            vision?.Setup(owner->CharacterStatus.Team, killstreak->killstreakBehaviour.sightRange.AsFloat);
            vision?.TurnOn();
        }
        m_animator?.SetInt(LifeState, 0);
        if (mesh != null && owner != null)
            SidePaint.Apply(mesh, SidePaint.OfBuildings(owner->CharacterStatus.Team));
        mesh?.SetActive(true);
        GetComponent<AudioSource>()?.Play();
    }

    private void DespawnKillstreak(EventKillstreakDestroyedEvent destroyed)
    {
        if (entityPrefabRoot.EntityRef != (EntityRef)destroyed.killstreak)
            return;
        if (destroyed.destroyData.hasExpired)
            Expire();
        else
            ShootDown();
    }

    private void End(int lifeState)
    {
        _isEnding = true;
        if (m_animator.IsAlive())
            m_animator.SetInt(LifeState, lifeState);
        else
            Despawn();
    }
}
