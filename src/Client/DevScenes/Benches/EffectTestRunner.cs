using System.Collections;
using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>The effect bench: a button plays an animation with an effect at the character's mouth.</summary>
public sealed class EffectTestRunner : Behaviour
{
    public SceneObject? Prefab;
    public Animator? SenderAnimator;
    public string TriggerName = "";
    public TargetMap? TargetMap;
    public Button? TestButton;

    /// <summary>Seconds for which the effect stays.</summary>
    public float DestroyAfter = 3;

    private SceneObject? _clone;
    private Routine? _animation;

    protected override void OnCreated() => Listen(TestButton!.OnClick, Restart, Until.Destroyed);

    private void Restart()
    {
        _clone.OrNothing()?.Destroy();
        StopRoutine(_animation);
        _animation = StartRoutine(Run());
    }

    private IEnumerator Run()
    {
        if (SenderAnimator is null || TriggerName == "")
            yield break;
        _clone = Prefab!.Instantiate(TargetMap!.Targets[EffectTarget.Mouth]);
        (_clone.Transform.LocalPosition, _clone.Transform.LocalRotation, _clone.Transform.LocalScale) = (default, Quaternion.Identity, Vector3.One);
        // Templates of pooled effects are inactive, and so are their copies.
        _clone.SetActive(true);
        SenderAnimator.SetTrigger(TriggerName);
        yield return Wait.Seconds(DestroyAfter);
        _clone.OrNothing()?.Destroy();
        _clone = null;
    }
}
