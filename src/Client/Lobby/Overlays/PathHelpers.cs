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

    // Not a second after the scene: the account may take longer than that.
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Listen(LobbyScene.onMainMenu, () => Delay(DelaySeconds, ShowPath));
    }

    // The way to the first new hero goes before.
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
