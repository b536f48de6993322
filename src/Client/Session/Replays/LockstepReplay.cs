using Thornmaw.Engine;
using Thornmaw.Services;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>Keeps the replays of this machine: one file for each match, playable by the version that wrote it.</summary>
public static class LockstepReplay
{
    private const string Extension = ".rep";

    /// <summary>Twice as many as a server's history lists. An older one could no longer be opened.</summary>
    private const int MostReplays = 120;

    internal static string Folder => Path.Combine(Application.PersistentFolder, "Replays");

    /// <exception cref="IOException">The file could not be written.</exception>
    /// <exception cref="UnauthorizedAccessException">The file or its folder is write-protected.</exception>
    public static void SaveReplay(string matchId, IReadOnlyList<IReadOnlyList<byte[]?>> inputs, RuntimeConfig config, int ownSeat = -1)
    {
        var path = PathOf(matchId, Extension) ?? throw new IOException($"The match's id '{matchId}' is no file name.");
        var data = new ReplayData(config, ReplayAssets.Capture(), inputs, ownSeat);
        new ReplayFile(BundleVersionCode.GetBundleVersion(), ContentFingerprint.Current, data.Encode()).Write(path);
    }

    /// <summary>
    /// Whether the match can be watched. A file of another version never can, and is deleted. One that was played with other content
    /// waits for it: a host may have tried a rule for an evening.
    /// </summary>
    public static bool ReplayValid(string matchId, string version)
    {
        EarlierReplay.Delete(matchId);
        return PathOf(matchId, Extension) is { } path && File.Exists(path) && KeepIfCurrent(path, version);
    }

    /// <summary>
    /// Replaces the configuration with the recorded one, input included, and gives the assets their recorded values until
    /// <see cref="Unload"/>. Without a replay that this version can play, nothing changes and null is returned.
    /// </summary>
    public static ReplayData? LoadReplay(string matchId, ref RuntimeConfig config)
    {
        if (PathOf(matchId, Extension) is not { } path || !File.Exists(path))
        {
            Log.Error("Failed to get Replay Stream");
            return null;
        }
        var version = BundleVersionCode.GetBundleVersion();
        if (Read(path, file => file.WasWrittenBy(version) ? ReplayData.Decode(file.Data) : null) is not { } replay)
            return null;
        ReplayAssets.Apply(replay.Assets);
        var loaded = replay.Config;
        (loaded.CampaignData, loaded.isCampaignEnabled) = (config.CampaignData, config.isCampaignEnabled);
        (loaded.isAIEnabled, loaded.hasChallengeProgress, loaded.GameMode) = (config.isAIEnabled, config.hasChallengeProgress, config.GameMode);
        loaded.Replay = new DeterministicReplayProvider(replay.Inputs, replay.OwnSeat);
        config = loaded;
        return replay;
    }

    public static void Unload() => ReplayAssets.Restore();

    /// <summary>Deletes everything in the folder but the newest replays of that version.</summary>
    public static void ClearOlderReplays(string version)
    {
        var files = Directory.Exists(Folder) ? new DirectoryInfo(Folder).GetFiles() : [];
        foreach (var (newer, file) in files.OrderByDescending(static file => file.LastWriteTimeUtc).Index())
        {
            if (file.Extension != Extension || newer >= MostReplays || !ReplayFile.IsOf(version, file))
                file.Delete();
        }
    }

    /// <summary>Null for an id that is no safe file name. Ids may come from the clients of other players.</summary>
    internal static string? PathOf(string? matchId, string extension) =>
        string.IsNullOrEmpty(matchId) || matchId.Any(static letter => char.IsControl(letter) || "/\\:*?\"<>|".Contains(letter))
            ? null
            : Path.Combine(Folder, matchId + extension);

    private static bool KeepIfCurrent(string path, string version)
    {
        if (Read(path, static file => file) is not { } file)
            return false;
        if (file.Version != version)
            File.Delete(path);
        return file.WasWrittenBy(version);
    }

    private static T? Read<T>(string path, Func<ReplayFile, T?> take) where T : class
    {
        try
        {
            return take(ReplayFile.Read(path));
        }
        catch (Exception fault) when (NrbfReading.IsUnreadable(fault))
        {
            Log.Error($"The replay {path} can't be read: {fault.Message}");
            return null;
        }
    }
}
