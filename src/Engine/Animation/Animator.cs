using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// Moves the body on its object, or the objects below it, as a controller's states say. Parameters steer the states.
/// </summary>
public sealed class Animator : Behaviour
{
    private static readonly List<Animator> Playing = [];

    private readonly Dictionary<int, float> _values = [];
    private AnimatorController? _controller;
    private AnimatorLayer[] _layers = [];
    private Rig? _rig;
    private Pose? _pose;
    private Vector3 _lastPlace;
    private float _lastTurn;
    private float _lag;
    private float _lagSpeed;
    private (int Part, float Strength)[] _loose = [];
    private (int Part, int Parameter, float Share)[] _steered = [];

    [Stored]
    public AnimatorController? Controller
    {
        get => _controller;
        set
        {
            if (_controller == value)
                return;
            _controller = value;
            Rebind();
        }
    }

    [Stored] public float Speed { get; set; } = 1;

    /// <summary>Plays on while the game's clock is slowed or stopped.</summary>
    [Stored] public bool UnscaledTime { get; set; }

    public IReadOnlyList<AnimatorParameter> Parameters => _controller?.Parameters ?? [];

    /// <summary>The direction in which the feet step, relative to the body.</summary>
    internal Vector3 StepWay { get; private set; } = Vector3.UnitZ;

    /// <summary>Where in its walk cycle the body is, from 0 to 1, and where it was a frame ago.</summary>
    internal float Walked { get; private set; }
    internal float WalkedBefore { get; private set; }

    /// <summary>A number that stands for a parameter's or state's name, the same in every run; never 0.</summary>
    public static int Hash(string name)
    {
        var hash = 2166136261;
        foreach (var letter in name)
            hash = (hash ^ letter) * 16777619;
        return hash == 0 ? 1 : (int)hash;
    }

    public bool HasParameter(int hash) => Parameter(hash) is not null;

    public bool HasState(int stateHash, int layer = 0) =>
        _controller is not null && layer < _controller.Layers.Count && _controller.Layers[layer].Find(stateHash) is not null;

    public void SetFloat(int parameter, float value) => _values[parameter] = value;

    public void SetInt(int parameter, int value) => _values[parameter] = value;

    public void SetBool(int parameter, bool value) => _values[parameter] = value ? 1 : 0;

    /// <summary>Sets a trigger for one transition. If one follows at once, the new state has begun when this returns.</summary>
    public void SetTrigger(int parameter)
    {
        _values[parameter] = 1;
        if (!IsActiveAndEnabled)
            return;
        foreach (var layer in _layers)
            layer.TakeTransitions();
    }

    public void ResetTrigger(int parameter) => _values[parameter] = 0;

    public float GetFloat(int parameter) => _values.GetValueOrDefault(parameter);

    public int GetInt(int parameter) => (int)GetFloat(parameter);

    public bool GetBool(int parameter) => GetFloat(parameter) != 0;

    public void SetFloat(string parameter, float value) => SetFloat(Hash(parameter), value);

    public void SetInt(string parameter, int value) => SetInt(Hash(parameter), value);

    public void SetBool(string parameter, bool value) => SetBool(Hash(parameter), value);

    public void SetTrigger(string parameter) => SetTrigger(Hash(parameter));

    public void ResetTrigger(string parameter) => ResetTrigger(Hash(parameter));

    /// <summary>Switches to a state without blending, at a time from 0 to 1. An unknown state is ignored and logged.</summary>
    public void Play(int stateHash, int layer = 0, float normalizedTime = 0) => CrossFade(stateHash, 0, layer, normalizedTime);

    public void Play(string state, int layer = 0, float normalizedTime = 0) => Play(Hash(state), layer, normalizedTime);

    public void CrossFade(int stateHash, float seconds, int layer = 0, float normalizedTime = 0)
    {
        if (Layer(layer) is { } target && _controller!.Layers[layer].Find(stateHash) is { } state)
            target.Enter(state, seconds, normalizedTime);
        else
            Log.Warning($"The animator of '{Name}' has no such state ({stateHash}).", this);
    }

    public AnimatorStateInfo GetState(int layer = 0) => Layer(layer)?.Info ?? default;

    /// <summary>Advances the states and applies the resulting pose. The game loop calls this for every active animator.</summary>
    public void Step(float seconds)
    {
        if (_rig is null)
            Rebind();
        if (_rig is null)
            return;
        seconds *= Speed;
        FollowMovement(seconds);
        foreach (var layer in _layers)
            layer.Step(seconds);
        _pose!.Rest();
        foreach (var layer in _layers)
            layer.Apply(_pose);
        foreach (var (part, strength) in _loose)
            _pose.Turns[part] *= Rotations.Euler(0, _lag * strength, 0);
        foreach (var (part, parameter, share) in _steered)
            _pose.Turns[part] *= Rotations.Euler(0, GetFloat(parameter) * share, 0);
        _rig.Apply(_pose);
    }

