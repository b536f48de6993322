using System.Numerics;
using static Thornmaw.Engine.AnimationClip;

namespace Thornmaw.Engine;

/// <summary>Reads animator files: clips first, then parameters, states and the transitions between them.</summary>
internal sealed class AnimatorReader
{
    private readonly LineReader _in;
    private readonly AnimatorController _controller;
    private readonly List<AnimatorTransition> _fromAny = [];
    private AnimatorLayerPlan _layer;
    private AnimatorState? _state;
    private bool _more = true;

    private AnimatorReader(string name, string text, string file)
    {
        _in = new LineReader(text, file);
        _controller = new AnimatorController { Name = name };
        _layer = _controller.Layers[0];
    }

    public static AnimatorController Read(string name, string text, string file) => new AnimatorReader(name, text, file).ReadAll();

    private AnimatorController ReadAll()
    {
        Advance();
        while (_more)
        {
            if (_in.Take("clip"))
                ReadClip();
            else
            {
                ReadLine();
                Advance();
            }
        }
        return _controller;
    }

    private void Advance() => _more = _in.NextLine();

    private void ReadLine()
    {
        if (_in.Take("use"))
            Use(_in.Word("the name of an animator"));
        else if (_in.Take("float"))
            AddParameter(ParameterKind.Float);
        else if (_in.Take("int"))
            AddParameter(ParameterKind.Int);
        else if (_in.Take("bool"))
            AddParameter(ParameterKind.Bool);
        else if (_in.Take("trigger"))
            AddParameter(ParameterKind.Trigger);
        else if (_in.Take("loose"))
            _controller.Loose.Add((_in.Word("the part"), _in.NumberOr(1)));
        else if (_in.Take("steer"))
            _controller.Steered.Add((_in.Word("the part"), Parameter(), _in.NumberOr(1)));
        else if (_in.Take("layer"))
            ReadLayer();
        else if (_in.Take("state"))
            ReadState();
        else if (_in.Take("behaviour"))
            ReadBehaviour();
        else if (_in.Take("go"))
            ReadTransition();
        else
            throw _in.Mistake($"'{_in.Peek}' is not understood: say use, clip, float, int, bool, trigger, loose, steer, layer, state, behaviour or go");
    }

    // Clips of another file are shared, so that one walk serves many bodies.
    private void Use(string name)
    {
        foreach (var (clipName, clip) in AnimatorController.Load(name).Clips)
            _controller.Clips.TryAdd(clipName, clip);
    }

    private void AddParameter(ParameterKind kind)
    {
        while (!_in.AtLineEnd)
        {
            var parameter = new AnimatorParameter(_in.Word("the parameter's name"), kind);
            if (_controller.Parameters.Exists(known => known.Name == parameter.Name))
                throw _in.Mistake($"there is a parameter '{parameter.Name}' already");
            _controller.Parameters.Add(parameter);
        }
    }

    private int Parameter()
    {
        var name = _in.Word("a parameter");
        return _controller.Parameters.Find(parameter => parameter.Name == name)?.NameHash
            ?? throw _in.Mistake($"there is no parameter '{name}' above this line");
    }

    private void ReadLayer()
    {
        _layer = new(_in.Word("the layer's name"), _in.Take("from") ? _in.Word("the part that it begins with") : "");
        _controller.Layers.Add(_layer);
        _fromAny.Clear();
        // Upper layers begin in an empty state, in which they move nothing.
        _layer.States.Add(new AnimatorState("Nothing"));
    }

    private void ReadState()
    {
        _state = new AnimatorState(_in.Word("the state's name"));
        if (_layer.Find(_state.NameHash) is not null)
            throw _in.Mistake($"there is a state '{_state.Name}' already");
        if (_in.Take("blend"))
        {
            _state.BlendParameter = Parameter();
            while (_in.Peek is not ("" or "speed"))
                _state.Clips.Add((Clip(), _in.Number("the value at which the clip plays alone")));
            _state.Clips.Sort(static (a, b) => a.At.CompareTo(b.At));
        }
        else
            _state.Clips.Add((_in.Peek is "" or "speed" ? Clip(_state.Name) : Clip(), 0));
        if (_in.Take("speed"))
            _state.Speed = _in.Number("the speed");
        _layer.States.Add(_state);
        _state.Transitions.AddRange(_fromAny);
    }

