using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Announces a match and its end with music of their own, over which everything else steps back.</summary>
public sealed class MatchMusic : Behaviour
{
    public AudioClip? Intro;
    public AudioClip? Victory;
    public AudioClip? Defeat;

    protected override void OnEnabled()
    {
        this.Listen<EventOnGameIntro>(OnGameIntro);
        this.Listen<EventOnGameEnded>(OnGameEnded);
    }

    private void OnGameIntro(EventOnGameIntro intro)
    {
        if (Intro != null)
            StartRoutine(AudioService.PlayMusicEvent(Intro));
    }

    private void OnGameEnded(EventOnGameEnded ended)
    {
        if ((ended.WinningTeam == ViewHelper.localTeam ? Victory : Defeat) is { } music)
            StartRoutine(AudioService.PlayMusicEventThenStop(music));
    }
}
