using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client.DevScenes;

/// <summary>Keeps a spectator's camera with a hero when the intro ends, in place of the view from above.</summary>
internal sealed class CloseWatcher : Behaviour
{
    protected override void OnLateFrame()
    {
        if (CharacterView.GetLockstepGameState() != GameState.Running)
            return;
        BrakkaUIMediator.ForceTopDownOff.Invoke();
        DirectMatch.GiveWatcherAHero();
        Enabled = false;
    }
}
