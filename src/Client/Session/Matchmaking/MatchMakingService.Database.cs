using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// The matcher's records of the player's entry, group and game, and the counters with which a group's creator answers them.
public sealed partial class MatchMakingService
{
    /// <summary>Seconds for which the counters run on after the wait is over.</summary>
    private const int CounterOverrun = 2;

    private const int DefaultGroupThreshold = 3;
    private const int DefaultGameThreshold = 5;

    /// <summary>Takes back the skin that the player has readied with.</summary>
    public void Unready()
    {
        if (_run.Seat is not { } seat)
            return;
        _run.WrittenSkin = null;
        _run.Group?.Child(MatchRecords.Skins).Child(seat).RemoveValue();
    }

    /// <summary>Tells the group the player's name and approved skin, unless it knows them.</summary>
    /// <returns>False while the player has no seat in a group; they are told as soon as there is one.</returns>
    public bool PublishChoice()
    {
        if (_run is not { Group: { } group, Seat: { } seat })
            return false;
        // A seat can change, when somebody ahead leaves the group.
        var name = PlayerAccountData.PublicName;
        if (_run.WrittenName != (seat, name))
        {
            _run.WrittenName = (seat, name);
            group.Child(MatchRecords.DisplayNames).Child(seat).SetValue(name);
        }
        if (Screen?.ApprovedSkinId is { } skin && _run.WrittenSkin != (seat, skin))
        {
            _run.WrittenSkin = (seat, skin);
            group.Child(MatchRecords.Skins).Child(seat).SetValue(skin);
        }
        return true;
    }

    private static List<MockRelayPlayer> BotsOf(DataSnapshot group) => MockRelayPlayer.ReadList(group.Child(MatchRecords.Bots).GetRawJsonValue());

    private void EnterMatchmaking(int gamesPlayed)
    {
        Mark("EnterMatchmaking811", "EnterMatchmaking", "EnterMatchmaking");
        if (PlayerAccountData.BackendId is not { Length: > 0 } playerId)
        {
            var problem = new ErrorMessageData { Title = "No Account Data", Body = "A problem occurred with player identity." };
            Mark("EnterMatchmaking816", problem.Title, problem.Body);
            MessageManager.ShowMessage(MessageType.Error, problem);
            return;
        }
        Mark("EnterMatchmakingEntry825", "Entry", "Entry");
        Enter(RozarozirState.Entry, MatchRecords.GroupWaitSeconds + 1);
        var entry = PushEntry();
        if (!SquadService.InSquad && TryEnterPrivateRoom(playerId, gamesPlayed))
            return;

        var regionKey = BackendAuthService.TitleId + MenuRelayManager.RegionKey;
        var squadId = SquadService.InSquad ? SquadService.SquadID : null;
        entry.SetRawJson(MatchRecords.EntryJson(playerId, squadId, regionKey));
        if (squadId is null)
            Mark("EnterMatchmakingEntry913", "!SquadService.InSquad", "if we not have a squad, submit it with our entry");
        else
        {
            Mark("EnterMatchmakingEntry902", "SquadService.InSquad", "if we have a squad, submit it with our entry");
            Log.Information($"squadId {squadId}");
            AssignToGroup(squadId);
        }
        Publish(NotifyType.CurrentState, squadId is null ? UiMatchStates.LookingForGroup : UiMatchStates.ConnectingToSquad);
        Mark("MatchMakerJoinedTicket", "RegionKey", regionKey);
    }

    private DatabaseReference PushEntry()
    {
        const string Present = "Not null";
        Mark("EnterMatchmakingEntry832", "_groupEntry", "we don't already have a group entry (from squad)");
        Mark("RealtimeDatabaseService", "RealtimeDatabaseService", Present);
        var entry = _run.Entry = Database.NewEntry();
        TelemetryService.WritePlayerEvent(
            "EnterMatchmakingEntry834", new Dictionary<string, object?> { ["_groupEntry"] = Present, ["TitleData"] = Present, ["SquadService"] = Present });
        entry.RemoveOnDisconnect();
        entry.ValueChanged += OnEntryChanged;
        return entry;
    }

