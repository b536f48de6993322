namespace Thornmaw.Engine;

/// <summary>Plays one layer for one animator: its current state, and the blend from the state before.</summary>
internal sealed class AnimatorLayer
{
    private readonly Animator _animator;
    private readonly AnimatorLayerPlan _plan;
    private readonly Dictionary<AnimationClip, ClipBinding> _bindings = [];
    private readonly bool[]? _mask;
    private readonly Pose _pose;
    private readonly Pose _clipPose;
    private readonly Pose _oldPose;
    private float _fade = 1;
    private float _fadeSeconds;
    private float _oldWeight;

    public AnimatorLayer(Animator animator, AnimatorLayerPlan plan, Rig rig, IEnumerable<AnimationClip> clips)
    {
        (_animator, _plan) = (animator, plan);
        (_pose, _clipPose, _oldPose) = (new(rig.Count), new(rig.Count), new(rig.Count));
        foreach (var clip in clips)
            _bindings[clip] = new ClipBinding(clip, rig.PartOf);
        if (plan.From != "")
            _mask = MaskBelow(rig, rig.PartOf(plan.From));
        _oldPose.Rest();
        State = plan.States.Count > 0 ? plan.States[0] : new AnimatorState("Nothing");
    }

    public AnimatorState State { get; private set; }

    /// <summary>Normalised time: 1 is one length of the state. Loops count their rounds, but not for ever.</summary>
    public float Time { get; private set; }

    public AnimatorStateInfo Info => new(State.NameHash, Time, State.Length, State.Loops);

    /// <summary>How far one cycle of the current walk carries the body, in hip heights.</summary>
    public float Stride
    {
        get
        {
            var stride = 0f;
            for (var i = 0; i < State.Clips.Count; i++)
                stride += State.Clips[i].Clip.Stride * WeightOf(i);
            return stride;
        }
    }

    public void Start()
    {
        foreach (var behaviour in State.Behaviours)
            behaviour.OnStateEnter(_animator, Info);
    }

    public void Enter(AnimatorState state, float seconds, float time)
    {
        foreach (var behaviour in State.Behaviours)
            behaviour.OnStateExit(_animator, Info);
        // The new state blends in from the pose that is shown now, which may be a blend itself.
        _oldWeight = Weight;
        _oldPose.Copy(_pose);
        (_fade, _fadeSeconds) = (seconds > 0 ? 0 : 1, seconds);
        (State, Time) = (state, time);
        foreach (var behaviour in state.Behaviours)
            behaviour.OnStateEnter(_animator, Info);
    }

    /// <summary>Takes all open transitions. One frame may pass through several states, but never circles for ever.</summary>
    public void TakeTransitions()
    {
        for (var steps = 0; steps < 4; steps++)
            if (!TakeOne())
                return;
    }

    public void Step(float seconds)
    {
        var before = AnimationClip.DropRounds(Time);
        Time = before + seconds * State.Speed / LengthOfBlend();
        if (_fade < 1)
            _fade = MathF.Min(1, _fade + seconds / _fadeSeconds);
        Call(before);
        foreach (var behaviour in State.Behaviours)
            behaviour.OnStateUpdate(_animator, Info);
        TakeTransitions();
    }

    /// <summary>Blends this layer over the pose of the layers before it.</summary>
    public void Apply(Pose result)
    {
        Sample();
        // A layer that fades in from an empty state has no pose of its own to blend from.
        if (_fade < 1 && _oldWeight > 0)
        {
            var part = _fade * _fade * (3 - 2 * _fade);
            _pose.Mix(_oldPose, 1 - part);
        }
        result.Mix(_pose, _mask is null ? 1 : Weight, _mask);
    }

    // In a state without clips, an upper layer has no weight, and the layers below it show.
    private float Weight => float.Lerp(_fade < 1 ? _oldWeight : 0, State.Clips.Count > 0 ? 1 : 0, _fade);

    private bool TakeOne()
    {
        foreach (var transition in State.Transitions)
        {
            if (transition.At is { } at && Time < at)
                continue;
            if (transition.Target == State && transition.At is null && !_animator.IsTriggered(transition.Conditions))
                continue;
            if (!_animator.Holds(transition.Conditions))
                continue;
            _animator.ConsumeTriggers(transition.Conditions);
            Enter(transition.Target, transition.Seconds, 0);
            return true;
        }
        return false;
    }

    private void Sample()
    {
        if (State.Clips.Count == 0)
        {
            if (_fade >= 1)
                _pose.Rest();
            return;
        }
        var sum = 0f;
        for (var i = 0; i < State.Clips.Count; i++)
        {
            var weight = WeightOf(i);
            if (weight <= 0)
                continue;
            var target = sum == 0 ? _pose : _clipPose;
            _bindings[State.Clips[i].Clip].Sample(TimeIn(State.Clips[i].Clip, Time), _animator.StepWay, target);
            sum += weight;
            if (target == _clipPose)
                _pose.Mix(_clipPose, weight / sum);
        }
    }

    // Walks follow the distance that the body has covered, all other clips the clock.
    private float TimeIn(AnimationClip clip, float time)
    {
        if (clip.Stride > 0)
            return _animator.Walked;
        return clip.Loops ? time - MathF.Floor(time) : Math.Clamp(time, 0, 1);
    }

    private float WeightOf(int clip)
    {
        var clips = State.Clips;
        if (State.BlendParameter == 0)
            return clip == 0 ? 1 : 0;
        var value = _animator.GetFloat(State.BlendParameter);
        var at = clips[clip].At;
        if (value <= at)
            return clip == 0 ? 1 : Math.Clamp((value - clips[clip - 1].At) / (at - clips[clip - 1].At), 0, 1);
        return clip == clips.Count - 1 ? 1 : Math.Clamp((clips[clip + 1].At - value) / (clips[clip + 1].At - at), 0, 1);
    }

    private float LengthOfBlend()
    {
        var length = 0f;
        for (var i = 0; i < State.Clips.Count; i++)
            length += State.Clips[i].Clip.Length * WeightOf(i);
        return MathF.Max(length, 0.01f);
    }

    private void Call(float before)
    {
        for (var i = 0; i < State.Clips.Count; i++)
        {
            var clip = State.Clips[i].Clip;
            if (clip.Calls.Count == 0 || WeightOf(i) < 0.5f)
                continue;
            if (clip.Stride > 0)
                clip.CallBetween(_animator.WalkedBefore, _animator.Walked < _animator.WalkedBefore
                    ? _animator.Walked + 1
                    : _animator.Walked, _animator.SceneObject);
            else
                clip.CallBetween(before, Time, _animator.SceneObject);
        }
    }

    private static bool[] MaskBelow(Rig rig, int from)
    {
        var mask = new bool[rig.Count];
        for (var i = 0; i < mask.Length; i++)
            mask[i] = i == from || rig.ParentOf(i) is >= 0 and var parent && mask[parent];
        return mask;
    }
}
