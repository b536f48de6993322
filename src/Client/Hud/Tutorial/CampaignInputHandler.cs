using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Tells the script of a mission that the player has read a text, and locks the controls until then.</summary>
public sealed class CampaignInputHandler : InputHandlerBase
{
    /// <summary>What the player presses to go on. It appears late: on a gamepad, the same button was just attacking.</summary>
    public SceneObject continueControl = null!;

    public float delaySeconds = 0.9f;

    private bool waitForContinue;
    private bool waitForAnyInput;
    private Routine? _showing;

    public void OnContinueInput()
    {
        if (waitForContinue)
            Continue();
    }

    public void OnAnyInput()
    {
        if (waitForAnyInput)
            Continue();
    }

    public override void ClearInput() => CampaignUILockCanvasGroupHandler.SetWaitInputLock(false);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Listen<EventOnWaitForContinue>(_ => BeginWait(ref waitForContinue));
        this.Listen<EventOnWaitForAnyInput>(_ => BeginWait(ref waitForAnyInput));
        // The mission may end before the text is read, as when the hero falls.
        this.Listen<EventCampaignFinished>(_ => EndWait());
    }

    // The open settings disable this control, which clears the lock. A text that still waits needs it again afterwards.
    protected override void OnCanvasGroupChanged()
    {
        base.OnCanvasGroupChanged();
        if (IsInteractable && (waitForContinue || waitForAnyInput))
            CampaignUILockCanvasGroupHandler.SetWaitInputLock(true);
    }

    private void BeginWait(ref bool flag)
    {
        flag = true;
        CampaignUILockCanvasGroupHandler.SetWaitInputLock(true);
        StopRoutine(_showing);
        _showing = Delay(delaySeconds, () => continueControl.SetActive(true));
    }

    private void Continue()
    {
        if (!IsInteractable)
            return;
        manager!.ContinueCampaignPressed();
        EndWait();
    }

    private void EndWait()
    {
        (waitForContinue, waitForAnyInput) = (false, false);
        StopRoutine(_showing);
        continueControl.SetActive(false);
        CampaignUILockCanvasGroupHandler.SetWaitInputLock(false);
    }
}