    // Newcomers play their first matches alone among bots, and the next ones with other players against bots. A server for
    // friends sets both thresholds to 0, so that friends meet in their very first match.
    private bool TryEnterPrivateRoom(string playerId, int gamesPlayed)
    {
        var groupThreshold = TitleData.GroupMatchCountThreshold >= 0 ? TitleData.GroupMatchCountThreshold : DefaultGroupThreshold;
        var gameThreshold = TitleData.GameMatchCountThreshold >= 0 ? TitleData.GameMatchCountThreshold : DefaultGameThreshold;
        Mark("EnterMatchmakingEntry851", "!SquadService.InSquad", "if not in a squad, check for 'early player' matchmake skipping");
        Log.Information($"_gamesPlayedCount: {gamesPlayed} gameMatchThreshold: {gameThreshold} groupMatchThreshold: {groupThreshold}");
        if (gamesPlayed < groupThreshold)
        {
            Mark("EnterMatchmakingEntry858", "_gamesPlayedCount", "EARLY GAME, SKIP GROUPING UP AND MATCHMAKING....");
            EnterPrivateRoom(playerId);
            return true;
        }
        if (gamesPlayed < gameThreshold)
        {
            Mark("EnterMatchmakingEntry888", "_gamesPlayedCount", "EARLY-ISH GAME, SKIP MATCHMAKING");
            SquadLeaderService.CreateNewSquad(MaxTeamSize);
            _run.SkipsGameMatching = true;
        }
        return false;
    }

    private void Mark(string eventName, string key, string value) =>
        TelemetryService.WritePlayerEvent(eventName, new Dictionary<string, object?> { [key] = value });

    private void OnEntryChanged(DataSnapshot entry)
    {
        if (_run.Group is null && entry.Text(MatchRecords.GroupId) is { } groupId)
            AssignToGroup(groupId);
    }

    // The server drops the entry of a player who loses the connection, so the matcher will never answer it.
    private void OnLineCut()
    {
        if (State is >= RozarozirState.Entry and < RozarozirState.ConnectToRelay)
            ResetBattleTimer.InvokeEarly();
    }

    private void AssignToGroup(string groupId)
    {
        _run.GroupId = groupId;
        Enter(RozarozirState.HaveGroup, MatchRecords.GroupWaitSeconds + 1);
        _run.Group = Database.Group(groupId);
        _run.Group.ValueChanged += OnGroupChanged;
    }

    private void OnGroupChanged(DataSnapshot group)
    {
        _run.GroupState = group;
        _run.GroupBots = BotsOf(group);
        _run.Seat = group.Child(MatchRecords.Members).KeyOf(PlayerAccountData.BackendId);
        _run.IsSquadMode = group.Child(MatchRecords.IsSquad).Value is true;
        if (State == RozarozirState.HaveGroup && group.Child(MatchRecords.Counter).Value is long counter and >= 0)
        {
            // If the group's creator leaves, the player who takes over continues counting from here.
            _run.GroupSeconds = Math.Max(_run.GroupSeconds, counter);
            RoomTick.Invoke(NotifyType.Timer, MatchRecords.GroupWaitSeconds - (int)counter);
        }
        if (State <= RozarozirState.HaveGame && HasLostSkin(group))
            Screen!.ChooseAnotherSkin();
        PublishChoice();
        if (_run.IsSquadMode)
            Publish(NotifyType.CurrentState, UiMatchStates.InSquad);
        PublishToPlayer.Invoke(NotifyType.GroupListChange, new RoomStatePublishEvent(OtherMembers(group), _run.GroupBots));

        if (_run.GameEntry is not null || group.Text(MatchRecords.GameEntryId) is not { } gameEntryId)
            return;
        Enter(RozarozirState.HaveGameEntry, MatchRecords.GameWaitSeconds);
        Publish(NotifyType.CurrentState, UiMatchStates.LookingForMatchPlayers);
        _run.GameEntry = Database.GameEntry(gameEntryId);
        _run.GameEntry.ValueChanged += OnGameEntryChanged;
    }

