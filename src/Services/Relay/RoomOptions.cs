namespace Thornmaw.Services;

/// <summary>How a room is made.</summary>
public sealed class RoomOptions
{
    /// <summary>Six heroes and one watcher.</summary>
    public const int MatchSize = 7;

    private const int MatchTtlMilliseconds = 120_000;
    private const int LongestTtlMilliseconds = 600_000;

    /// <summary>Listed in its lobby.</summary>
    public bool IsVisible { get; set; } = true;

    public bool IsOpen { get; set; } = true;

    /// <summary>0 is as many as the server allows.</summary>
    public int MaxPlayers { get; set; }

    /// <summary>How long, in milliseconds, a player who dropped out may come back to its seat.</summary>
    public int PlayerTtl { get; set; }

    public bool PublishUserId { get; set; }
    public PropertyTable CustomRoomProperties { get; set; } = [];

    /// <summary>Which properties a lobby's list shows.</summary>
    public string[] CustomRoomPropertiesForLobby { get; set; } = [];

    internal RoomOptions WithinLimits()
    {
        if (Values.SizeOf(CustomRoomPropertiesForLobby) > Limits.EventBytes)
            throw new FormatException("Too many properties are listed for the lobby.");
        MaxPlayers = Math.Clamp(MaxPlayers, 0, Limits.RoomMembers);
        PlayerTtl = Math.Clamp(PlayerTtl, 0, LongestTtlMilliseconds);
        return this;
    }

    /// <summary>As matchmaking needs it, whatever the first player has asked for.</summary>
    internal void FitForMatch() =>
        (IsOpen, IsVisible, MaxPlayers, PlayerTtl, PublishUserId) = (true, false, MatchSize, MatchTtlMilliseconds, true);

    internal PropertyTable ListedProperties() => new(CustomRoomProperties.Where(pair => CustomRoomPropertiesForLobby.Contains(pair.Key)).ToDictionary());
}
