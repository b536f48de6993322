namespace Thornmaw.Client;

// The host's side of replays.
public sealed partial class LockstepGame
{
    /// <summary>Whether this version can show the match again.</summary>
    public static bool ReplayValid(string matchId) => LockstepReplay.ReplayValid(matchId, BundleVersionCode.GetBundleVersion());

    /// <summary>Deletes what other versions have left in the earlier format.</summary>
    public static void ClearOlderReplays(string version) => EarlierReplay.DeleteAllBut(version);

    private void SaveGameReplay()
    {
        // Replays of earlier versions can't be watched, and the match history finds and deletes only those that it still lists.
        LockstepReplay.ClearOlderReplays(BundleVersionCode.GetBundleVersion());
        LockstepReplay.SaveReplay(StoredRoom.MatchId, Recording!.Seats, _config, _session.LocalPlayers.FirstOrDefault(-1));
        StoredRoom.Forget();
    }
}
