using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Shows the hints that are asked for one after the other, each of them once. Nobody has a hand free in a fight, so they go by
/// themselves. A hint that had to wait for too long is dropped, and comes when it is true again.
/// </summary>
public sealed class HintQueue : Behaviour
{
    public float secondsPerLine = 8;
    public float pauseSeconds = 5;

    /// <summary>So much longer a hint stays that nobody has followed, while no other wants its place.</summary>
    public float patientSeconds = 20;

    /// <summary>So long after it was last asked for, a hint speaks of what is over.</summary>
    public float freshSeconds = 12;

    /// <summary>Shown without being asked for.</summary>
    public SceneObject? first;

    private readonly Dictionary<SceneObject, double> _askedAt = [];
    private readonly Queue<SceneObject> _waiting = new();
    private SceneObject? _shown;
    private NexusAlarm? _alarm;
    private float _secondsLeft;

    // A dialog has further lines, which want the place themselves.
    private bool IsStillWanted => _shown != null && _waiting.Count == 0 && _secondsLeft > -patientSeconds && _shown.GetComponent<DialogSystem>() == null;

    private bool IsDefending => (_alarm ??= Objects.Find<NexusAlarm>()) is { IsRaised: true };

    public void Ask(SceneObject hint)
    {
        // What happens around a dead hero is over when it is back.
        if (ViewHelper.localPlayerView.OrNothing() is { IsDead: true })
            return;
        if (!_askedAt.ContainsKey(hint))
            _waiting.Enqueue(hint);
        _askedAt[hint] = Clock.Now;
    }

    /// <summary>The player has done what a hint asks for, and needs its line no longer.</summary>
    public void Advance(SceneObject hint)
    {
        if (_shown == hint)
            _secondsLeft = -patientSeconds;
    }

    protected override void OnFirstFrame()
    {
        if (first != null)
            Ask(first);
    }

    protected override void OnFrame()
    {
        // The time of the dead belongs to the countdown, which stands in the same place, and whoever has to defend the own nexus must not
        // be called to theirs. Only a dialog has more to say afterwards.
        if (ViewHelper.localPlayerView.OrNothing() is not { IsDead: false } || IsDefending)
        {
            if (_shown != null && _shown.GetComponent<DialogSystem>() == null)
                EndLine(_shown);
            return;
        }
        if ((_secondsLeft -= Clock.FrameTime) > 0 || IsStillWanted)
            return;
        if (_shown != null)
            EndLine(_shown);
        else if ((_shown = TakeFresh()) != null)
            Begin(_shown);
    }

    private SceneObject? TakeFresh()
    {
        while (_waiting.TryDequeue(out var hint))
        {
            if (hint == first || Clock.Now - _askedAt[hint] <= freshSeconds)
                return hint;
            _askedAt.Remove(hint);
        }
        return null;
    }

    private void Begin(SceneObject hint)
    {
        hint.SetActive(true);
        _secondsLeft = secondsPerLine;
    }

    /// <summary>A dialog switches itself off after its last line.</summary>
    private void EndLine(SceneObject hint)
    {
        if (hint.GetComponent<DialogSystem>() is { } dialog)
            dialog.Next();
        else
            hint.SetActive(false);
        (_shown, _secondsLeft) = hint.ActiveSelf ? (hint, secondsPerLine) : (null, pauseSeconds);
    }
}
