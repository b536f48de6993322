namespace Thornmaw.Services;

/// <summary>The player's last matches, oldest first.</summary>
public sealed class SerilizableMatchHistory
{
    /// <summary>Null before the first match.</summary>
    public List<Match>? History;
}

/// <summary>A past match, as the server has noted it.</summary>
public sealed class Match
{
    public string matchID = "";
    public string skinID = "";

    /// <summary>Seconds since 1970.</summary>
    public double TimeStamp;

    /// <summary>1 Blue, 2 Red, anything else a tie.</summary>
    public int Winner;

    public int tier;

    /// <summary>The player has saved a replay of it, so it stays for longer.</summary>
    public bool HasReplay;

    public List<Stats> RedStats = [];
    public List<Stats> BlueStats = [];
}

/// <summary>One seat of a past match.</summary>
public sealed class Stats
{
    /// <summary>Stands for a bot in <see cref="BackendId"/>.</summary>
    public const string BotId = "-1";

    public string BackendId = "";
    public int Assists;
    public string Skin = "";
    public int Damage;
    public int DamageTaken;
    public int Deaths;
    public int Kills;
    public int Objectives;
    public string DisplayName = "";
    public int Level;
    public int ELO;
}
