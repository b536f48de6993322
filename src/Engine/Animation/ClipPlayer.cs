using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Plays single clips by name, without states: for doors, panels, banners and whatever else moves once.</summary>
public sealed class ClipPlayer : Behaviour
{
    private Rig? _rig;
    private Pose? _pose;
    private ClipBinding? _binding;
    private float _time;

    /// <summary>Where the clips come from.</summary>
    [Stored] public AnimatorController? Clips { get; set; }

    /// <summary>The clip that plays when none is named.</summary>
    [Stored]
    public string DefaultClip
    {
        get;
        set => field = value == "" || Clips?.Clips.ContainsKey(value) != false ? value
            : throw new FormatException($"there is no clip '{value}'; {Clips.Name} has {string.Join(", ", Clips.Clips.Keys)}");
    } = "";

    [Stored] public bool PlayOnStart { get; set; } = true;

    /// <summary>Plays on while the game's clock is slowed or stopped.</summary>
    [Stored] public bool UnscaledTime { get; set; }

    public bool IsPlaying { get; private set; }

    /// <summary>Starts a clip from its beginning; false when there is none of that name.</summary>
    public bool Play(string clip = "")
    {
        if (!Choose(clip))
            return false;
        (IsPlaying, _time) = (true, 0);
        Show();
        return true;
    }

    /// <summary>Stops the clip and leaves its pose as it is.</summary>
    public void Stop() => IsPlaying = false;

    /// <summary>Goes back to the beginning of the clip, and shows it.</summary>
    public void Rewind()
    {
        _time = 0;
        Show();
    }

    /// <summary>Shows the pose of a clip at a normalised time from 0 to 1.</summary>
    public void Sample(string clip, float part)
    {
        if (!Choose(clip))
            return;
        _time = part;
        Show();
    }

    protected override void OnEnabled()
    {
        if (PlayOnStart && DefaultClip != "")
            Play();
    }

    protected override void OnDisabled() => IsPlaying = false;

    protected override void OnLateFrame()
    {
        if (!IsPlaying || _binding is null)
            return;
        var (clip, before) = (_binding.Clip, AnimationClip.DropRounds(_time));
        _time = before + (UnscaledTime ? Clock.UnscaledFrameTime : Clock.FrameTime) / clip.Length;
        if (!clip.Loops && _time >= 1)
            (IsPlaying, _time) = (false, 1);
        Show();
        // Comes last, because the called method may start the next clip.
        clip.CallBetween(before, _time, SceneObject);
    }

    private bool Choose(string name)
    {
        if (name == "")
            name = DefaultClip;
        if (Clips is null || !Clips.Clips.TryGetValue(name, out var clip))
            return false;
        if (_rig is null)
        {
            _rig = Rig.Of(SceneObject, Clips);
            _pose = new Pose(_rig.Count);
        }
        if (_binding?.Clip != clip)
            _binding = new ClipBinding(clip, _rig.PartOf);
        return true;
    }

    private void Show()
    {
        if (_binding is null)
            return;
        _binding.Sample(_binding.Clip.Loops ? _time - MathF.Floor(_time) : _time, Vector3.UnitZ, _pose!);
        _rig!.Apply(_pose!);
    }
}
