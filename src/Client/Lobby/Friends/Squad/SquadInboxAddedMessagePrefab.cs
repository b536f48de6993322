using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>The squads that have invited the player, and the service that takes the answer.</summary>
public sealed class SquadInboxAddedMessageData : MessageData
{
    public required ISquadInviteService inviteService;
    public IEnumerable<string> SquadIds = [];
}

/// <summary>Names the leader of the squad that has invited the player last, and asks for an answer.</summary>
public sealed class SquadInboxAddedMessagePrefab : MessagePrefab
{
    private const float WaitForLeaderSeconds = 2;

    private static readonly ProfileConstraints InviterNameConstraints = new() { ShowDisplayName = true };

    public Button AcceptButton = null!;
    public Button DeclineButton = null!;

    private SquadInboxAddedMessageData? data;

    [Inject] public IRealtimeDatabaseService RealtimeDatabaseService { get; set; } = null!;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        data = (SquadInboxAddedMessageData)messageData;
        PoolController.Activate(SceneObject);
        ShowButtons(false);
        data.Body = "Asking who has invited you...";
        base.SetData(data, CloseMessage);
        StartRoutine(FindInviter(data));
    }

    public override void ClearData()
    {
        data = null;
        base.ClearData();
    }

    private IEnumerator FindInviter(SquadInboxAddedMessageData invitation)
    {
        for (var deadline = Clock.Now + WaitForLeaderSeconds; Clock.Now <= deadline;)
        {
            if (invitation.SquadIds.Select(RealtimeDatabaseService.GetSquadReference).LastOrDefault(static squad => squad.SquadLeaderID != "") is { } squad)
            {
                PromiseCloudScript.GetPlayerProfiles([squad.SquadLeaderID], InviterNameConstraints)
                    .Done(profiles => DelayedSetData(invitation, squad, profiles?.FirstOrDefault()), _ => DelayedSetData(invitation, squad, null));
                yield break;
            }
            yield return null;
        }
        Back();
    }

    private void DelayedSetData(SquadInboxAddedMessageData invitation, SquadReference squad, PlayerProfile? inviter)
    {
        // The popup may have been closed meanwhile, and even be showing another invitation.
        if (data != invitation)
            return;
        MessageBody!.Value = $"{inviter.GetUsername()} has invited you to join a squad.";
        Listen(AcceptButton.OnClick, () => OnAccept(squad));
        Listen(DeclineButton.OnClick, () => OnReject(squad));
        ShowButtons(true);
    }

    private void OnAccept(SquadReference invitingSquad)
    {
        data!.inviteService.AcceptSquadInvite(invitingSquad.SquadID);
        Back();
    }

    private void OnReject(SquadReference invitingSquad)
    {
        data!.inviteService.RejectSquadInvite(invitingSquad.SquadID);
        Back();
    }

    private void ShowButtons(bool visible)
    {
        AcceptButton.SceneObject.SetActive(visible);
        DeclineButton.SceneObject.SetActive(visible);
    }
}