    // Two players may choose a skin at the same moment: the earlier seat keeps it, and so does a bot, which can't choose again.
    private bool HasLostSkin(DataSnapshot group) => Screen?.ApprovedSkinId is { } skin && skin == GetCurrentSkinId()
        && (group.Child(MatchRecords.Skins).KeyOf(skin) != _run.Seat || _run.GroupBots.Exists(bot => bot.Skin == skin));

    private Dictionary<string, PlayerRoomState> OtherMembers(DataSnapshot group) =>
        group.Child(MatchRecords.Members).Children.Where(member => _run.Seat is not null && member.Key != _run.Seat).ToDictionary(
            member => member.Key,
            member => new PlayerRoomState(
                member.Value as string ?? "",
                member.Key,
                group.Child(MatchRecords.DisplayNames).Text(member.Key),
                group.Child(MatchRecords.Skins).Text(member.Key)));

    private void StepGroup()
    {
        if (_run.IsSquadMode)
        {
            StepSquad();
            return;
        }
        if (!_run.IsRoomCreator)
            return;
        _run.GroupSeconds = Math.Min(_run.GroupSeconds + Clock.FrameTime, MatchRecords.GroupWaitSeconds + CounterOverrun);
        WriteGroupCounter((int)_run.GroupSeconds);
    }

    private void WriteGroupCounter(int seconds)
    {
        if (seconds <= _run.WrittenGroupCounter)
            return;
        _run.WrittenGroupCounter = seconds;
        _run.Group?.Child(MatchRecords.Counter).SetValue(seconds);
    }

    private void OnGameEntryChanged(DataSnapshot entry)
    {
        if (State > RozarozirState.HaveGame || entry.Text(MatchRecords.GameId) is not { } gameId)
            return;
        _run.Game?.ValueChanged -= OnGameChanged;
        (_run.GameId, _run.GroupKey, _run.WrittenGameCounter) = (gameId, null, -1);
        Enter(RozarozirState.HaveGame, MatchRecords.GameWaitSeconds);
        _run.Game = Database.Game(gameId);
        _run.Game.ValueChanged += OnGameChanged;
    }

    private void OnGameChanged(DataSnapshot game)
    {
        if (State > RozarozirState.HaveGame)
            return;
        _run.GroupKey = game.Child(MatchRecords.GroupIds).KeyOf(_run.GroupId);
        if (_run.GroupKey is { } key && game.Child(MatchRecords.Counter).Child(key).Value is long counter and >= 0)
        {
            _run.GameSeconds = Math.Max(_run.GameSeconds, counter);
            RoomTick.Invoke(NotifyType.Timer, MatchRecords.GameWaitSeconds - (int)counter);
        }
        if (game.Child(MatchRecords.ReadyToBegin).Value is true)
            EnterGameRoom(game.Child(MatchRecords.GroupIds));
        else
            Publish(NotifyType.CurrentState, UiMatchStates.WaitingForMatchPlayers);
    }

    private void StepGame()
    {
        EnsureSkin();
        if (!_run.HasFiredHasGame)
        {
            _run.HasFiredHasGame = true;
            HasFoundGame.Invoke();
        }
        if (!_run.IsRoomCreator)
            return;
        // The bots are written first, because the matcher takes the group's first counter as the sign that they are there.
        if (!_run.HasWrittenGroupBots)
            PopulateGroupBots();
        _run.GameSeconds = Math.Min(_run.GameSeconds + Clock.FrameTime, MatchRecords.GameWaitSeconds + CounterOverrun);
        var seconds = _run.SkipsGameMatching ? MatchRecords.CloseGameCounter : (int)_run.GameSeconds;
        if (seconds == _run.WrittenGameCounter || _run.GroupKey is not { } key)
            return;
        _run.WrittenGameCounter = seconds;
        _run.Game!.Child(MatchRecords.Counter).Child(key).SetValue(seconds);
    }

    private void EnsureSkin()
    {
        if (Screen is not { ApprovedSkinId: null })
            return;
        Screen.ForceCharacterSelection();
        PublishChoice();
    }
}