    internal static void StepAll()
    {
        for (var i = 0; i < Playing.Count; i++)
            Playing[i].Step(Playing[i].UnscaledTime ? Clock.UnscaledFrameTime : Clock.FrameTime);
    }

    internal static void Reset() => Playing.Clear();

    internal bool Holds(AnimatorCondition[] conditions)
    {
        foreach (var (parameter, relation, value) in conditions)
        {
            var now = GetFloat(parameter);
            var holds = relation switch { '!' => now == 0, '?' => now != 0, '<' => now < value, '>' => now > value, _ => now == value };
            if (!holds)
                return false;
        }
        return true;
    }

    internal bool IsTriggered(AnimatorCondition[] conditions)
    {
        foreach (var condition in conditions)
            if (IsTrigger(condition.Parameter) && GetFloat(condition.Parameter) != 0)
                return true;
        return false;
    }

    internal void ConsumeTriggers(AnimatorCondition[] conditions)
    {
        foreach (var condition in conditions)
            if (IsTrigger(condition.Parameter))
                _values[condition.Parameter] = 0;
    }

    protected override void OnEnabled()
    {
        Playing.Add(this);
        (_lastPlace, _lastTurn) = (Transform.Position, Heading());
    }

    protected override void OnDisabled() => Playing.Remove(this);

    private AnimatorLayer? Layer(int index)
    {
        if (_rig is null)
            Rebind();
        return index < _layers.Length ? _layers[index] : null;
    }

    /// <summary>Binds to the body again, after another one was put on the object.</summary>
    internal void Rebind()
    {
        (_rig, _layers) = (null, []);
        if (_controller is null || !IsActiveAndEnabled)
            return;
        _rig = Rig.Of(SceneObject, _controller);
        _pose = new Pose(_rig.Count);
        _loose = [.. _controller.Loose.Select(loose => (_rig.PartOf(loose.Part), loose.Strength)).Where(static loose => loose.Item1 >= 0)];
        _steered = [.. _controller.Steered.Select(steered => (_rig.PartOf(steered.Part), steered.Parameter, steered.Share))
            .Where(static steered => steered.Item1 >= 0)];
        _layers = [.. _controller.Layers.Select(plan =>
            new AnimatorLayer(this, plan, _rig, plan.States.SelectMany(static state => state.Clips).Select(static clip => clip.Clip).Distinct()))];
        foreach (var layer in _layers)
            layer.Start();
    }

    private bool IsTrigger(int hash) => Parameter(hash) is { Kind: ParameterKind.Trigger };

    private AnimatorParameter? Parameter(int hash)
    {
        if (_controller is null)
            return null;
        foreach (var parameter in _controller.Parameters)
            if (parameter.NameHash == hash)
                return parameter;
        return null;
    }

    // The distance covered drives the steps, not the clock: otherwise feet would slide over the ground.
    private void FollowMovement(float seconds)
    {
        var place = Transform.Position;
        var way = place - _lastPlace;
        _lastPlace = place;
        WalkedBefore = Walked;
        if (_rig is not BodyRig body || seconds <= 0)
            return;
        way.Y = 0;
        var distance = way.Length();
        var unit = body.HipHeight * Transform.WorldScale.Y;
        var stride = _layers.Length > 0 ? _layers[0].Stride * unit : 0;
        // A body that is moved across the map at once doesn't walk there.
        if (distance > 1e-5f && distance < unit * 2)
        {
            if (stride > 0.01f)
                Walked = (Walked + distance / stride) % 1;
            var ahead = Vector3.Transform(way / distance, Quaternion.Conjugate(Transform.Rotation));
            StepWay = Vector3.Normalize(Vector3.Lerp(StepWay, ahead with { Y = 0 }, MathF.Min(1, seconds * 12)) + new Vector3(0, 0, 1e-4f));
        }
        var heading = Heading();
        var turned = (heading - _lastTurn + 540) % 360 - 180;
        _lastTurn = heading;
        // A soft spring: loose parts such as a tail swing out when the body turns, and a little too far on their way back.
        _lagSpeed += (-turned / seconds * 0.09f * 60 - _lag * 60 - _lagSpeed * 9) * MathF.Min(seconds, 0.05f);
        _lag = Math.Clamp(_lag + _lagSpeed * MathF.Min(seconds, 0.05f), -40, 40);
    }

    private float Heading()
    {
        var forward = Transform.Forward;
        return MathF.Atan2(forward.X, forward.Z) * 180 / MathF.PI;
    }
}
