using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Plays sequences on a rig.</summary>
public sealed class SequenceController : Behaviour
{
    public CharacterWalkType WalkType = CharacterWalkType.Default;

    /// <summary>Seconds that the rig needs to get up after it was knocked down.</summary>
    public float stunAnimationRecoveryDuration;

    public Animator? _animator { get; private set; }

    public void SetAnimator(Animator? animator) => _animator = animator;

    public void SetAudioRootTransform(Transform root) { }

    /// <param name="self">The rig or entity to which the sequence belongs.</param>
    /// <param name="other">The counterpart: the victim of a blow, or who struck it.</param>
    public void Play(Sequence? sequence, SceneObject self, SceneObject? other)
    {
        foreach (var step in sequence?.SequenceData ?? [])
        {
            if (step.SequenceType == SequenceType.SetTrigger)
                _animator.OrNothing()?.SetTrigger(step.String);
        }
    }
}
