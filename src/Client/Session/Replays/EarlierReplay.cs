using System.Formats.Nrbf;
using Thornmaw.Simulation;

namespace Thornmaw.Client;

/// <summary>The earlier format of replays, with four files for each match. The game only deletes them.</summary>
internal static class EarlierReplay
{
    private static readonly string[] Extensions = [".vrsn", ".input", ".config", ".db"];
    private static readonly string[] AssetLists = ["AllAbilities", "AllCharacters", "AllCamps", "AllKillstreaks", "AllSkins"];

    public static void Delete(string matchId)
    {
        foreach (var path in Extensions.Select(extension => LockstepReplay.PathOf(matchId, extension)).Where(File.Exists))
            File.Delete(path!);
    }

    public static void DeleteAllBut(string version)
    {
        foreach (var path in Directory.Exists(LockstepReplay.Folder) ? Directory.GetFiles(LockstepReplay.Folder, "*.vrsn") : [])
        {
            var matchId = Path.GetFileNameWithoutExtension(path);
            if (VersionOf(matchId) != version)
                Delete(matchId);
        }
    }

    public static RuntimeConfig SetUpRuntimeConfigReplay(string matchId)
    {
        var stored = Read(matchId, ".config").AsClass("RuntimeConfigStruct");
        return SerilizableRuntimeConfig.NumberHumans(new()
        {
            Players = [.. stored.GetList("Players").Select(ReadPlayer)],
            aiPlayers = [.. stored.GetList("AIPlayers").Select(ReadPlayer)],
            Map = new() { Guid = stored.GetString("MapDataGUID") },
            MapObjectivePointsData = new() { Guid = stored.GetString("MapObjectivesPointDataGUID") },
            CustomAIGameData = new() { Guid = stored.GetString("CustomAIDataGUID") },
            GameConfigData = new() { Guid = stored.GetString("GameConfigDataGUID") },
            Seed = stored.GetInt32("Seed"),
        });
    }

    public static DeterministicReplayProvider GetReplayFrames(string matchId) => new(ReplayData.ReadInputs(Read(matchId, ".input")));

    public static void SetUpLockstepDBReplay(string matchId)
    {
        var stored = Read(matchId, ".db").AsClass("LockstepDBSaveStruct");
        ReplayAssets.Apply(AssetLists.SelectMany(stored.GetList).Select(SerializedAssetObject.Read));
    }

    private static string? VersionOf(string matchId)
    {
        try
        {
            return Read(matchId, ".vrsn").AsText();
        }
        catch (Exception fault) when (NrbfReading.IsUnreadable(fault))
        {
            return null;
        }
    }

    private static SerializationRecord Read(string matchId, string extension) =>
        NrbfReading.Decode(File.ReadAllBytes(LockstepReplay.PathOf(matchId, extension) ?? throw new IOException($"'{matchId}' is no file name.")));

    private static RuntimePlayer ReadPlayer(SerializationRecord? record)
    {
        var player = record.AsClass("RuntimePlayerStruct");
        var boosts = player.GetSerializationRecord("ProfileStatBoostsStruct").AsClass("ProfileStatBoostsStruct");
        return new()
        {
            CharacterData = new() { Guid = player.GetString("CharacterDataGUID") },
            KillstreakData = new() { Guid = player.GetString("KillstreakDataGUID") },
            ProfileStatBoosts = SerilizableRuntimeConfig.ReadBoosts(boosts),
            Team = (Team)player.GetInt32("Team"),
            Username = player.GetString("Username"),
            ProfileLevel = player.GetInt32("ProfileLevel"),
        };
    }
}
