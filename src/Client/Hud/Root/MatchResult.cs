using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Says who has won when the match is over.</summary>
public sealed class MatchResult : Behaviour
{
    private const float TimeToSee = 1.3f;

    /// <summary>Whoever still hammers on a key must not miss the result by it.</summary>
    private const float TimeToRead = 1;

    public Text title = null!;

    /// <summary>Shown behind the title, and only then.</summary>
    public SceneObject victory = null!;

    public SceneObject defeat = null!;

    /// <summary>Everything that the match's end brings.</summary>
    public SceneObject screen = null!;

    public Selectable leave = null!;

    /// <summary>Wired to the buttons.</summary>
    public void Leave()
    {
        LockstepRunner.Current.OrNothing()?.Shutdown();
        LobbyScene.Return();
    }

    protected override void OnCreated() => BrakkaUIMediator.SetWinner.AddListener(Show);

    protected override void OnDestroyed() => BrakkaUIMediator.SetWinner.RemoveListener(Show);

    private void Show(bool isVictory, Team winner)
    {
        title.Value = isVictory ? "Victory" : LockstepGame.WatchingMatch ? $"{winner} team wins" : "Defeat";
        victory.SetActive(isVictory);
        defeat.SetActive(!isVictory);
        // First everybody sees how it ended.
        Delay(TimeToSee, Open);
    }

    private void Open()
    {
        screen.SetActive(true);
        // Sticks have walked so far; now they point.
        VirtualCursor.AllowInScene = true;
        Delay(TimeToRead, () => KeyChoice.Begin(leave));
    }
}
