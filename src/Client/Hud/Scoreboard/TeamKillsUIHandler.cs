using Thornmaw.Engine;
using Thornmaw.Simulation;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>Shows how many heroes a team has defeated.</summary>
public sealed class TeamKillsUIHandler : Behaviour
{
    public Team team;
    public InterpelatedTextCounter killCounter = null!;

    protected override void OnLateFrame()
    {
        if (CharacterView.GetLockstepGameState() != GameState.Running)
            return;
        var kills = TeamStats.Of(LockstepGame.Frame!, team).kills;
        if (kills != killCounter.CurrentValue)
            killCounter.SetCurrentValue(kills);
    }
}
