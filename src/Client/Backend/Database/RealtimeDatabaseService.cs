using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows the player as online, and hands the season's lists to the account and title data whenever they change.</summary>
public sealed class RealtimeDatabaseService(DatabaseReference root) : IRealtimeDatabaseService
{
    private const string FakeLocalMatch = "Fake local match";

    private readonly Dictionary<string, PlayerReference> playerReferences = [];
    private readonly Dictionary<string, SquadReference> squadReferences = [];
    private readonly Queue<Action?> ActionQueue = [];
    private readonly DatabaseListeners _listeners = new();
    private readonly DatabaseListeners _seasonListeners = new();
    private int? _season;
    private DatabaseReference? _playerBattlePassRewards;
    private string _observingPlayerId = "";

    [Inject] public PlayerAccountData PlayerAccountData { get; set; } = null!;
    [Inject] public TitleData TitleData { get; set; } = null!;

    public Promise OnRealtimeDatabaseReady { get; } = new("Realtime database");
    public bool IsReady { get; private set; }
    public DatabaseReference RootReference { get; } = root;
    public PlayerReference? LocalPlayerReference { get; private set; }
    public BrakkaAction OnObservingStarted { get; } = new();
    public BrakkaAction<string> OnObservedMatchFound { get; } = new();

    public void AddAction(Action? action) => ActionQueue.Enqueue(action);

    /// <summary>Runs the actions that wait now; those that they add wait for the next call.</summary>
    public void RunActions()
    {
        for (var left = ActionQueue.Count; left > 0; left--)
        {
            if (ActionQueue.Dequeue() is { } action)
                Log.Guard(action);
        }
    }

    public PlayerReference GetPlayerReference(string backendID)
    {
        if (!playerReferences.TryGetValue(backendID, out var player))
            playerReferences[backendID] = player = new PlayerReference(this, backendID);
        return player;
    }

    public SquadReference GetSquadReference(string? squadId)
    {
        if (squadReferences.TryGetValue(squadId ?? "", out var squad))
            return squad;
        squad = string.IsNullOrEmpty(squadId) ? new SquadReference(this) : new SquadReference(this, squadId);
        return squadReferences[squad.SquadID] = squad;
    }

    public void ClearPlayerBattlePassRewards() => _playerBattlePassRewards?.RemoveValue();

    public void ReceivedMatchId(string? matchId) => LocalPlayerReference?.SetMatchID(string.IsNullOrEmpty(matchId) ? PlayerReference.NoMatch : matchId);

    public void AddActivity(int activityLevel) => RootReference.Child("ActivityEvents").Push().SetValue(activityLevel);

    public void ObservePlayer(string backendId)
    {
        if (_observingPlayerId.Length > 0)
        {
            Log.Error("already observing someone");
            return;
        }
        LockstepGame.IsSpectator = true;
        Log.Information("begin observing " + backendId);
        _listeners.OnValue(GetPlayerReference(backendId).MatchIDReference, OnObservedPlayerChanged);
        _observingPlayerId = backendId;
        OnObservingStarted.Invoke();
    }

    public void SetupEventListeners()
    {
        LockstepGame.IsSpectator = false;
        var player = LocalPlayerReference = GetPlayerReference(PlayerAccountData.BackendId!);
        RootReference.Child("GameEvents").Child(player.BackendId).RemoveOnDisconnect();
        PlayerAccountData.SetPlayerChallengesProgress(null);

        FollowSeason();
        _listeners.OnValue(RootReference.Child("Challenges"), ChallengesInfoChanged);
        _listeners.OnValue(RootReference.Child("BattlePassRewards"), BattleRewardsChanged);

        player.State = PlayerOnlineState.Online;
        player.MatchId = PlayerReference.NoMatch;
        player.CleanPlayerOnDisconnect();
        IsReady = true;
    }

    /// <summary>Listens to the player's progress in the season that runs now; a host may begin the next one while the game runs.</summary>
    public void FollowSeason()
    {
        if (LocalPlayerReference is not { } player || _season == TitleData.SeasonId)
            return;
        _season = TitleData.SeasonId;
        var season = player.GetPlayerSeasonReference(TitleData.SeasonId);
        _playerBattlePassRewards = season.RewardsReference;
        _seasonListeners.RemoveAll();
        _seasonListeners.OnValue(season.ChallengesReference, PlayerChallengesInfoChanged);
        _seasonListeners.OnChildChanged(season.ChallengesReference, OnPlayerChallengeProgressChanged);
        _seasonListeners.OnValue(season.RewardsReference, PlayerBattleRewardsChanged);
    }

    public void RemoveEventListeners()
    {
        IsReady = false;
        _listeners.RemoveAll();
        _seasonListeners.RemoveAll();
        (LocalPlayerReference, _playerBattlePassRewards, _season) = (null, null, null);
        foreach (var squad in squadReferences.Values)
            squad.Dispose();
        squadReferences.Clear();
        foreach (var player in playerReferences.Values)
            player.Dispose();
        playerReferences.Clear();
    }

    private void ChallengesInfoChanged(DataSnapshot list)
    {
        if (list.Exists)
            TitleData.SetChallenges(list.ReadAll(DatabaseEntry.ToChallenge));
    }

    private void BattleRewardsChanged(DataSnapshot list)
    {
        if (list.Exists)
            TitleData.SetBattlePassRewards(list.ReadAll(static entry => new BattlePassReward(entry)));
    }

    private void PlayerChallengesInfoChanged(DataSnapshot list) =>
        PlayerAccountData.SetPlayerChallengesProgress(list.ReadAll(DatabaseEntry.ToChallengeProgress));

    private void PlayerBattleRewardsChanged(DataSnapshot list) =>
        PlayerAccountData.SetPlayerBattlePassRewards(list.ReadAll(static entry => new BattlePassReward(entry)));

    private void OnPlayerChallengeProgressChanged(DataSnapshot entry)
    {
        if (int.TryParse(entry.Key, CultureInfo.InvariantCulture, out var index))
            PlayerAccountData.SetPlayerChallengesProgress(index, entry.Read(DatabaseEntry.ToChallengeProgress));
        else
            Log.Error($"Failed to parse Player Challenge Progress change. index value [{entry.Key}] could not be parse to index");
    }

    private void OnObservedPlayerChanged(DataSnapshot snapshot)
    {
        if (snapshot.Value is not string matchId || matchId is "" or PlayerReference.NoMatch)
            return;
        if (matchId != FakeLocalMatch)
        {
            OnObservedMatchFound.Invoke(matchId);
            return;
        }
        MessageManager.Instance?.ShowMessage(MessageType.Success,
            new SuccessMessageData { Title = "Can't join", Body = "The player you were observing went into a fake local match." });
    }
}
