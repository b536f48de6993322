using Thornmaw.Engine;
using Thornmaw.Simulation;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

// What a screen's file can wire its controls to. Those of a squad's leader stay hidden, as no squad reaches this screen.
public sealed partial class PlayerMatchupStateView
{
    private const float MatchupSeconds = 7;

    public List<SceneObject> InviteButtons = [];
    public List<SceneObject> HideWhenReadiedAsSquadLeader = [];
    public List<SceneObject> ShowWhenReadiedAsSquadLeader = [];
    public SceneObject? InvitePanel;

    [Inject] public MatchMakingService MatchService { get; set; } = null!;
    [Inject] public ILoadingScreenService LoadingScreenService { get; set; } = null!;
    [Inject] public WindowManager WindowManager { get; set; } = null!;

    public void HideSquadUI()
    {
        foreach (var part in HideWhenReadiedAsSquadLeader)
            part.SetActive(true);
        foreach (var part in ShowWhenReadiedAsSquadLeader.Concat(InviteButtons))
            part.SetActive(false);
    }

    public void OpenSquadRoom() => EndSquadChoice(MatchService.OpenSquadRoom);

    public void MatchmakeSquad() => EndSquadChoice(MatchService.MatchmakeSquad);

    public void VsBots() => EndSquadChoice(MatchService.VsBots);

    public void LeaveGroup() => EndSquadChoice(MatchService.LeaveMatchmaking);

    public void OnCancelInviteButton() => InvitePanel?.SetActive(false);

    public Dictionary<string, object?> GetDebugData() => MatchService.GetDebugData();

    public void DefaultPendingState()
    {
        SetReadyButtonState(taken: false);
        SetProgressBar(1);
    }

    public void WaitingForGroupPlayers() => SetProgressBar(2);

    public void PopulateGroupBots() => SetProgressBar(3);

    public void LockoutUser()
    {
        SetReadyButtonState(taken: false);
        SetReadyState();
    }

    public void SetReadyState() => _readyButtonState = true;

    public void EndMatchMaking() => Reset(LockstepGame.IsSpectator);

    public void PlayerReady(int seat) => LoadingScreenService.SetPlayerReady(seat);

    public void AllPlayersReady(RuntimeConfig config) => Delay(MatchupSeconds, () => WindowManager.WindowHide("GameMatchup"));

    private void EndSquadChoice(Action choice)
    {
        HideSquadUI();
        choice();
    }
}
