using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>The server's tree of live data: presence, the season's lists and matchmaking.</summary>
public interface IRealtimeDatabaseService
{
    /// <summary>Resolves when the player is signed in and shown as online.</summary>
    Promise OnRealtimeDatabaseReady { get; }

    bool IsReady { get; }

    DatabaseReference RootReference { get; }

    /// <summary>Null until the service is ready.</summary>
    PlayerReference? LocalPlayerReference { get; }

    /// <summary>The player has chosen somebody to watch: the lobby opens its battle screen.</summary>
    BrakkaAction OnObservingStarted { get; }

    /// <summary>The watched player has entered the match of this id: matchmaking follows as a spectator.</summary>
    BrakkaAction<string> OnObservedMatchFound { get; }

    /// <summary>Runs an action in the next frame.</summary>
    void AddAction(Action? action);

    /// <summary>Any player's presence, kept up to date from the first call on.</summary>
    PlayerReference GetPlayerReference(string backendID);

    /// <summary>A squad's record, kept up to date from the first call on. Without an id, that of a new squad.</summary>
    SquadReference GetSquadReference(string? squadId);

    /// <summary>Forgets the granted pass rewards, once they have been shown.</summary>
    void ClearPlayerBattlePassRewards();

    /// <summary>Tells others which match the player is in; null or empty for none.</summary>
    void ReceivedMatchId(string? matchId);

    /// <summary>Follows another player into matches, for the rest of the run.</summary>
    void ObservePlayer(string backendId);
}
