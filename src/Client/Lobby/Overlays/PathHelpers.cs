using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>Shows a path of pointers, chosen by the number of battles played, a second after home has appeared.</summary>
public abstract class PathHelper : View
{
    private const float DelaySeconds = 1;

    [Inject] public PlayerAccountData playerAccountData { get; set; } = null!;

    public void Dismiss(SceneObject path) => DismissedTips.Add(DismissedTips.OccasionOf(playerAccountData), path);

    protected abstract SceneObject? PathAfter(int gamesPlayed);

    // The delay begins when home shows, not when the scene does, because the account may take a while to arrive.
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(LobbyScene.onMainMenu, () => Delay(DelaySeconds, ShowPath));
    }

    // A player who still saves for a first hero is shown the way to that instead.
    private void ShowPath()
    {
        if (!playerAccountData.IsSavingForFirstHero && PathAfter(playerAccountData.GamesPlayed) is { } path
            && !DismissedTips.Has(DismissedTips.OccasionOf(playerAccountData), path))
            path.SetActive(true);
    }
}

/// <summary>Has a path for each number of battles, or none.</summary>
public sealed class PathHelperManager : PathHelper
{
    public List<Transform?> paths = [];

    protected override SceneObject? PathAfter(int gamesPlayed) => paths.ElementAtOrDefault(gamesPlayed)?.SceneObject;
}

/// <summary>Has the one path that leads to the killstreaks.</summary>
public sealed class PathHelperKillStreak : PathHelper
{
    public int matchCount = 4;
    public SceneObject? path;

    protected override SceneObject? PathAfter(int gamesPlayed) => gamesPlayed == matchCount ? path : null;
}
