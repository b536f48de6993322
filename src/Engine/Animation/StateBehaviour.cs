namespace Thornmaw.Engine;

/// <summary>
/// A state as its behaviours see it. The time counts in lengths: 2.5 is the middle of the third round. A loop falls back by whole
/// rounds now and then, but never into its first.
/// </summary>
public readonly record struct AnimatorStateInfo(int NameHash, float NormalizedTime, float Length, bool Loops)
{
    public bool IsName(string name) => NameHash == Animator.Hash(name);
}

/// <summary>
/// Code that runs while an animator is in a state. Animator files name its class. All animators share one instance, so data about
/// one of them must be kept per animator.
/// </summary>
public abstract class StateBehaviour : DataAsset
{
    /// <summary>The method that this behaviour calls by name, if any, so that a check of the files can test it.</summary>
    public virtual string? CalledMethod => null;

    public virtual void OnStateEnter(Animator animator, AnimatorStateInfo state) { }
    public virtual void OnStateUpdate(Animator animator, AnimatorStateInfo state) { }
    public virtual void OnStateExit(Animator animator, AnimatorStateInfo state) { }
}
