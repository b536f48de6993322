using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>A player in a list: who they are, what can be done with them, and what to call when a button does it.</summary>
public sealed class BrakkaPlayerUIContract
{
    public required PlayerProfile profile;
    public required PlayerReference playerReference;

    /// <summary>Only in the list of a squad.</summary>
    public SquadReference? squadReference;

    /// <summary>Fetched when the player's profile is first opened.</summary>
    public FetchUserInfoResult? UserInfo;

    public bool isFriend;
    public bool isFriendable;
    public bool isInvitable;
    public bool isKickable;
    public int elo;
    public int tier;

    /// <summary>Title and badge of <see cref="tier"/>.</summary>
    public TierTable? tierRow;

    public Action<BrakkaPlayerUIContract>? OnClickProfile;
    public Action<BrakkaPlayerUIContract>? OnClickInvite;
    public Action<BrakkaPlayerUIContract>? OnClickAddFriend;
    public Action<BrakkaPlayerUIContract>? OnClickKickPlayer;

    public int Level => UserInfo?.Level ?? 0;

    /// <summary>Online, and neither in a match nor in a squad.</summary>
    public bool IsFree => playerReference is { State: PlayerOnlineState.Online, InSquad: false };
}

/// <summary>What all screens with lists of players have in common.</summary>
public static class BrakkaPlayerUIContractExt
{
    /// <inheritdoc cref="PlayerAccountData.GetPublicName"/>
    public static string GetUsername(this PlayerProfile? profile) => PlayerAccountData.GetPublicName(profile?.DisplayName ?? "");

    public static void InviteIfFree(this ISquadLeaderService squad, BrakkaPlayerUIContract player)
    {
        if (player.IsFree)
            squad.InvitePlayer(player.profile.PlayerId);
        else
            Log.Information(player.playerReference.State.HasFlag(PlayerOnlineState.Online) ? "Friend not ready or in game(return)" : "Friend offline");
    }
}
