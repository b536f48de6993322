using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Shows objects of the scene only to one team, or only to those who watch.</summary>
public sealed class LockstepTeamSceneObjectFilter : LockstepCallbacks
{
    public SceneObject[] BlueTeamObjects = [];
    public SceneObject[] RedTeamObjects = [];
    public SceneObject[] NoneTeamObjects = [];

    public override void OnGameStart() => FilterTeamObjects();

    public void FilterTeamObjects()
    {
        var team = ViewHelper.GetLocalRuntimePlayer()?.Team ?? Team.None;
        Show(BlueTeamObjects, team == Team.Blue);
        Show(RedTeamObjects, team == Team.Red);
        Show(NoneTeamObjects, team == Team.None);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (LockstepGame.Running)
            FilterTeamObjects();
    }

    private static void Show(SceneObject[] objects, bool shown)
    {
        foreach (var candidate in objects)
            candidate.OrNothing()?.SetActive(shown);
    }
}