    private AnimationClip Clip(string? name = null)
    {
        name ??= _in.Word("a clip");
        return _controller.Clips.GetValueOrDefault(name) ?? throw _in.Mistake($"there is no clip '{name}' above this line");
    }

    private void ReadBehaviour()
    {
        if (_state is null)
            throw _in.Mistake("a behaviour belongs below a state");
        try
        {
            var type = ClassNames.Find(_in.Word("the class"), typeof(StateBehaviour));
            var behaviour = (StateBehaviour)Activator.CreateInstance(type)!;
            while (!_in.AtLineEnd)
            {
                var pair = _in.Word("a setting").Split('=', 2);
                var member = StoredType.Of(type).Find(pair[0]) ?? throw _in.Mistake($"{type.Name} has no field '{pair[0]}'");
                member.Set(behaviour, ValueText.Read(member.Get(behaviour)?.GetType() ?? typeof(string), pair.Length > 1 ? pair[1] : "true"));
            }
            _state.Behaviours.Add(behaviour);
        }
        catch (FormatException mistake)
        {
            throw _in.Mistake(mistake.Message);
        }
    }

    private void ReadTransition()
    {
        var from = _in.Word("the state to leave");
        var target = State(_in.Word("the state to go to"));
        float? at = _in.Take("at") ? _in.Number("the part of the length") : null;
        var conditions = new List<AnimatorCondition>();
        if (_in.Take("when"))
        {
            do
                conditions.Add(ReadCondition());
            while (_in.Take("and"));
        }
        if (at is null && conditions.Count == 0)
            throw _in.Mistake("say when: 'at .9', 'when PARAMETER' or both");
        var seconds = _in.Take("over") ? _in.Number("the seconds that the change takes") : 0.12f;
        var transition = new AnimatorTransition(target, seconds, at, [.. conditions]);
        if (from != "any")
        {
            State(from).Transitions.Add(transition);
            return;
        }
        _fromAny.Add(transition);
        // Transitions from any state take precedence over those from a single one.
        foreach (var state in _layer.States)
            state.Transitions.Insert(state.Transitions.FindLastIndex(_fromAny.Contains) + 1, transition);
    }

    private AnimatorState State(string name) =>
        _layer.States.Find(state => state.Name == name) ?? throw _in.Mistake($"there is no state '{name}' above this line");

    private AnimatorCondition ReadCondition()
    {
        if (_in.Take("not"))
            return new(Parameter(), '!', 0);
        var parameter = Parameter();
        if (_in.Peek is not ("<" or ">" or "="))
            return new(parameter, '?', 0);
        return new(parameter, _in.Word("a relation")[0], _in.Number("the value to compare with"));
    }

    private void ReadClip()
    {
        var (name, length, end) = (_in.Word("the clip's name"), _in.Number("the length in seconds"), ClipEnd.Once);
        if (length <= 0)
            throw _in.Mistake("a clip lasts longer than 0 seconds");
        if (_in.Take("loop"))
            end = ClipEnd.Loop;
        else if (_in.Take("hold"))
            end = ClipEnd.Hold;
        var keys = new SortedDictionary<float, Dictionary<(string, Channel), Vector3>>();
        var (steps, calls, now) = (new List<StepTrack>(), new List<ClipCall>(), 0f);
        for (Advance(); _more && _in.IsIndented; Advance())
        {
            if (_in.Take("step"))
                ReadStep(steps);
            else if (_in.Take("call"))
                calls.Add(ReadCall());
            else if (_in.Take("at"))
            {
                now = Part("the time of the pose");
                keys.TryAdd(now, []);
                if (_in.Take("mirrored"))
                    Mirror(keys, _in.IsNumber ? Part("the pose to mirror") : keys.Keys.First(), now);
            }
            else
                ReadPart(keys.TryGetValue(now, out var pose) ? pose : keys[now] = []);
        }
        _controller.Clips[name] = new AnimationClip(name, length, end, Tracks(keys, end), steps, calls);
    }

