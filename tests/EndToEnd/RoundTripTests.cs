using Thornmaw.Client;
using Thornmaw.Client.Tests;
using Thornmaw.Driver;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>From Battle through a whole match and its report, home, and all of it again.</summary>
public sealed class RoundTripTests : OnlineGame
{
    [Fact]
    public void TwoMatchesEndWithBannerReportAndRewardsAndLeadHome()
    {
        // So far above the first tier that even a defeat promotes.
        Server.Content.Start.Rating = Server.Content.Tiers[0].Promote + 50;
        // The first match completes a challenge, whose stars make a level.
        Server.Content.Start.Data["StarCount"] = "9";
        Server.Content.Challenges.RemoveAll(static challenge => challenge.Key != "characterUsed");
        Server.Content.Challenges[0].KeyMax = 1;
        Server.Content.PassRewards.Find(static reward => reward is { PassLevel: 1, Type: "standard" })!.ItemID = "GE";
        Server.Refused.Add("RequestMissionChest");
        TestServer.WeakenTheBases(Server.Content);
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;

        for (var played = 1; played <= 2; played++)
        {
            var (gold, rating) = (Account.BalanceOf("GO"), Account.ELO);
            PlayAMatch();
            // Both matches are in the first tier, the second one because the player has chosen it.
            Assert.Equal(Get<GameDataManager>().GetTierMapConfig(1).Settings.Guid, LockstepGame.Frame!.RuntimeConfig.MapObjectivePointsData.Guid);
            var (hud, report) = (Objects.Find<BrakkaUIView>()!, Objects.Find<SituationReportView>()!);
            if (played == 2)
            {
                // The line is cut while the answers to the report are on their way.
                Until(() => report.m_matchStats != null);
                Server.IsOutOfReach = true;
                Get<ServerConnection>().Client.CutLine();
            }
            Until(() => hud.Victory.SceneObject.ActiveSelf || hud.Defeat.SceneObject.ActiveSelf);
            Assert.False(report.sitRepCanvasGroup.SceneObject.ActiveSelf);
            Until(() => hud.EndGameButton.SceneObject.ActiveInHierarchy, 30);
            if (played == 2)
            {
                // The player could go home now, but sees the rewards after all by staying.
                Assert.True(Shows("Your rewards show here as soon as it is back."));
                Server.IsOutOfReach = false;
                Until(() => report.WatchAdButton.SceneObject.ActiveInHierarchy, 30);
                Assert.False(Shows("The connection is lost."));
            }
            Seconds(0.5f);

            Assert.Null(Popup);
            Assert.NotEqual(rating, Account.ELO);
            Assert.Equal($"{Account.ELO}", report.ratingText.Value);
            // A player who chooses a lower tier stays in it.
            Assert.Equal((played == 1, played == 1 ? 2 : 1), (report.promotedSign.ActiveSelf, Account.Tier));
            var paid = report.RewardHistoryElements.Single(static slot => slot.RewardData.rewardID == "GO").RewardData.amount;
            Assert.Equal(gold + paid, Account.BalanceOf("GO"));

            if (played == 2)
            {
                // The server hears of the video only when the line is back.
                Server.IsOutOfReach = true;
                Get<ServerConnection>().Client.CutLine();
                Click(report.WatchAdButton);
                Seconds(20);
                Server.IsOutOfReach = false;
                Until(() => Account.BalanceOf("GO") == gold + 2 * paid);
                Assert.Contains(report.RewardHistoryElements, slot => slot.displayText!.Value == $"{2 * paid}");
            }

            Click(hud.EndGameButton);
            Until(() => Scenes.Active.Name == "Menu" && Account.MatchHistory?.Count == played);
            var entry = Account.MatchHistory![^1];
            Assert.Equal((3, 3), (entry.RedStats.Count, entry.BlueStats.Count));
            Assert.Single(entry.RedStats.Concat(entry.BlueStats), static row => row.BackendId == Account.BackendId);
            Assert.Equal((played, 1), (Account.GamesPlayed, entry.tier));
            if (played == 2)
                Until(() => Objects.Find<RewardItemMenu>()?.amountText.Value == $"{2 * paid}");
            else
                CollectLevelAndTierChests();
        }
        Assert.False(MainRewardsScreenMediator.Instance!.IsBusy);

        Click("Next/Battle");
        WaitUntilPlayBegins();
        Assert.Equal(Get<GameDataManager>().GetTierMapConfig(1).Settings.Guid, LockstepGame.Frame!.RuntimeConfig.MapObjectivePointsData.Guid);
    }

