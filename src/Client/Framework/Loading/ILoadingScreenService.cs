using Thornmaw.Simulation;
using Vexil.extensions.injector;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The screen that covers everything while a match loads.</summary>
public interface ILoadingScreen
{
    /// <summary>Shows the screen, with the players of a match if one is given.</summary>
    void Show(RuntimeConfig? config);

    void Hide();

    void SetPlayers(RuntimeConfig config);

    void SetPlayerReady(int player);

    void SetTipText(string message);

    void SetOverallProgress(float progress);

    void SetOverallProgressBarMax(float max);
}

/// <summary>Makes the loading screen available by injection.</summary>
public interface ILoadingScreenService : ILoadingScreen;

/// <inheritdoc cref="ILoadingScreenService"/>
public sealed class LoadingScreenService : ILoadingScreenService
{
    [Inject] public ILoadingScreen LoadingScreen { get; set; } = null!;

    public void Show(RuntimeConfig? config) => LoadingScreen.Show(config);

    public void Hide() => LoadingScreen.Hide();

    public void SetPlayers(RuntimeConfig config) => LoadingScreen.SetPlayers(config);

    public void SetPlayerReady(int player) => LoadingScreen.SetPlayerReady(player);

    public void SetTipText(string message) => LoadingScreen.SetTipText(message);

    public void SetOverallProgress(float progress) => LoadingScreen.SetOverallProgress(progress);

    public void SetOverallProgressBarMax(float max) => LoadingScreen.SetOverallProgressBarMax(max);
}

/// <summary>Base of the loading screen that stands below the boot root.</summary>
public abstract class LoadingScreenClass : View, ILoadingScreen
{
    public abstract void Show(RuntimeConfig? config);

    public abstract void Hide();

    public abstract void SetPlayers(RuntimeConfig config);

    public abstract void SetPlayerReady(int player);

    public abstract void SetTipText(string message);

    public abstract void SetOverallProgress(float progress);

    public abstract void SetOverallProgressBarMax(float max);
}
