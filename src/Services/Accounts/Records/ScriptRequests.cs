namespace Thornmaw.Services;

/// <summary>Asks for what others may see of these players.</summary>
public sealed class ProfilesRequest
{
    public List<string> BackendIds { get; set; } = [];
    public ProfileConstraints? ProfileConstraints { get; set; }
}

/// <summary>Asks for a player's ranks and public data.</summary>
public sealed class UserInfoRequest
{
    public string UserBackendId { get; set; } = "";
}

/// <summary>Asks whether a promotion is for this player.</summary>
public sealed class PromotionRequest
{
    public string NewsId { get; set; } = "";
}

/// <summary>Says that a replay of a past match was saved.</summary>
public sealed class KeepMatchRequest
{
    public string MatchId { get; set; } = "";
}

public sealed class BattleChestRequest
{
    /// <summary>Opens the free chest of a level that the player has reached, instead of one that costs battle tokens.</summary>
    public bool autoReward { get; set; }
}

public sealed class MissionChestRequest
{
    /// <summary>The mission that was finished.</summary>
    public string GUID { get; set; } = "";
}

/// <summary>Asks for what a step of the tutorial gives. The server looks that up itself, by the step's id.</summary>
public sealed class TutorialRewardRequest
{
    public string Guid { get; set; } = "";
    public string ItemId { get; set; } = "";
    public int Amount { get; set; }

    /// <summary>"currency" or "item".</summary>
    public string ItemType { get; set; } = "";
}

public sealed class SpendCurrencyRequest
{
    public string VirtualCurrency { get; set; } = "";
    public int Amount { get; set; }

    /// <summary>What it was spent on.</summary>
    public object? Data { get; set; }
}
