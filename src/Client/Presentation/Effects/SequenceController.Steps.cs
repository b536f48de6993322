using System.Numerics;
using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

// What the steps of sequences do.
public sealed partial class SequenceController
{
    /// <summary>Effects that were placed at a point of the rig, and are detached from it at the end of the frame.</summary>
    private readonly List<SceneObject> _detached = [];

    private SceneObject? clone;

    /// <summary>Carries out one step now.</summary>
    public void SendMessageToSequenceController(SequenceData step, SceneObject self, SceneObject? other)
    {
        var volume = step.Float > 0 ? step.Float : 1;
        switch (step.SequenceType)
        {
            case SequenceType.SetTrigger:
                SeqSetTrigger(step.String);
                break;
            case SequenceType.SetBool:
                SeqSetBool(step.String, step.Bool);
                break;
            case SequenceType.SetActive:
                SeqSetActive(step.Target, step.Bool, MapOf(self));
                break;
            case SequenceType.PlaySound when step.Object is AudioClip clip:
                SeqPlaySound(clip, volume);
                break;
            case SequenceType.PlaySound:
                Log.Information("AudioClip is null.");
                break;
            case SequenceType.PlayRandomSound when step.Objects.Length > 0:
                SeqPlaySound(step.Objects[Dice.Range(0, step.Objects.Length)] as AudioClip, volume);
                break;
            case SequenceType.PlayLocalSound:
                SeqPlayLocalSound(step.String, volume);
                break;
            case SequenceType.AttachPrefab when HasTemplate(step, self):
                SeqAttachPrefab((SceneObject)step.Object!, step.Target, MapOf(self));
                break;
            case SequenceType.SpawnPrefabAtTarget when HasTemplate(step, self):
                if (step.Bool)
                    SeqSpawnPrefabAtTargetPointToOther((SceneObject)step.Object!, step.Target, MapOf(self), other);
                else
                    SeqSpawnPrefabAtTarget((SceneObject)step.Object!, step.Target, MapOf(self));
                break;
            case SequenceType.AttachToTarget:
                SeqAttachToTarget(step.Target, other);
                break;
            case SequenceType.SetTriggerBasedOnOtherCharacterType:
                SeqSetTriggerFor(step.String, other);
                break;
            case SequenceType.HapticResponse when ViewHelper.IsLocalPlayer(self.GetComponentInParent<HeroView>()?.entityPrefabRoot):
            case SequenceType.GlobalHapticResponse:
                SeqHandleHaptic((HapticType)step.Int);
                break;
        }
    }

    public void SeqSetTrigger(string name)
    {
        if (name == "" || !_animator.IsAlive())
            return;
        var trigger = Animator.Hash(name);
        _animator.ResetTrigger(trigger);
        _animator.SetTrigger(trigger);
    }

    public void SeqSetBool(string name, bool value)
    {
        if (name != "")
            _animator.OrNothing()?.SetBool(name, value);
    }

    public void SeqSetActive(EffectTarget target, bool active, TargetMap? map) =>
        GetTransformFromEffectTarget(target, map)?.SceneObject.SetActive(active);

    /// <summary>Adds a copy to the rig and never removes it, because such effects end by themselves.</summary>
    public void SeqAttachPrefab(SceneObject template, EffectTarget target, TargetMap? map)
    {
        if (map == null)
            return;
        if (GetTransformFromEffectTarget(target, map) is { } point)
            Settle(template.Instantiate(point), point);
        else
            Log.Information($"could not get transform {target}");
    }

    public void SeqSpawnPrefabAtTarget(SceneObject template, EffectTarget target, TargetMap? map)
    {
        if (map == null || GetTransformFromEffectTarget(target, map) is not { SceneObject.ActiveInHierarchy: true } point)
            return;
        var effect = Spawn(template, map.GetPoolTransform());
        (effect.Transform.Position, effect.Transform.Rotation, effect.Transform.LocalScale) = (point.Position, point.Rotation, Vector3.One);
    }

