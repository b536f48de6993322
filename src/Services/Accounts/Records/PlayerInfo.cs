namespace Thornmaw.Services;

/// <summary>Which parts of a player's information to send.</summary>
public sealed class InfoRequestParameters
{
    public bool GetUserAccountInfo { get; set; }
    public bool GetPlayerProfile { get; set; }
    public bool GetPlayerStatistics { get; set; }
    public bool GetUserData { get; set; }
    public bool GetUserInventory { get; set; }
    public bool GetUserVirtualCurrency { get; set; }
    public bool GetTitleData { get; set; }
}

public sealed class CombinedInfoRequest
{
    /// <summary>The player that is asked about; null for the caller.</summary>
    public string? BackendId { get; set; }

    public InfoRequestParameters InfoRequestParameters { get; set; } = new();
}

/// <summary>The parts that were asked for; the others are missing.</summary>
public sealed class InfoResultPayload
{
    public AccountInfo? AccountInfo { get; set; }
    public PlayerProfile? PlayerProfile { get; set; }
    public List<StatisticValue>? PlayerStatistics { get; set; }
    public Dictionary<string, UserDataRecord>? UserData { get; set; }
    public List<ItemInstance>? UserInventory { get; set; }
    public Dictionary<string, int>? UserVirtualCurrency { get; set; }
    public Dictionary<string, string>? TitleData { get; set; }
}

public sealed class AccountInfo
{
    public string BackendId { get; set; } = "";
    public string? Email { get; set; }
    public DateTime Created { get; set; }
    public List<CredentialKind> Linked { get; set; } = [];
}

public sealed class PlayerProfile
{
    public string PlayerId { get; set; } = "";
    public string? DisplayName { get; set; }
    public DateTime? Created { get; set; }
    public List<string>? Locations { get; set; }
    public List<string>? Tags { get; set; }
    public List<StatisticValue>? Statistics { get; set; }
}

public sealed class ProfileConstraints
{
    public bool ShowCreated { get; set; }
    public bool ShowDisplayName { get; set; }
    public bool ShowLocations { get; set; }
    public bool ShowStatistics { get; set; }
    public bool ShowTags { get; set; }
}

public sealed class StatisticValue
{
    public string StatisticName { get; set; } = "";
    public int Value { get; set; }
}

public sealed class UserDataRecord
{
    public string Value { get; set; } = "";
}

public sealed class UserDataRequest
{
    public List<string>? Keys { get; set; }
    public string? BackendId { get; set; }
    public uint? IfChangedFromDataVersion { get; set; }
}

public sealed class UserDataResult
{
    public Dictionary<string, UserDataRecord> Data { get; set; } = [];
    public uint DataVersion { get; set; }
}

public sealed class UpdateUserDataRequest
{
    public Dictionary<string, string>? Data { get; set; }
    public List<string>? KeysToRemove { get; set; }
}

public sealed class UpdateUserDataResult
{
    public uint DataVersion { get; set; }
}

public sealed class DisplayNameRequest
{
    public string DisplayName { get; set; } = "";
}

public sealed class DisplayNameResult
{
    /// <summary>The name with the five digits that tell it from others.</summary>
    public string DisplayName { get; set; } = "";
}

public sealed class TitleDataRequest
{
    public List<string>? Keys { get; set; }
}

public sealed class TitleDataResult
{
    public Dictionary<string, string> Data { get; set; } = [];
}

public sealed class TitleNewsResult
{
    public List<TitleNewsItem> News { get; set; } = [];
}

public sealed class TitleNewsItem
{
    public string NewsId { get; set; } = "";
    public string Title { get; set; } = "";
    public DateTime Timestamp { get; set; }
    public string Body { get; set; } = "";

    /// <summary>Players who have played fewer matches than this don't see the promotion.</summary>
    public int MatchesNeeded { get; set; }

    /// <summary>Each player sees the promotion only once, not at every visit to the menu.</summary>
    public bool IsShownOnce { get; set; }
}

public sealed class PlayerEventRequest
{
    public string EventName { get; set; } = "";
    public Dictionary<string, object?>? Body { get; set; }

    /// <summary>When the event happened, by the player's clock; null for the time at which the server receives it.</summary>
    public DateTime? Timestamp { get; set; }
}

public sealed class PushRegistrationRequest
{
    public string DeviceToken { get; set; } = "";
    public bool SendPushNotificationConfirmation { get; set; }
    public string ConfirmationMessage { get; set; } = "";
}
