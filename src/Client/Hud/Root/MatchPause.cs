using Thornmaw.Engine;
using Thornmaw.Lockstep;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Asks whether the player wants to leave the match. One that runs on this machine alone waits for the answer.</summary>
public sealed class MatchPause : Behaviour
{
    public SceneObject question = null!;

    /// <summary>Chosen at first, so that a second careless press costs nothing.</summary>
    public Selectable resume = null!;

    /// <summary>What the hero is played with; deaf while the question is open.</summary>
    public CanvasGroup? controls;

    public MiniMapCameraTap? map;
    public DiscreteTargetUIManager? picker;

    /// <summary>Wired to the key and the buttons. Whatever else is open closes first.</summary>
    public void Toggle()
    {
        if (map is { IsMapOpen: true })
            map.CloseMinimap();
        else if (picker is { Host: not null })
            picker.SignalCloseHost();
        else if (question.ActiveSelf || CharacterView.GetLockstepGameState() is GameState.Intro or GameState.Running)
            Show(!question.ActiveSelf);
    }

    protected override void OnDisabled() => Clock.Scale = 1;

    private void Show(bool isOpen)
    {
        question.SetActive(isOpen);
        Clock.Scale = isOpen && LockstepGame.RuntimeConfig?.GameMode == GameMode.Local ? 0 : 1;
        if (controls != null)
            controls.Interactable = !isOpen;
        if (isOpen)
            KeyChoice.Begin(resume);
        else
            KeyChoice.End();
    }
}
