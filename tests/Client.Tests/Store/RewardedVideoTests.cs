using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

public sealed class RewardedVideoTests : ChestGame
{
    private readonly AdsView _page;

    public RewardedVideoTests()
    {
        SignIn();
        _page = Resources.Load<AdsView>("menus/ads/Page")!.Instantiate(Find("Windows"));
        Frames(2);
    }

    [Fact]
    public void ASkippedVideoPaysNothingAndAWatchedOneOpensAChestAndStartsTheCooldown()
    {
        Click(_page.ShowAdButton);
        Seconds(2);
        Tap(Key.Escape);
        Assert.Equal(0, Server.CountRequests("RequestWatchAdReward"));
        Assert.Equal("Ready", _page.AdTimer.textMesh!.Value);

        Click(_page.ShowAdButton);
        WatchToTheEnd();
        Assert.Equal(("Ad Reward", "Red"), (Title, Get<IChestAnimator>().GetCurrentChestAnimator()!.Name));
        CloseRewards();
        Assert.StartsWith("00:29:", _page.AdTimer.textMesh.Value);
        Assert.False(_page.ShowAdButton.Interactable);

        Server.Clock.Advance(TimeSpan.FromMinutes(30));
        Frames(2);
        Assert.True(_page.ShowAdButton.Interactable);
    }

    [Fact]
    public void WhenTheRewardAndTheRefreshAreRefusedTheButtonComesBack()
    {
        Server.Refused.UnionWith(["RequestWatchAdReward", "GetCombinedInfo"]);
        Server.Delay = TimeSpan.FromSeconds(0.5);
        Click(_page.ShowAdButton);
        Until(() => _page.AdText.Value == "Updating");
        Until(() => _page.ShowAdButton.Interactable, 3);
        Assert.True(Shows("The chest stays closed"));
        Assert.False(Rewards.IsBusy);

        // The player has watched the video already and doesn't have to do so again.
        Server.Refused.Clear();
        Answer("Error/Close");
        Click(_page.ShowAdButton);
        Until(() => _page.AdText.Value == "Updating", 1);
        CloseRewards();
        Errors.Clear();
    }
}
