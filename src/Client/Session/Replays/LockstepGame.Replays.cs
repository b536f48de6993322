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
        // What an earlier version has left can't be watched, and may no longer have a row that would find that out.
        LockstepReplay.ClearOlderReplays(BundleVersionCode.GetBundleVersion());
        LockstepReplay.SaveReplay(StoredRoom.MatchId, Recording!.Seats, _config, _session.LocalPlayers.FirstOrDefault(-1));
        StoredRoom.Forget();
    }
}
