using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The player's friends, as the account has last heard of them.</summary>
public sealed class FriendsPlayerList : AbstractPlayerList
{
    public override Promise<List<PlayerProfile>?> GetPlayerProfiles() =>
        Promise<List<PlayerProfile>?>.Resolved([.. PlayerAccountData.Friends.Select(static friend => friend.Profile)]);
}

/// <summary>The people whom the player has last met in matches.</summary>
public sealed class RecentPlayerList : AbstractPlayerList
{
    private const int MostPlayers = 10;

    public override Promise<List<PlayerProfile>?> GetPlayerProfiles() => PromiseCloudScript.GetPlayerProfiles(
        (PlayerAccountData.MatchHistory ?? []).Reverse()
            .SelectMany(static match => match.BlueStats.Concat(match.RedStats))
            .Select(static seat => seat?.BackendId ?? "")
            .Where(id => id is not ("" or Stats.BotId) && id != PlayerAccountData.BackendId)
            .Distinct()
            .Take(MostPlayers));
}

/// <summary>There are no clans: this list is always empty.</summary>
public sealed class ClanPlayerList : AbstractPlayerList
{
    public override Promise<List<PlayerProfile>?> GetPlayerProfiles() => Promise<List<PlayerProfile>?>.Resolved(null);
}

/// <summary>The game gets no friends from social networks: this list is always empty.</summary>
public sealed class FacebookPlayerList : AbstractPlayerList
{
    public override Promise<List<PlayerProfile>?> GetPlayerProfiles() => Promise<List<PlayerProfile>?>.Resolved(null);
}
