using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client.DevScenes;

/// <summary>Lets the red nexus fall a few seconds after the match has begun, to look at the end.</summary>
public sealed unsafe class NexusBreaker : Behaviour
{
    protected override void OnFrame()
    {
        if (LockstepGame.Frame is not { } frame || frame.Global->GameController.State != GameState.Running || frame.Global->GameController.GameTimer < 3)
            return;
        var nexus = frame.GetCharacter(frame.Global->ObjectiveController.RedNexus.Ref);
        nexus->CharacterData.CharacterDeath(frame, nexus, ViewHelper.LocalPlayerEntityRef, null);
        // The tick is over, so nothing else would deliver these events any more.
        for (var raised = frame.EventsHead; raised != null; raised = raised.Next)
            raised.Raise();
        Enabled = false;
    }
}
