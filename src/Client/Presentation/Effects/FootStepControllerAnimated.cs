using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Plays the sounds and effects of footsteps. Called by the clips of walking and running.</summary>
public sealed class FootStepControllerAnimated : Behaviour
{
    public TargetMap? _targetMap;
    public SequenceController? _localSequencer;
    public Sequence? _seqFootstepRight;
    public Sequence? _seqFootstepLeft;

    /// <summary>Either foot, in water.</summary>
    public Sequence? _seqWading;

    public void OnFootStepRight() => Step(_seqFootstepRight);

    public void OnFootStepLeft() => Step(_seqFootstepLeft);

    protected override void OnFirstFrame()
    {
        _targetMap ??= SceneObject.GetComponentInChildren<TargetMap>() ?? SceneObject.GetComponentInParent<TargetMap>();
        _localSequencer ??= SceneObject.GetComponentInChildren<SequenceController>() ?? SceneObject.GetComponentInParent<SequenceController>();
    }

    private void Step(Sequence? step)
    {
        if (_localSequencer != null && _targetMap != null && GetComponent<GraphicsMap>()?.IsShown != false)
            _localSequencer.Play(Wading.IsWet(Transform.Position) ? _seqWading : step, SceneObject, null);
    }
}
