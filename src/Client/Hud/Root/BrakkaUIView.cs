using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The parts of the HUD that its root shows, hides and listens to.</summary>
public sealed class BrakkaUIView : WindowView
{
    /// <summary>Shown while the player's hero is alive.</summary>
    public CanvasGroup AliveUI = null!;

    public CanvasGroup DeadUI = null!;
    public CanvasGroup Victory = null!;

    /// <summary>Names the winner to those who only watch.</summary>
    public Text VictoryWord = null!;

    public CanvasGroup Defeat = null!;
    public CanvasGroup ConnectionFailedCanvas = null!;

    /// <summary>Says what happens to the match while the player waits, or after leaving for the menu.</summary>
    public Text ConnectionFailedText = null!;

    public ScoreboardManager scoreboardManager = null!;
    public MatchRoom room = null!;

    public Button SaveReplayButton = null!;
    public Button EndGameButton = null!;
    public Button PauseButton = null!;
    public Button ConnectionFailedButton = null!;
    public Button TopDownCamButton = null!;
    public Button TopDownCancelCamButton = null!;
    public Button ToggleFogOnButton = null!;
    public Button ToggleFogOffButton = null!;

    public EngineEvent OnMenuKey { get; } = new();

    /// <summary>The menu key closes these first, if they are open.</summary>
    public MiniMapCameraTap map = null!;

    public DiscreteTargetUIManager? picker;

    /// <summary>For those who have hardly played.</summary>
    public SceneObject? WalkingHint;

    /// <summary>The figures of the simulation, for developers.</summary>
    public SceneObject LockstepStats = null!;

    public SceneObject[] SpectatorObjects = [];
    public SceneObject[] GameplayOnlyObjects = [];
    public SceneObject[] TopDownOnlyObjects = [];
    public SceneObject[] TopDownOffObjects = [];
    public SceneObject[] DevOnlyUI = [];

    /// <summary>Wired to the key.</summary>
    public void PressMenuKey() => OnMenuKey.Invoke();

    /// <summary>Wired to the developers' button.</summary>
    public void ToggleLockstepStats() => BrakkaUIMediator.ToggleLockstepStatsUI.Invoke(!LockstepStats.ActiveSelf);
}
