namespace Thornmaw.Services;

/// <summary>The properties that a player carries into a relay room.</summary>
public static class PlayerKeys
{
    public const string Spectator = "Spectator";
    public const string SkinReady = "SkinReady";
    public const string Tier = "Tier";
    public const string Rating = "ELO";
    public const string BackendId = "BackendId";
    public const string EntityId = "EntityId";
    public const string UserId = "UserId";
    public const string Level = "Level";
    public const string Killstreak = "killstreak";

    /// <summary>Four numbers: the bought upgrades of speed, health, attack and armour.</summary>
    public const string Stats = "Stats";

    public const string Skin = "Skin";
    public const string Team = "Team";
    public const string IsReady = "IsReady";
}
