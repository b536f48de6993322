using Thornmaw.Simulation;
using ZindleTools.Events;

namespace Thornmaw.Client;

/// <summary>Forwards the events of the match's beginning and end.</summary>
public sealed class LockstepGameEventDistributor : LockstepEventDistributor
{
    public ZindleEventOnGameIntro OnGameIntro = new();
    public ZindleEventOnGameStart OnGameStart = new();
    public ZindleEventOnGameEnded OnGameEnded = new();

    protected override void OnEnabled()
    {
        this.Listen<EventOnGameIntro>(OnGameIntro.Invoke);
        this.Listen<EventOnGameStart>(OnGameStart.Invoke);
        this.Listen<EventOnGameEnded>(OnGameEnded.Invoke);
    }

    public sealed class ZindleEventOnGameIntro : ZindleEvent<EventOnGameIntro>;
    public sealed class ZindleEventOnGameStart : ZindleEvent<EventOnGameStart>;
    public sealed class ZindleEventOnGameEnded : ZindleEvent<EventOnGameEnded>;
}
