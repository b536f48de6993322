using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows the hints that are asked for one after the other, each of them once. Nobody has a hand free in a fight, so they go by themselves.</summary>
public sealed class HintQueue : Behaviour
{
    public float secondsPerLine = 8;
    public float pauseSeconds = 5;

    /// <summary>Shown without being asked for.</summary>
    public SceneObject? first;

    private readonly HashSet<SceneObject> _asked = [];
    private readonly Queue<SceneObject> _waiting = new();
    private SceneObject? _shown;
    private float _secondsLeft;

    public void Ask(SceneObject hint)
    {
        if (_asked.Add(hint))
            _waiting.Enqueue(hint);
    }

    /// <summary>The player has done what a hint asks for, and needs its line no longer.</summary>
    public void Advance(SceneObject hint)
    {
        if (_shown == hint)
            _secondsLeft = 0;
    }

    protected override void OnFirstFrame()
    {
        if (first != null)
            Ask(first);
    }

    protected override void OnFrame()
    {
        // The time of the dead belongs to the countdown, which stands in the same place.
        if (ViewHelper.localPlayerView.OrNothing() is not { IsDead: false } || (_secondsLeft -= Clock.FrameTime) > 0)
            return;
        if (_shown != null)
            EndLine(_shown);
        else if (_waiting.TryDequeue(out _shown))
            Begin(_shown);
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
