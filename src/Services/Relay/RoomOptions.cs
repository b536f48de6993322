namespace Thornmaw.Services;

/// <summary>How a room is made.</summary>
public sealed class RoomOptions
{
    /// <summary>Listed in its lobby.</summary>
    public bool IsVisible { get; set; } = true;

    public bool IsOpen { get; set; } = true;

    /// <summary>0 is no limit.</summary>
    public int MaxPlayers { get; set; }

    /// <summary>How long, in milliseconds, a player who dropped out may come back to its seat.</summary>
    public int PlayerTtl { get; set; }

    public bool PublishUserId { get; set; }
    public PropertyTable CustomRoomProperties { get; set; } = [];

    /// <summary>Which properties a lobby's list shows.</summary>
    public string[] CustomRoomPropertiesForLobby { get; set; } = [];

    internal Dictionary<string, object?> ToValue() => new()
    {
        ["visible"] = IsVisible,
        ["open"] = IsOpen,
        ["max"] = MaxPlayers,
        ["ttl"] = PlayerTtl,
        ["publish"] = PublishUserId,
        ["properties"] = CustomRoomProperties,
        ["listed"] = CustomRoomPropertiesForLobby.ToList<object?>(),
    };

    internal static RoomOptions FromValue(object? value)
    {
        if (value is not Dictionary<string, object?> map)
            return new();
        return new()
        {
            IsVisible = map.GetValueOrDefault("visible") as bool? ?? true,
            IsOpen = map.GetValueOrDefault("open") as bool? ?? true,
            MaxPlayers = Math.Clamp(map.GetValueOrDefault("max") as int? ?? 0, 0, 64),
            PlayerTtl = Math.Clamp(map.GetValueOrDefault("ttl") as int? ?? 0, 0, 600_000),
            PublishUserId = map.GetValueOrDefault("publish") as bool? ?? false,
            CustomRoomProperties = PropertyTable.From(map.GetValueOrDefault("properties")),
            CustomRoomPropertiesForLobby = [.. (map.GetValueOrDefault("listed") as List<object?> ?? []).OfType<string>()],
        };
    }
}
