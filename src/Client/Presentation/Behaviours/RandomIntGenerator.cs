using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Gives an animator a number from 0 to 99 whenever it enters the state, to choose among variants by.</summary>
public sealed class RandomIntGenerator : StateBehaviour
{
    private static readonly int RandomInt = Animator.Hash("RandomInt");

    public override void OnStateEnter(Animator animator, AnimatorStateInfo state) => animator.SetInt(RandomInt, Dice.Range(0, 100));
}
