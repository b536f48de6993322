namespace Thornmaw.Engine;

/// <summary>A console of groups, each with a level, under one volume that settings may change.</summary>
public sealed class AudioMixer : DataAsset
{
    /// <summary>The exposed parameter that every mixer has, in decibels: 0 is full, -80 silence.</summary>
    public const string VolumeParameter = "Volume";

    private readonly Dictionary<string, float> _exposed = new() { [VolumeParameter] = 0 };
    private readonly List<AudioGroup> _groups = [];
    private MixerSnapshot? _goal;
    private float _secondsLeft;

    public AudioMixer(string name, params ReadOnlySpan<string> groups)
    {
        Name = name;
        foreach (var group in groups)
            _groups.Add(new AudioGroup(this, group));
        SoundStage.Add(this);
    }

    public IReadOnlyList<AudioGroup> Groups => _groups;

    public AudioGroup Group(string name)
    {
        foreach (var group in _groups)
            if (group.Name == name)
                return group;
        throw new ArgumentException($"Mixer '{Name}' has no group '{name}'. It has: {string.Join(", ", _groups.Select(group => group.Name))}.");
    }

    /// <summary>Sets an exposed parameter; false when there is none of that name.</summary>
    public bool SetFloat(string parameter, float value)
    {
        if (!_exposed.ContainsKey(parameter))
            return false;
        _exposed[parameter] = value;
        return true;
    }

    public bool GetFloat(string parameter, out float value) => _exposed.TryGetValue(parameter, out value);

    /// <summary>Levels that the mixer can move to as a whole; groups that are not named play at full level.</summary>
    public MixerSnapshot AddSnapshot(string name, params (string Group, float Level)[] levels) => new(this, name, levels);

    internal float Gain => Decibels.ToGain(_exposed[VolumeParameter]);

    internal void MoveTo(MixerSnapshot snapshot, float seconds)
    {
        _goal = snapshot;
        _secondsLeft = seconds;
        if (seconds <= 0)
            Step(0);
    }

    internal void Step(float seconds)
    {
        if (_goal is null)
            return;
        var arrives = _secondsLeft <= seconds;
        foreach (var group in _groups)
        {
            var level = _goal.LevelOf(group);
            group.Level = arrives ? level : group.Level + (level - group.Level) * seconds / _secondsLeft;
        }
        _secondsLeft -= seconds;
        if (arrives)
            _goal = null;
    }
}

/// <summary>One strip of a mixer; sources name it as their output.</summary>
public sealed class AudioGroup(AudioMixer mixer, string name)
{
    public AudioMixer Mixer { get; } = mixer;
    public string Name { get; } = name;

    /// <summary>From 0 to 1, moved by snapshots.</summary>
    public float Level { get; internal set; } = 1;

    internal float Gain => Level * Mixer.Gain;
}

/// <summary>A remembered set of levels.</summary>
public sealed class MixerSnapshot
{
    private readonly AudioMixer _mixer;
    private readonly Dictionary<AudioGroup, float> _levels = [];

    internal MixerSnapshot(AudioMixer mixer, string name, (string Group, float Level)[] levels)
    {
        _mixer = mixer;
        Name = name;
        foreach (var (group, level) in levels)
            _levels[mixer.Group(group)] = level;
    }

    public string Name { get; }

    /// <summary>Moves every group of the mixer to this snapshot's levels.</summary>
    public void TransitionTo(float seconds) => _mixer.MoveTo(this, seconds);

    internal float LevelOf(AudioGroup group) => _levels.GetValueOrDefault(group, 1);
}

public static class Decibels
{
    /// <summary>-80 and below is silence.</summary>
    public static float ToGain(float decibels) => decibels <= -80 ? 0 : MathF.Pow(10, decibels / 20);
}
