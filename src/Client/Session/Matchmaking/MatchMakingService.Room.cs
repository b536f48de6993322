using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// The relay room: entering it, taking a side, and waiting until the humans and the bots that the master has chosen add up.
public sealed partial class MatchMakingService
{
    private const float GroupReadSeconds = 10;
    private const float WaitForOthersSeconds = 2;
    private const float EnterGameSeconds = 8;

    /// <summary>Each step has its own time limit, but two of them can take turns: a master whose bots are refused names them again.</summary>
    private const float LongestInRoomSeconds = 60;

    /// <summary>Leads a spectator into a match. An id that comes before the service is enabled is kept until then.</summary>
    public void MatchForSpectator(string matchId)
    {
        SpectatorMatchId = matchId;
        if (!isEnabled || !IsSpectating || _run.IsOver)
            return;
        var notice = Relay.InRoom
            ? new SuccessMessageData { Title = "Joining...", Body = "The player is entering a game..." }
            : new SuccessMessageData { Title = "Connecting...", Body = "The player is entering a room..." };
        EndRun();
        _run = new() { IsSpectator = true, SecondsInRoom = WaitForOthersSeconds };
        Enter(RozarozirState.ConnectToRelay, RelayTimeout);
        Publish(NotifyType.CurrentState, UiMatchStates.JoiningMatchRoom);
        WhenInLobby(() =>
        {
            notice.CloseCallback = () => _run.Notice = null;
            _run.Notice = MessageManager.ShowMessage(MessageType.Success, notice);
            // A spectator never creates the room, as this client would become the master of a match that it knows nothing about.
            Relay.JoinRoom(RelayUtils.GetCasualLobbyName(matchId));
        });
    }

    private void EnterPrivateRoom(string playerId)
    {
        // The random ending tells a player's private matches apart, in the replays and in the history.
        var matchId = $"{MatchRecords.PrivatePrefix}{playerId}_{Guid.NewGuid().ToString()[..8]}";
        (_run.GameId, _run.Team, _run.SecondsInRoom) = (matchId, RelayTeam.Red, WaitForOthersSeconds);
        _run.Expected[playerId] = RelayTeam.Red;
        Enter(RozarozirState.ConnectToRelay, RelayTimeout);
        Publish(NotifyType.CurrentState, UiMatchStates.StartGame);
        LoadingScreen.Show(null);
        JoinRoom(matchId);
    }

    private void EnterGameRoom(DataSnapshot groupIds)
    {
        _run.Team = TeamOf(_run.GroupKey);
        Enter(RozarozirState.ConnectToRelay, RelayTimeout);
        Publish(NotifyType.CurrentState, UiMatchStates.JoiningMatchRoom);
        _run.Joining = MenuRelayManager.StartRoutine(ReadGroupsAndJoin(groupIds));
    }

    private static RelayTeam TeamOf(string? groupKey) => groupKey == MatchRecords.GameCreator ? RelayTeam.Red : RelayTeam.Blue;

    // Every client reads the bots too, since any of them may turn out to be the master.
    private IEnumerator ReadGroupsAndJoin(DataSnapshot groupIds)
    {
        var run = _run;
        var unread = groupIds.ChildrenCount;
        foreach (var child in groupIds.Children)
            Database.Group($"{child.Value}").GetValue(group => Gather(group, TeamOf(child.Key)), _ => unread--);
        var deadline = Clock.Now + GroupReadSeconds;
        yield return Wait.Until(() => unread == 0 || Clock.Now > deadline);
        JoinRoom(run.GameId!);

        void Gather(DataSnapshot group, RelayTeam team)
        {
            unread--;
            foreach (var member in group.Child(MatchRecords.Members).Children)
                run.Expected[$"{member.Value}"] = team;
            foreach (var bot in BotsOf(group))
            {
                bot.Team = team;
                run.GatheredBots.Add(bot);
            }
        }
    }

    private void JoinRoom(string matchId)
    {
        Log.Information($"Match Ready Joining Room fired for {matchId}");
        EnsureSkin();
        WhenInLobby(() =>
        {
            var roomName = RelayUtils.GetCasualLobbyName(matchId);
            Relay.SetPlayerProperties(new() { [PlayerKeys.Skin] = Screen?.ApprovedSkinId });
            Log.Information($"Joining Room {roomName} fired for {matchId}");
            Relay.JoinOrCreateRoom(roomName, RoomOptions, _run.Expected.Keys);
            RealtimeDatabaseService.ReceivedMatchId(matchId);
        });
    }

    private void WhenInLobby(Action enterRoom)
    {
        var run = _run;
        if (Relay.InRoom)
            RelayUtils.DisconnectAndReConnectToRelay(null, Proceed);
        else
            RelayUtils.ConnectToRelay(null, Proceed);

        void Proceed()
        {
            if (run.IsOver || run != _run)
                return;
            RelayUtils.SetDefaultPlayerProperties(run.IsSpectator);
            enterRoom();
        }
    }

