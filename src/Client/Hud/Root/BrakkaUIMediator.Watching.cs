using Thornmaw.Engine;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

// The tools of whoever watches a match or a replay: the view from above, and the fog.
public sealed partial class BrakkaUIMediator
{
    private bool fogOn = true;
    private Team lastLocalTeam;

    public void TopDownActivated(bool on)
    {
        View.TopDownCancelCamButton.SceneObject.SetActive(on);
        View.TopDownCamButton.SceneObject.SetActive(!on);
        SetAllActive(View.TopDownOffObjects, !on);
        SetAllActive(View.TopDownOnlyObjects, on);
        SpectatorFooterUI.Show.Invoke(on);
        CameraController.ActivateTopDownCamera.Invoke(on);
        HealthBarDrawer.OnTopDownActivated.Invoke(on);
        ObjectiveStatusDrawer.Disable.Invoke(on);
        DamageNumbersManager.Disable.Invoke(on);
        ForceFogAndVisionEnabled(!on && fogOn);
    }

    private void RegisterWatchersTools()
    {
        Listen(View.TopDownCamButton.OnClick, () => TopDownActivated(true), Until.Destroyed);
        Listen(View.TopDownCancelCamButton.OnClick, () => TopDownActivated(false), Until.Destroyed);
        Listen(ForceTopDownOff, () => TopDownActivated(false), Until.Destroyed);
        Listen(View.ToggleFogOnButton.OnClick, () => SwitchFog(true), Until.Destroyed);
        Listen(View.ToggleFogOffButton.OnClick, () => SwitchFog(false), Until.Destroyed);
        SetAllActive(View.SpectatorObjects, LockstepGame.WatchingMatch);
        if (LockstepGame.WatchingMatch)
            SetAllActive(View.GameplayOnlyObjects, false);
        SetAllActive(View.TopDownOnlyObjects, false);
    }

    private void SwitchFog(bool on)
    {
        fogOn = on;
        ForceFogAndVisionEnabled(on);
        View.ToggleFogOffButton.SceneObject.SetActive(on);
        View.ToggleFogOnButton.SceneObject.SetActive(!on);
    }

    /// <summary>Without fog the watcher is on no team and sees everything; with it, the team last followed comes back.</summary>
    private void ForceFogAndVisionEnabled(bool on)
    {
        FogOfWar.Enabled = on;
        FOWHelper.UpdateFOWAction.Invoke();
        if (ViewHelper.localTeam != Team.None)
            lastLocalTeam = ViewHelper.localTeam;
        ViewHelper.ChangeLocalTeam(on ? lastLocalTeam : Team.None);
    }
}
