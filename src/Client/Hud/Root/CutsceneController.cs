using Thornmaw.Engine;
using Thornmaw.Simulation;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>
/// The camera flights that open and close a match. Their camera is a child of the match's own, so that each flight fits every
/// map and hands over without a cut.
/// </summary>
public sealed class CutsceneController : Behaviour
{
    public Camera cutsceneCamera = null!;
    public Animator cutsceneCameraAnimator = null!;
    public string redTeamIntroTriggerName = "RedIntro";
    public string blueTeamIntroTriggerName = "BlueIntro";
    public string redTeamOutroTriggerName = "RedOutro";
    public string blueTeamOutroTriggerName = "BlueOutro";
    public string spectatorIntroTriggerName = "SpectatorIntro";

    /// <summary>Shown only during a flight.</summary>
    public SceneObject[] introOnlyObjects = [];

    /// <summary>Its argument is the player's team.</summary>
    public static BrakkaAction<Team> StartIntro { get; } = new();

    /// <summary>Its argument is the team that has lost.</summary>
    public static BrakkaAction<Team> StartOutro { get; } = new();

    protected override void OnEnabled()
    {
        Listen(StartIntro, Intro);
        Listen(StartOutro, Outro);
        this.Listen<EventOnGameStart>(GameStarted);
    }

    // Doesn't change the local team, which decides all team colours: Red's players would see them switch when play begins.
    private void Intro(Team team)
    {
        if (CharacterView.GetLockstepGameState() != GameState.Running)
            Fly(team == Team.Red ? redTeamIntroTriggerName : team == Team.Blue ? blueTeamIntroTriggerName : spectatorIntroTriggerName);
    }

    private void Outro(Team losingTeam) => Fly(losingTeam == Team.Red ? redTeamOutroTriggerName : losingTeam == Team.Blue ? blueTeamOutroTriggerName : null);

    private void GameStarted(EventOnGameStart start)
    {
        if (!LockstepGame.IsSpectator && ViewHelper.localTeam != Team.None)
            SetFog(Preferences.GetInt(FOWHelper.Preference) == 1);
        UseCutsceneCamera(false);
    }

    private void Fly(string? trigger)
    {
        SetFog(false);
        UseCutsceneCamera(true);
        if (trigger != null)
            cutsceneCameraAnimator.SetTrigger(Animator.Hash(trigger));
    }

    private void UseCutsceneCamera(bool used)
    {
        foreach (var one in introOnlyObjects)
            one.SetActive(used);
        cutsceneCamera.Enabled = used;
        if (CameraController.instance is { } match)
            match.GetCam().Enabled = !used;
    }

    private static void SetFog(bool on)
    {
        FogOfWar.Enabled = on;
        FOWHelper.UpdateFOWAction.Invoke();
    }
}