    /// <summary>The server has refused the new tier's chests so far; opening the missions asks again.</summary>
    private void CollectLevelAndTierChests()
    {
        var rewards = MainRewardsScreenMediator.Instance!;
        Until(() => rewards.ScreenIsVisible && rewards.View.screenTitleText.Value == "SEASON REWARDS");
        for (var press = 0; press < 10 && rewards.IsBusy; press++)
            Click(rewards.View.continueButton);
        Assert.Equal((1, "1"), (Account.PassLevel, Objects.Find<SeasonPassMenuWidgetView>()!.rewardSlice.rewardLevelText.Value));
        Assert.False(Account.Inventory.Has("bomb-run"));

        Server.Refused.Clear();
        var gold = Account.BalanceOf("GO");
        Click("Next/Tier");
        Until(() => rewards.ScreenIsVisible && rewards.View.inputPromptText.Value == "Close", 40);
        Click(rewards.View.continueButton);
        Assert.Equal((true, gold + 200 + 350), (Account.Inventory.Has("bomb-run"), Account.BalanceOf("GO")));

        Click(Objects.FindAll<MissionScreenListElement>().Single(static row => row.data.id == 1).MissionButton);
        Until(static () => Account.Tier == 1);
    }

    [Fact]
    public void AFinishedMatchBuysUpgradesAndStandsInTheHistoryWithScoreboardAndReplay()
    {
        Server.Content.Start.Currencies["GO"] = 4000;
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;
        PlayAMatch();
        Until(static () => Find("Page/Continue") is not null, 30);
        Click("Page/Save");
        Click("Page/Upgrades");
        foreach (var stat in new[] { "Health", "Speed", "Attack", "Armor" })
            Click($"{stat}/Fifth");
        // The player doesn't have to wait for a slow answer.
        Server.IsSilent = true;
        Click("UpgradeStats/Continue");
        Until(static () => Scenes.Active.Name == "Menu");
        Server.IsSilent = false;

        var rewards = MainRewardsScreenMediator.Instance!;
        Until(() => Account.Level == 2 && rewards.View.screenTitleText.Value == "Level Up Bonus");
        while (rewards.IsBusy)
        {
            Until(() => !rewards.IsBusy || rewards.View.inputPromptText.Value == "Close", 40);
            rewards.View.continueButton.Click();
            Frames(2);
        }
        Assert.Equal(1, Server.CountRequests("RequestBattleChest"));

        Assert.True(Account.MatchHistory!.Single().HasReplay);
        Click("Row/Profile");
        Click("Items/Info");
        var rows = Objects.FindAll<ScoreboardPlayer>();
        Assert.Equal(6, rows.Count(static row => row.Visible && row.Avatar.Enabled));
        Assert.Equal(Account.PublicName, Assert.Single(rows, static row => row.ownMark!.ActiveSelf).PlayerName.Value);
        Tap(Key.Escape);
        Click("Items/Replay");
        WaitFor(static () => LockstepGame.IsReplay && CharacterView.GetLockstepGameState() == GameState.Running && Find("Loading screen/Content") is null, 90);
    }

    [Theory]
    [InlineData(Key.Return, null)]
    [InlineData(null, GamepadButton.South)]
    public void WhoeverJustPressesOnFromTheMatchsEndComesHomeWithAllTheGold(Key? key, GamepadButton? button)
    {
        Server.Content.Start.Currencies["GO"] = 1579;
        TestServer.WeakenTheBases(Server.Content);
        SignIn();
        Get<GamePlayConfig>().LoadsLand = false;
        PlayAMatch();
        for (var press = 0; press < 40; press++)
        {
            // Pressed at once: Tap would wait until the control reacts.
            if (key is { } pressed)
                Devices.PressKey(pressed);
            else
                Devices.Gamepads[0].Press(button!.Value);
            Frames(3);
            Devices.ReleaseKey(key.GetValueOrDefault());
            Devices.Gamepads[0].Release(button.GetValueOrDefault());
            Seconds(0.6f);
        }
        Assert.True(IsHome, PathOf(FocusScope.Top?.Transform));
        Assert.True(Account.BalanceOf("GO") >= 1579);
    }

    private static void PlayAMatch()
    {
        Seconds(1);
        Click("Next/Battle");
        WaitUntilPlayBegins();
        WaitForTheEnd();
    }
}
