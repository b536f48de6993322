using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Plays sequences on a rig, on three parallel channels. Priorities decide whether a new sequence may interrupt what its
/// channel plays.
/// </summary>
public sealed partial class SequenceController : Behaviour
{
    public CharacterWalkType WalkType = CharacterWalkType.Default;

    /// <summary>What the jaws of others leave on a victim.</summary>
    public SceneObject? ChompPrefab;

    /// <summary>The rig's own sounds, which sequences shared by many rigs call by name.</summary>
    public List<AudioClip> LocalAudioClip = [];

    [Stored] private float _minAudioDistance = 10;
    [Stored] private float _maxAudioDistance = 25;

    /// <summary>Seconds that the rig needs to get up after it was knocked down.</summary>
    public float stunAnimationRecoveryDuration;

    private readonly List<SequenceState>[] _sequenceState = [[], [], []];

    public AudioGroup? SFXAudioMixerGroup { get; set; }

    public Animator? _animator { get; private set; }

    public void SetAnimator(Animator? animator) => _animator = animator;

    /// <param name="self">The rig or entity to which the sequence belongs.</param>
    /// <param name="other">The counterpart: the victim of a blow, or who struck it.</param>
    public void Play(Sequence? sequence, SceneObject self, SceneObject? other)
    {
        if (sequence == null)
            return;
        var running = _sequenceState[(int)sequence.SequenceChannel];
        if (sequence.ClearOtherSequences && running.Count > 0)
        {
            if (!MayInterrupt(running, sequence.InterruptPriority))
                return;
            Abandon(sequence.SequenceChannel);
        }
        if (IsActiveAndEnabled)
            running.Add(SequenceState.Begin(sequence, self, other));
    }

    private static bool MayInterrupt(List<SequenceState> running, InterruptPriority priority)
    {
        foreach (var state in running)
        {
            if (state.Sequence!.InterruptPriority <= priority)
                return true;
        }
        return false;
    }

    /// <summary>Ends what a channel plays. Steps that must not be left out are carried out at once.</summary>
    public void Abandon(SequenceChannel channel)
    {
        var running = _sequenceState[(int)channel];
        while (running.Count > 0)
        {
            var state = running[0];
            running.RemoveAt(0);
            var steps = state.Sequence!.SequenceData;
            for (var i = state.CurrentSequenceData; i < steps.Count; i++)
            {
                if (steps[i].ForceExecute)
                    SendMessageToSequenceController(steps[i], state.Self, state.Other);
            }
            state.End();
        }
    }

    protected override void OnFrame()
    {
        foreach (var running in _sequenceState)
        {
            for (var i = 0; i < running.Count;)
            {
                var state = running[i];
                var goesOn = Advance(state);
                // A step may have cleared the channel.
                if (i >= running.Count || running[i] != state)
                    continue;
                if (goesOn)
                    i++;
                else
                {
                    running.RemoveAt(i);
                    state.End();
                }
            }
        }
        RecycleSilentSounds();
    }

    protected override void OnLateFrame() => LetGo();

    protected override void OnDisabled()
    {
        for (var channel = SequenceChannel.Control; channel <= SequenceChannel.FootSteps; channel++)
            Abandon(channel);
        LetGo();
        StopSounds();
    }

    /// <summary>Carries out the step that is due, at most one in a frame; false when there is none left.</summary>
    private bool Advance(SequenceState state)
    {
        if (!state.IsDue)
            return state.CurrentSequenceData < state.Sequence!.SequenceData.Count;
        var step = state.Sequence!.SequenceData[state.CurrentSequenceData];
        state.EnterLoop(step);
        SendMessageToSequenceController(step, state.Self, state.Other);
        return state.Sequence != null && state.GoOn(step);
    }
}
