using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

// The friend list. Every change reads the list again, so that the account data has it when the caller goes on.
public static partial class PromiseCloudScript
{
    private static readonly ProfileConstraints defaultFriendProfileConstraints = new()
    {
        ShowCreated = true,
        ShowDisplayName = true,
        ShowLocations = true,
        ShowStatistics = true,
        ShowTags = true,
    };

    public static Promise<IReadOnlyList<FriendInfo>> GetFriendList(
        ProfileConstraints? constraints = null, bool includeFacebookFriends = false, bool includeSteamFriends = false)
    {
        var friends = new Promise<IReadOnlyList<FriendInfo>>();
        Call<FriendsResult>("GetFriendsList", new FriendsRequest
        {
            IncludeFacebookFriends = includeFacebookFriends,
            IncludeSteamFriends = includeSteamFriends,
            ProfileConstraints = constraints ?? defaultFriendProfileConstraints,
        }).Announced(static result => OnFriendListUpdated.Invoke(result.Friends)).Done(result => friends.Resolve(result.Friends), failure =>
        {
            if (failure.Code() == ServiceError.SocialNetworkFailed)
            {
                ShowError("Facebook Issue", "Unable to get friends list from Facebook");
                friends.Reject(new InvalidOperationException("Unable to Get Facebook Players"));
                return;
            }
            Log.Error($"GetFriendList request responded with unhandled error:\n{failure.Report()}");
            friends.Reject(failure);
        });
        return friends;
    }

    /// <inheritdoc cref="AddFriend(FriendRequest)"/>
    public static Promise<bool> AddFriend(string backendId) => AddFriend(new FriendRequest { FriendBackendId = backendId });

    /// <summary>Resolves with whether the two are friends now. If there is no such player, a popup says so.</summary>
    public static Promise<bool> AddFriend(FriendRequest request)
    {
        var (isRefused, exists) = (false, true);
        return Call<AddFriendResult>("AddFriend", request).Then(result => { isRefused = !result.Created; }, failure =>
        {
            if (failure.Code() == ServiceError.AccountNotFound)
            {
                exists = false;
                ShowError("Player Not Found", "The requested player was not found.");
            }
            else if (failure.Code() != ServiceError.AlreadyFriends)
            {
                Log.Error($"AddFriend request responded with unhandled error:\n{failure.Report()}");
                throw failure;
            }
        }).Then(static () => GetFriendList()).Then(_ => isRefused ? throw new InvalidOperationException("Failed to add player as a friend") : exists);
    }

    public static Promise RemoveFriend(string backendId) => Call("RemoveFriend", new FriendRequest { FriendBackendId = backendId }).Catch(static failure =>
    {
        if (failure.Code() != ServiceError.AccountNotFound)
        {
            Log.Error(failure.Report());
            throw failure;
        }
        ShowError("Player Not Found", "Unable to find the player to remove from your friends list");
    }).Then(static () => GetFriendList().Demphen());

    private static void ShowError(string title, string body) => MessageManager.Instance?.ShowError(title, body);
}