    private void OnJoinedRoom()
    {
        if (State != RozarozirState.ConnectToRelay)
            return;
        _run.IsInRoom = true;
        Relay.SetPlayerProperties(new() { [PlayerKeys.Team] = (int)_run.Team });
        Relay.SetTeam(_run.Team);
        Enter(State, RelayTimeout);
    }

    private void StepRoom(RelayRoom room)
    {
        _run.SecondsInRoom += Clock.FrameTime;
        // The match has begun without this player, who came too late to get a seat in it, or nothing lets it begin.
        if (Relay.Match is not null && !CanStart(room) || _run.SecondsInRoom > LongestInRoomSeconds)
            ResetBattleTimer.InvokeEarly();
        else if (State == RozarozirState.ConnectToRelay)
            StepJoinedRoom();
        else if (State == RozarozirState.EnterGame)
            StepEnterGame(room);
        else
            StepDroppedPlayer(room);
    }

    private void StepJoinedRoom()
    {
        if (_run.SecondsInRoom < WaitForOthersSeconds)
            return;
        LoadingScreen.Show(null);
        if (Relay.IsMasterClient && !IsSpectating)
            BuildBots(_run.GatheredBots, ExpectedOn(RelayTeam.Red), ExpectedOn(RelayTeam.Blue), Math.Max(1, _run.Expected.Count));
        Publish(NotifyType.Publish, UiMatchStates.ReadyForGame);
        Screen?.ReadyForGame();
        Enter(RozarozirState.EnterGame, RelayTimeout);
    }

    private int ExpectedOn(RelayTeam team) => _run.Expected.Values.Count(expected => expected == team);

    private void StepEnterGame(RelayRoom room)
    {
        var isFilled = room.CustomProperties.ContainsKey(RoomKeys.BotPlayers);
        if (isFilled)
            _run.SecondsEntering += Clock.FrameTime;
        if (CanStart(room))
        {
            Enter(RozarozirState.Complete, RelayTimeout);
            EndRun();
            Screen?.StartGame();
        }
        else if (isFilled ? _run.SecondsEntering >= EnterGameSeconds && !BotsFitHumans(room) : Relay.IsMasterClient)
            Enter(RozarozirState.DroppedPlayer, RelayTimeout);
    }

    // While the master's list of bots is on its way, the match can't start: the server may still correct it. A match that runs
    // already can be entered even if players have left it, but only by spectators and by those with a seat in it.
    private bool CanStart(RelayRoom room) => Relay.Match is { } match
        ? IsSpectating || match.Actors.Contains(Relay.LocalPlayer.ActorNumber)
        : BotsFitHumans(room) && !room.IsChanging && room.Competitors().All(static player => player.CustomProperties.ContainsKey(PlayerKeys.IsReady));

    private static bool BotsFitHumans(RelayRoom room) =>
        room.TryGetProperty(RoomKeys.ExpectedUserCount, out int expected) && expected == room.Competitors().Count();

    // Whether this client is the master is checked in every frame, as the player who dropped out may have been the master.
    private void StepDroppedPlayer(RelayRoom room)
    {
        if (Relay is { IsMasterClient: true, Match: null } && !BotsFitHumans(room))
        {
            var bots = room.TryGetProperty(RoomKeys.BotPlayers, out string? json) ? MockRelayPlayer.ReadList(json) : _run.GatheredBots;
            var red = room.Competitors().Count(static player => player.Team == RelayTeam.Red);
            var all = room.Competitors().Count();
            BuildBots(bots, red, all - red, all);
        }
        if (CanStart(room) || Relay.Match is null && BotsFitHumans(room))
            Enter(RozarozirState.EnterGame, RelayTimeout);
    }

    private void OnPlayerDisconnected(RelayPlayer player)
    {
        if (!_run.IsInRoom || _run.IsOver || player.CustomProperties.GetValueOrDefault(PlayerKeys.Spectator) is true)
            return;
        Log.Warning($"Player {player.Nickname} Disconnected From Relay");
        _run.Expected.Remove(player.UserId);
        Enter(State == RozarozirState.EnterGame ? RozarozirState.DroppedPlayer : State, RelayTimeout);
    }

    private void OnConnectionFailed(DisconnectCause cause) => Report($"Connection To Relay Failed. Cause: {cause}", ErrorEventType.Disconnected);

    private void OnDisconnected() => Report("Disconnected From Relay", ErrorEventType.Disconnected);

    private void OnJoinRoomFailed(int code, string message)
    {
        Report("Join Relay Room Failed : Casual", ErrorEventType.MatchFailedConnection);
        ResetBattleTimer.InvokeEarly();
    }

    private void Report(string problem, ErrorEventType kind)
    {
        Log.Error(problem);
        PublishToPlayer.Invoke(NotifyType.Publish, new PublishErrorEvent(kind));
    }

    private void OnRoomPropertiesChanged(PropertyTable changes) => PublishRoomPropertiesToPlayer.Invoke(NotifyType.Publish, changes);
}
