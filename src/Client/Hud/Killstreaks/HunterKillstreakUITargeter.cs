using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Part of a hunter drone's view: marks the hero that the drone is after.</summary>
public sealed unsafe class HunterKillstreakUITargeter : Behaviour
{
    public EntityPrefabRoot? entityPrefabRoot;
    public TimedGradientUITargeter? TargeterPrefab;

    private TimedGradientUITargeter? targeterInstance;
    private CharacterViewVisionHandler? targetVisionHandler;

    protected override void OnEnabled()
    {
        entityPrefabRoot = entityPrefabRoot.OrNothing() ?? GetComponent<EntityPrefabRoot>();
        if (entityPrefabRoot == null)
        {
            Enabled = false;
            return;
        }
        this.Listen<EventKillstreakSpawnedEvent>(Called);
        this.Listen<EventKillstreakDestroyedEvent>(Ended);
        this.Listen<EventOnAbilityHit>(Hit);
    }

    protected override void OnDisabled()
    {
        TakeBack();
    }

    protected override void OnFrame()
    {
        if (!targeterInstance.IsAlive() || LockstepGame.Frame is not { } frame)
            return;
        var killstreak = frame.GetKillstreak(entityPrefabRoot!.EntityRef);
        if (killstreak == null)
            return;
        if (targetVisionHandler.IsAlive())
            targeterInstance.SceneObject.SetActive(targetVisionHandler.GetIsShowing && killstreak->killstreakState.active);
        if (targeterInstance.SceneObject.ActiveSelf)
            targeterInstance.ApplyColor((killstreak->killstreakBehaviour.tickDuration - killstreak->killstreakState.tickTimer).AsFloat);
    }

    private void Called(EventKillstreakSpawnedEvent called)
    {
        if (!IsOwn(called.killstreak) || LockstepGame.Frame is not { } frame || TargeterPrefab == null)
            return;
        var killstreak = frame.GetKillstreak(called.killstreak);
        if (killstreak == null)
            return;
        if (!killstreak->killstreakState.target.TryGetPrefabInstance(out var target))
        {
            Log.Error("The view of the hunter's target was not found, so it gets no marker.", this);
            return;
        }
        TakeBack();
        targetVisionHandler = target.GetComponent<CharacterViewVisionHandler>();
        targeterInstance = PoolController.SpawnInstance(TargeterPrefab, target.Transform.Parent);
        targeterInstance.RunTimer = false;
        targeterInstance.targetTransform = target.Transform;
        targeterInstance.GradientLifetime = killstreak->killstreakBehaviour.tickDuration.AsFloat;
        PoolController.Activate(targeterInstance);
    }

    private void Hit(EventOnAbilityHit hit)
    {
        var ability = LockstepGame.Frame is { } frame ? frame.GetAbility(hit.Ability) : null;
        if (ability != null && ability->Sender == entityPrefabRoot!.EntityRef)
            TakeBack();
    }

    private void Ended(EventKillstreakDestroyedEvent ended)
    {
        if (IsOwn(ended.killstreak))
            TakeBack();
    }

    private bool IsOwn(EntityRef killstreak) => killstreak == entityPrefabRoot!.EntityRef;

    private void TakeBack()
    {
        PoolController.Deactivate(targeterInstance);
        targeterInstance = null;
    }
}
