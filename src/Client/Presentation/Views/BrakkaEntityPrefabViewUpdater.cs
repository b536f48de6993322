using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Creates, moves and removes the views of the match's visible entities.</summary>
public sealed unsafe class BrakkaEntityPrefabViewUpdater : LockstepCallbacks
{
    private static readonly Dictionary<EntityRef, EntityPrefabRoot> _activePrefabs = new(256);

    /// <summary>The parent of all views.</summary>
    public Transform? poolContainer;

    /// <summary>A view jumps to its entity, instead of sliding there, from at least this many metres away.</summary>
    public float teleportThreshold = 20;

    private readonly HashSet<EntityRef> _activeEntities = [];
    private readonly List<EntityRef> _removeEntities = [];

    /// <summary>The view may have been destroyed since.</summary>
    public static bool TryGetEntityPrefab(EntityRef entity, out EntityPrefabRoot? root) => _activePrefabs.TryGetValue(entity, out root);

    public override void OnUpdateView()
    {
        if (LockstepGame.Frame is not { } frame)
            return;
        _activeEntities.Clear();
        var entities = frame.GetAllEntities();
        while (entities.Next())
        {
            if (ViewOf(entities.Current) is { } root && root.IsAlive())
                Place(root, entities.Current);
        }
        foreach (var entity in _activePrefabs.Keys)
        {
            if (!_activeEntities.Contains(entity))
                _removeEntities.Add(entity);
        }
        foreach (var entity in _removeEntities)
            DespawnPrefab(entity);
        _removeEntities.Clear();
    }

    /// <summary>Shows an entity at once where it is now, however near its view was.</summary>
    public static void Put(EntityPrefabRoot root)
    {
        if (EntityPose.TryRead(LockstepGame.Frame!.GetEntity(root.EntityRef), out var pose))
            Put(root, pose);
    }

    protected override void OnDestroyed()
    {
        foreach (var root in _activePrefabs.Values.ToArray())
        {
            if (root.IsAlive())
                root.SceneObject.Destroy();
        }
        _activePrefabs.Clear();
    }

    private EntityPrefabRoot? ViewOf(Entity* entity)
    {
        if (Entity.GetPrefab(entity).Asset is not { } prefab)
            return null;
        var reference = entity->EntityRef;
        _activeEntities.Add(reference);
        if (_activePrefabs.TryGetValue(reference, out var root))
        {
            if (root.AssetGuid == prefab.Guid)
                return root;
            DespawnPrefab(reference);
        }
        return SpawnPrefab(entity, prefab);
    }

    private EntityPrefabRoot? SpawnPrefab(Entity* entity, EntityPrefab prefab)
    {
        if (Looks.ViewOf(prefab) is not { } template)
            return null;
        var root = PoolController.SpawnInstance(template, poolContainer);
        (root.AssetGuid, root.EntityRef) = (prefab.Guid, entity->EntityRef);
        if (EntityPose.TryRead(entity, out var pose))
            Put(root, pose);
        _activePrefabs[entity->EntityRef] = root;
        PoolController.SetInstanceActive(root.SceneObject, true);
        return root;
    }

    private static void DespawnPrefab(EntityRef entity)
    {
        // A view that was released earlier may show another entity by now.
        if (_activePrefabs.Remove(entity, out var root) && root.IsAlive() && root.DespawnAutomaically && root.EntityRef == entity)
            PoolController.DespawnInstance(root.SceneObject);
    }

    private void Place(EntityPrefabRoot root, Entity* entity)
    {
        if (root.EntityRef != entity->EntityRef || !EntityPose.TryRead(entity, out var now))
            return;
        var target = now.Position;
        var previous = LockstepGame.FramePredictedPrevious;
        if (root.SlidesBetweenTicks && previous != null && EntityPose.TryRead(previous.GetEntity(entity->EntityRef), out var before)
            && !IsJump(before.Position, now.Position) && !IsDead(previous.GetCharacter(entity->EntityRef)))
            target = Vector3.Lerp(before.Position, now.Position, LockstepGame.FrameInterpolationFactor);
        var moved = root.transformTarget.OrNothing() ?? root.Transform;
        // The jump may lie more than one tick back, because several ticks can run between two pictures.
        if (IsJump(moved.Position, target))
        {
            Put(root, now);
            return;
        }
        moved.Position = Vector3.Lerp(moved.Position, target, Part(root.InterpolatePositionSpeed));
        moved.Rotation = Quaternion.Lerp(moved.Rotation, now.Rotation, Part(root.InterpolateRotationSpeed));
    }

    private bool IsJump(Vector3 from, Vector3 to) => Vector3.DistanceSquared(from, to) >= teleportThreshold * teleportThreshold;

    /// <summary>Whoever comes back to life does so elsewhere, and isn't drawn on the way.</summary>
    private static bool IsDead(Character* character) => character != null && character->CharacterStatus.IsDead;

    private static void Put(EntityPrefabRoot root, in EntityPose pose)
    {
        var moved = root.transformTarget.OrNothing() ?? root.Transform;
        (moved.Position, moved.Rotation) = (pose.Position, pose.Rotation);
    }

    private static float Part(float seconds) => seconds > 0 ? Math.Clamp(Clock.FrameTime / seconds, 0, 1) : 1;
}