    public void SeqSpawnPrefabAtTargetPointToOther(SceneObject template, EffectTarget target, TargetMap? map, SceneObject? other)
    {
        if (map == null)
            return;
        if (GetTransformFromEffectTarget(target, map) is not { } point)
        {
            Log.Information("trans == null");
            return;
        }
        if (!point.SceneObject.ActiveInHierarchy)
            return;
        var effect = Spawn(template, point);
        Settle(effect, point);
        if (!other.IsAlive())
        {
            Log.Information("Other is null");
            return;
        }
        effect.Transform.Rotation = Rotations.Look(other.Transform.Position - map.Transform.Position);
        _detached.Add(effect);
    }

    /// <summary>Shows on the other character that it is held by these jaws.</summary>
    public void SeqAttachToTarget(EffectTarget target, SceneObject? other)
    {
        if (!other.IsAlive())
        {
            Log.Information("otherSceneObject == null (return)");
            return;
        }
        if (other.GetComponentInChildren<TargetMap>(includeInactive: true) is not { } map)
        {
            Log.Information("otherTargetMap == null (return)");
            return;
        }
        if (WalkTypeOf(other) is not { } type || type == CharacterWalkType.Carno || ChompPrefab == null)
            return;
        PoolController.DespawnInstance(clone);
        clone = null;
        if (target == EffectTarget.None || GetTransformFromEffectTarget(target, map) is not { } point)
            return;
        clone = PoolController.SpawnInstance(ChompPrefab, point, activate: true);
        Settle(clone, point);
    }

    public static Transform? GetTransformFromEffectTarget(EffectTarget target, TargetMap? map) =>
        map?.Targets.GetValueOrDefault(target).OrNothing();

    public static void SeqHandleHaptic(HapticType kind) => Haptics.Play(kind);

    private void SeqSetTriggerFor(string name, SceneObject? other)
    {
        if (name == "")
        {
            Log.Information("triggerName == null or empty");
            return;
        }
        switch (WalkTypeOf(other))
        {
            case CharacterWalkType.Rifle or CharacterWalkType.Pistol or CharacterWalkType.None:
                SeqSetTrigger(name + "_Human");
                break;
            case CharacterWalkType.Dilo or CharacterWalkType.Dusk:
                SeqSetTrigger(name + "_Raptor");
                break;
            case CharacterWalkType.Default or CharacterWalkType.TRex or CharacterWalkType.Protector:
                SeqSetTrigger(name);
                break;
        }
    }

    private void SeqPlayLocalSound(string name, float volume)
    {
        if (name == "")
            Log.Information("Audio Clip String Name is empty.");
        foreach (var clip in LocalAudioClip)
        {
            if (clip.Name != name)
                continue;
            SeqPlaySound(clip, volume);
            return;
        }
    }

    private static CharacterWalkType? WalkTypeOf(SceneObject? other)
    {
        var view = other.OrNothing()?.GetComponentInChildren<CharacterView>(includeInactive: true) ?? other.OrNothing()?.GetComponentInParent<CharacterView>();
        if (view == null)
            Log.Information("targetCharacterView STILL == null");
        return view?.WalkType;
    }

    private static bool HasTemplate(SequenceData step, SceneObject self)
    {
        if (step.Object is not Engine.SceneObject)
            Log.Information("Prefab is null.");
        else if (self.IsAlive())
            return true;
        else
            Log.Information("self target was null");
        return false;
    }

    private static TargetMap? MapOf(SceneObject? self) =>
        self.OrNothing()?.GetComponentInChildren<TargetMap>(includeInactive: true) ?? self.OrNothing()?.GetComponentInParent<TargetMap>();

    private static SceneObject Spawn(SceneObject template, Transform parent)
    {
        if (template.GetComponent<TimedPrefabEffect>() is { UseObjectPool: true })
            return PoolController.SpawnInstance(template, parent, activate: true);
        var copy = template.Instantiate(parent);
        copy.SetActive(true);
        return copy;
    }

    private static void Settle(SceneObject effect, Transform point)
    {
        if (effect.Transform.Parent != point)
            effect.Transform.SetParent(point);
        (effect.Transform.LocalPosition, effect.Transform.LocalRotation, effect.Transform.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        effect.SetActive(true);
    }

    private void LetGo()
    {
        foreach (var effect in _detached)
        {
            if (effect.IsAlive())
                effect.Transform.SetParent(null);
        }
        _detached.Clear();
    }
}