    private float Part(string what)
    {
        var part = _in.Number(what);
        return part is >= 0 and <= 1 ? part : throw _in.Mistake($"{what} is a part of the clip's length, from 0 to 1, not {part}");
    }

    private void ReadStep(List<StepTrack> steps)
    {
        var (part, reach, lift, after, ground) = (_in.Word("the foot"), 0f, 0f, 0f, 0.5f);
        while (!_in.AtLineEnd)
        {
            if (_in.Take("reach"))
                reach = _in.Number("the reach");
            else if (_in.Take("lift"))
                lift = _in.Number("the lift");
            else if (_in.Take("after"))
                after = Part("the delay");
            else if (_in.Take("ground"))
                ground = Math.Clamp(Part("the time on the ground"), 0.05f, 0.95f);
            else
                throw _in.Mistake($"'{_in.Peek}' is not understood: say reach, lift, after or ground");
        }
        steps.Add(new(part, reach, lift, after, ground));
    }

    private ClipCall ReadCall()
    {
        var method = _in.Word("the method");
        var argument = _in.AtLineEnd || _in.Peek == "at" ? null : _in.Word("the argument");
        return new(_in.Take("at") ? Part("the time of the call") : 1, method, argument, _in.Place);
    }

    private void ReadPart(Dictionary<(string, Channel), Vector3> pose)
    {
        var part = _in.Word("a part");
        while (!_in.AtLineEnd)
        {
            if (_in.Take("turn"))
                pose[(part, Channel.Turn)] = _in.Vector("the turn");
            else if (_in.Take("move"))
                pose[(part, Channel.Move)] = _in.Vector("the way");
            else if (_in.Take("place"))
                pose[(part, Channel.Place)] = _in.Vector("the place");
            else if (_in.Take("size"))
                pose[(part, Channel.Size)] = new(_in.Number("the size"));
            else if (_in.Take("fade"))
                pose[(part, Channel.Opacity)] = new(_in.Number("the opacity"));
            else
                throw _in.Mistake($"'{_in.Peek}' is not understood: say turn, move, place, size or fade");
        }
    }

    private static void Mirror(SortedDictionary<float, Dictionary<(string, Channel), Vector3>> keys, float from, float to)
    {
        foreach (var ((part, channel), value) in keys[from].ToArray())
        {
            var other = part.EndsWith(".R", StringComparison.Ordinal)
                ? part[..^1] + "L"
                : part.EndsWith(".L", StringComparison.Ordinal) ? part[..^1] + "R" : part;
            keys[to][(other, channel)] = channel switch
            {
                Channel.Turn => new(value.X, -value.Y, -value.Z),
                Channel.Move or Channel.Place => new(-value.X, value.Y, value.Z),
                _ => value,
            };
        }
    }

    // Adds keys at the ends: loops continue from their last key to their first, all other clips start from the rest pose, and
    // those that play once return to it.
    private static List<Track> Tracks(SortedDictionary<float, Dictionary<(string, Channel), Vector3>> poses, ClipEnd end)
    {
        var tracks = new List<Track>();
        foreach (var (part, channel) in poses.Values.SelectMany(static pose => pose.Keys).Distinct())
        {
            var keys = poses.Where(pose => pose.Value.ContainsKey((part, channel)))
                .Select(pose => (Time: pose.Key, Value: pose.Value[(part, channel)])).ToList();
            var rest = channel is Channel.Size or Channel.Opacity ? Vector3.One : Vector3.Zero;
            if (end == ClipEnd.Loop)
            {
                if (keys.Count > 1 && keys[^1].Time == 1 && keys[0].Time == 0)
                    keys.RemoveAt(keys.Count - 1);
                var round = keys.ToArray();
                keys.InsertRange(0, round.Select(static key => (key.Time - 1, key.Value)));
                keys.AddRange(round.Select(static key => (key.Time + 1, key.Value)));
            }
            else
            {
                if (keys[0].Time > 0)
                    keys.Insert(0, (0, rest));
                if (end == ClipEnd.Once && keys[^1].Time < 1)
                    keys.Add((1, rest));
            }
            tracks.Add(new Track(part, channel, [.. keys]));
        }
        return tracks;
    }
}
