using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>
/// Shows the hints that are asked for one after the other, each of them once. They disappear by themselves, because nobody has
/// a hand free in a fight. A hint that had to wait for too long is dropped, and can be asked for again.
/// </summary>
public sealed class HintQueue : Behaviour
{
    public float secondsPerLine = 8;
    public float pauseSeconds = 5;

    /// <summary>Extra seconds for a hint that the player hasn't followed, while no other hint is waiting.</summary>
    public float patientSeconds = 20;

    /// <summary>Seconds after which a waiting hint is out of date, unless it is asked for again.</summary>
    public float freshSeconds = 12;

    /// <summary>The hint that comes first, without being asked for.</summary>
    public SceneObject? first;

    private readonly Dictionary<SceneObject, double> _askedAt = [];
    private readonly Queue<SceneObject> _waiting = new();
    private SceneObject? _shown;
    private NexusAlarm? _alarm;
    private float _secondsLeft;

    // A line of a dialog gets no extra time, because the next line is waiting.
    private bool IsStillWanted => _shown != null && _waiting.Count == 0 && _secondsLeft > -patientSeconds && _shown.GetComponent<DialogSystem>() == null;

    private bool IsDefending => (_alarm ??= Objects.Find<NexusAlarm>()) is { IsRaised: true };

    public void Ask(SceneObject hint)
    {
        // What a hint speaks of is over by the time a dead hero is back.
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
        // There are no hints while the hero is dead, when the countdown needs their place, nor while the player's nexus is
        // under attack, when they could lead the player away. Only a dialog goes on afterwards.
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

    /// <summary>Ends the hint's present line. A dialog goes on to its next one, and switches itself off after the last.</summary>
    private void EndLine(SceneObject hint)
    {
        if (hint.GetComponent<DialogSystem>() is { } dialog)
            dialog.Next();
        else
            hint.SetActive(false);
        (_shown, _secondsLeft) = hint.ActiveSelf ? (hint, secondsPerLine) : (null, pauseSeconds);
    }
}
