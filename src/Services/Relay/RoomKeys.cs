namespace Thornmaw.Services;

/// <summary>The properties of a relay room that clients or the server read. After joining, only the master writes them.</summary>
public static class RoomKeys
{
    /// <summary>Number of humans on the red team.</summary>
    public const string Red = "red";

    /// <summary>Number of humans on the blue team.</summary>
    public const string Blue = "blue";

    public const string Rating = "C0";
    public const string Tier = "C1";
    public const string MapLevel = "MapLevel";
    public const string Seed = "Seed";
    public const string StartTime = "StartTime";

    /// <summary>Every bot of the match: its master names them, and the server draws their heroes.</summary>
    public const string BotPlayers = "BotPlayers";

    /// <summary>Number of humans that the bots were chosen for; watchers don't count.</summary>
    public const string ExpectedUserCount = "ExpectedUserCount";

    public const string Tutorial = "Tutorial";
}
