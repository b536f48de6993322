using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// A group that is a squad waits for its own members, and its leader decides when and against whom it plays.
public sealed partial class MatchMakingService
{
    private const int InviteLabels = MaxTeamSize - 1;

    /// <summary>Looks for opponents without waiting for more team mates.</summary>
    public void MatchmakeSquad()
    {
        if (IsEnabledFor(nameof(MatchmakeSquad)))
            CloseSquad(MatchRecords.CloseGroupCounter);
    }

    /// <summary>Plays against bots without waiting for anybody.</summary>
    public void VsBots()
    {
        if (!IsEnabledFor(nameof(VsBots)))
            return;
        _run.SkipsGameMatching = true;
        CloseSquad(MatchRecords.VersusBotsCounter);
    }

    /// <summary>Lets strangers take the squad's free seats.</summary>
    public void OpenSquadRoom()
    {
        _run.Group?.Child(MatchRecords.PlayerCount).SetValue(GroupSize - 2);
        EndSquadMode();
    }

    private int GroupSize => _run.GroupState?.Child(MatchRecords.Members).ChildrenCount ?? 0;

    private bool HasJoined(string seat) => _run.GroupState?.Child(MatchRecords.Joined).Child(seat).Value is true;

    private void CloseSquad(int counter)
    {
        WriteGroupCounter(counter);
        _run.GroupSeconds = MatchRecords.CloseGroupCounter;
        EndSquadMode();
    }

    private void EndSquadMode()
    {
        _run.Group?.Child(MatchRecords.IsSquad).SetValue(false);
        _run.IsSquadMode = false;
    }

    private void StepSquad()
    {
        if (!SquadService.InSquad || SquadService.SquadID != _run.GroupId)
        {
            Log.Error("squad doesn't match group...");
            return;
        }
        Screen?.SetStatusText("Waiting for squad members to connect to room...");
        var missing = _run.GroupState!.Child(MatchRecords.Members).Children.Select(static member => member.Key).Where(seat => !HasJoined(seat)).ToList();
        for (var label = 0; label < InviteLabels; label++)
        {
            var isJoining = missing.Exists(seat => seat != _run.Seat && (seat == SquadReference.INDEX_TO_PATH[1] ? 0 : 1) == label);
            Screen?.SetInviteLabel(label, isJoining ? "Joining..." : "");
        }
        if (GroupSize == 0)
            Log.Error("no backendids");
        else if (missing.Count == 0 && _run.IsRoomCreator)
        {
            Screen?.SetStatusText("Enter matchmaking...");
            OpenSquadRoom();
        }
    }
}
