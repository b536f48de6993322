namespace Thornmaw.Services;

public sealed class FriendsRequest
{
    public bool IncludeFacebookFriends { get; set; }
    public bool IncludeSteamFriends { get; set; }
    public ProfileConstraints? ProfileConstraints { get; set; }
}

public sealed class FriendsResult
{
    public List<FriendInfo> Friends { get; set; } = [];
}

public sealed class FriendInfo
{
    public string FriendBackendId { get; set; } = "";
    public PlayerProfile Profile { get; set; } = new();
}

/// <summary>Names a player by id or by the whole display name.</summary>
public sealed class FriendRequest
{
    public string? FriendBackendId { get; set; }
    public string? FriendTitleDisplayName { get; set; }
}

public sealed class AddFriendResult
{
    public bool Created { get; set; }
}
