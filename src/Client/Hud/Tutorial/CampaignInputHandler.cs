using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Tells the script of a mission that the player has read a text, and locks the controls until then.</summary>
public sealed class CampaignInputHandler : InputHandlerBase
{
    /// <summary>Holds whatever goes on. It comes late, because on a gamepad its button is the one that was attacking a moment ago.</summary>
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
        // The hero may fall before the text is read.
        this.Listen<EventCampaignFinished>(_ => EndWait());
    }

    // The settings switch this control off for a while; the text still waits when they close.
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
