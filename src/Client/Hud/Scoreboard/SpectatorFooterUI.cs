using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Sums up both teams for a watcher who looks at the whole arena from above.</summary>
public sealed class SpectatorFooterUI : Behaviour
{
    public CanvasGroup UIParentCanvas = null!;
    public TeamStatsUI redTeamStatsUI = new();
    public TeamStatsUI blueTeamStatsUI = new();

    private bool isActive;

    public static BrakkaAction<bool> Show { get; } = new();

    public void ShowUI(bool shown) => (isActive, UIParentCanvas.Alpha) = (shown, shown ? 1 : 0);

    protected override void OnCreated() => Listen(Show, ShowUI, Until.Destroyed);

    protected override void OnFrame()
    {
        if (!isActive || LockstepGame.Frame is not { } frame)
            return;
        redTeamStatsUI.Show(TeamStats.Of(frame, Team.Red));
        blueTeamStatsUI.Show(TeamStats.Of(frame, Team.Blue));
    }
}
