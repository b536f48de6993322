using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

public sealed class MissionsTests : ChestGame
{
    [Fact]
    public void ALessonIsReadAndItsChestCollectedWithoutTouchingTheTier()
    {
        SignIn();
        OpenMissions();
        ReadTheGuide();
        Assert.Equal("Collect", RowOf("field-guide").MissionButtonText.Value);
        Click(RowOf("field-guide").MissionButton);
        CloseRewards();

        Assert.Equal((1600, 1, 0), (Account.BalanceOf("GO"), Account.Tier, Server.CountRequests("UpdateIndividualRank")));
        Assert.Equal(MissionStatus.Completed, Account.GetMissionProgress("field-guide").Status);
        Assert.Equal("Read", RowOf("field-guide").MissionButtonText.Value);
    }

    [Fact]
    public void AChestIsPaidOnceThroughARefusalAndAKill()
    {
        SignIn();
        OpenMissions();
        ReadTheGuide();
        Server.Refused.Add("RequestMissionChest");
        Click(RowOf("field-guide").MissionButton);
        Until(static () => !Rewards.IsBusy);
        Server.Refused.Clear();
        Answer("Error/Close");
        Assert.Equal((1500, false), (Account.BalanceOf("GO"), Account.GetMissionProgress("field-guide").CollectedRewards));

        // The server pays, and the game is gone before it hears so.
        Server.IsSilent = true;
        Click(RowOf("field-guide").MissionButton);
        Quit();
        Server.IsSilent = false;
        SignIn();
        OpenMissions();
        Click(RowOf("field-guide").MissionButton);
        Until(static () => Account.GetMissionProgress("field-guide").CollectedRewards);
        Assert.Equal((1600, false), (Account.BalanceOf("GO"), Rewards.ScreenIsVisible));
    }

    [Fact]
    public void ALessonFinishedWithoutALineIsNotUndoneByTheNext()
    {
        SignIn();
        Server.Stop();
        Until(static () => !Get<ServerConnection>().IsSignedIn);
        Account.UpdateMissionProgress("first-steps", new() { EpisodesCompleted = 1 }).Done(rejected: static _ => { });
        Seconds(0.5f);
        OpenMissions();
        ReadTheGuide();
        Server.Start();
        Until(static () => Get<ServerConnection>().IsSignedIn);
        Seconds(1);
        Restart();
        Assert.Equal((1, 1), (Account.GetMissionProgress("first-steps").EpisodesCompleted, Account.GetMissionProgress("field-guide").EpisodesCompleted));
    }

    [Fact]
    public void ALessonFinishedOnAnotherMachineOutlastsTheNewTierThatCameWithIt()
    {
        SignIn();
        PromiseCloudScript.SetAsLocalPlayerInfo(new()
        {
            PlayerStatistics = [new() { StatisticName = "MaxTier", Value = 2 }],
            UserData = new() { ["MissionsProgress"] = new() { Value = """{"first-steps":{"EpisodesCompleted":1,"CollectedRewards":true}}""" } },
        });
        Seconds(1);
        Restart();
        Assert.Equal(1, Account.GetMissionProgress("first-steps").EpisodesCompleted);
    }

    [Fact]
    public void ALessonFinishedOnAnotherMachineOutlastsTheNextOneOnThis()
    {
        SignIn();
        var isStored = false;
        // This game doesn't hear of it.
        Get<ServerConnection>().Client.Accounts.Call<UpdateUserDataResult>("UpdateUserData", new UpdateUserDataRequest
        {
            Data = new() { ["MissionsProgress"] = """{"first-steps":{"EpisodesCompleted":1}}""" },
        }, _ => isStored = true, static _ => { });
        Until(() => isStored);
        OpenMissions();
        ReadTheGuide();
        Restart();
        Assert.Equal((1, 1), (Account.GetMissionProgress("first-steps").EpisodesCompleted, Account.GetMissionProgress("field-guide").EpisodesCompleted));
    }

    [Fact]
    public void OnlyATierThatIsReachedCanBeChosen()
    {
        SignIn();
        OpenMissions();
        Assert.Equal(("1000/1050", "0/1180"), (RowOf("rank-hatchling").CompletionAmtText.Value, RowOf("rank-forager").CompletionAmtText.Value));
        Click(RowOf("rank-forager").MissionButton);
        Assert.Equal(("Locked", true), (RowOf("rank-forager").MissionButtonText.Value, Windows.IsActive("MissionsScreen")));

        Click(RowOf("rank-hatchling").MissionButton);
        Assert.Equal((1, 0), (Server.CountRequests("UpdateIndividualRank"), Server.CountRequests("RequestMissionChest")));
        Assert.True(Windows.IsActive("Header"));
        Assert.NotNull(Find("Navigation/Store"));
    }

    [Fact]
    public void ARatingThatArrivesWhileThePageIsOpenIsShown()
    {
        SignIn();
        OpenMissions();
        PromiseCloudScript.SetAsLocalPlayerInfo(new() { PlayerStatistics = [new() { StatisticName = "ELO", Value = 1030 }] });
        Assert.Equal("1030/1050", RowOf("rank-hatchling").CompletionAmtText.Value);
    }

    [Fact]
    public void AnItemThatIsOwnedPaysItsPriceAndAKillDuringTheRevealPaysNothingTwice()
    {
        Server.Content.Start.Items.Add("emote_thanks");
        Server.Content.Start.Data["MissionsProgress"] = """{"first-steps":{"EpisodesCompleted":1}}""";
        SignIn();
        Until(static () => Cards.Count > 0);
        Assert.Equal(["500 GOLD", "30 GEMS", "250 GOLD"], Cards);
        Until(static () => Shows("Already owned:\n“Thanks!”"));

        Restart();
        OpenMissions();
        Assert.Equal((2250, false, "Replay"), (Account.BalanceOf("GO"), Rewards.IsBusy, RowOf("first-steps").MissionButtonText.Value));
    }

    private static void OpenMissions()
    {
        Click("Next/Tier");
        Seconds(0.5f);
    }

    private static void ReadTheGuide()
    {
        Click(RowOf("field-guide").MissionButton);
        Assert.Null(Find("Slides/Previous"));
        while (Find("Slides/Next") is not null)
            Tap(Key.Return);
        Tap(Key.Escape);
    }
}
