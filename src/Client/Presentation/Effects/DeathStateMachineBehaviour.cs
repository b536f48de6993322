using System.Runtime.CompilerServices;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Who hears a message, beside the object itself.</summary>
public enum MessageDirection
{
    SendMessage,
    SendMessageUpwards,
    BroadcastMessageDown,
}

/// <summary>Calls a method at a set moment of an animation, such as OnDespawn at the end of a fall.</summary>
public sealed class DeathStateMachineBehaviour : StateBehaviour
{
    /// <summary>The moment, as a part of the state's length.</summary>
    public float eventNormalizedTime;

    public bool repeatOnLoop;

    /// <summary>Also sends the message when the state is left before that moment.</summary>
    public bool ForceCallOnExit;

    public string Function = "";
    public MessageDirection sendMessage = MessageDirection.SendMessageUpwards;

    public override string CalledMethod => Function;

    // All animators share this behaviour. The table drops an animator's entry together with the animator.
    private readonly ConditionalWeakTable<Animator, StrongBox<float>> NormalizedTimePerAnimator = [];

    public override void OnStateEnter(Animator animator, AnimatorStateInfo state) => TimeOf(animator).Value = -1;

    public override void OnStateUpdate(Animator animator, AnimatorStateInfo state)
    {
        var seen = TimeOf(animator);
        var (previous, now) = (seen.Value, state.NormalizedTime);
        if (previous > 1)
        {
            if (!state.Loops)
                return;
            (previous, now) = (Fraction(previous) - 1, Fraction(now));
            if (!repeatOnLoop)
                previous = now;
        }
        // A moment exactly at the previous time was reported in the last update.
        if (previous < eventNormalizedTime && eventNormalizedTime <= now)
            Send(animator, required: false);
        seen.Value = state.NormalizedTime;
    }

    public override void OnStateExit(Animator animator, AnimatorStateInfo state)
    {
        var last = TimeOf(animator).Value;
        NormalizedTimePerAnimator.Remove(animator);
        var isFirstRound = last <= 1;
        var reached = isFirstRound ? last : state.Loops ? Fraction(last) - 1 : 2;
        if (ForceCallOnExit && (isFirstRound || repeatOnLoop) && reached < eventNormalizedTime)
            Send(animator, required: true);
    }

    private static float Fraction(float time) => time - MathF.Floor(time);

    private StrongBox<float> TimeOf(Animator animator)
    {
        if (!NormalizedTimePerAnimator.TryGetValue(animator, out var time))
            NormalizedTimePerAnimator.Add(animator, time = new(-1));
        return time;
    }

    private void Send(Animator animator, bool required)
    {
        var target = animator.SceneObject;
        switch (sendMessage)
        {
            case MessageDirection.SendMessage:
                target.SendMessage(Function, required: required);
                break;
            case MessageDirection.SendMessageUpwards:
                target.SendMessageUpwards(Function, required: required);
                break;
            case MessageDirection.BroadcastMessageDown:
                target.BroadcastMessage(Function, required: required);
                break;
        }
    }
}
