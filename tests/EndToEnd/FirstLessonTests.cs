using Thornmaw.Client;
using Thornmaw.Client.Tests;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>The tutorial from home to home, as a newcomer meets it.</summary>
public sealed class FirstLessonTests : OnlineGame
{
    private const int StepGold = 300;
    private const int StepGems = 20;
    private const int ChestGold = 500;
    private const int ChestGems = 30;

    private static CampaignUIManager? Screen => Objects.Find<CampaignUIManager>();

    private static (int Gold, int Gems) Balances => (Account.BalanceOf("GO"), Account.BalanceOf("GE"));

    [Theory]
    [InlineData("keys", "<b>Space</b>", true)]
    [InlineData("gamepad", "<icon=pad/South>", false)]
    [InlineData("fingers", "<icon=rifle>", false)]
    public void WhoDoesWhatTheScreenSaysFinishesTheMissionWith(string device, string attack, bool reads)
    {
        SignIn();
        var before = Balances;
        var player = new Newcomer(device) { Reads = reads };
        var mortarKills = 0;
        Begin(player);
        Screen!.Listen<EventOnCharacterDeath>(death => mortarKills += death.Ability.Asset is KillstreakAbilityData ? 1 : 0);
        Finish(player);

        Assert.Contains(attack, player.Texts.Find(static text => text.StartsWith("Grazers", StringComparison.Ordinal)), StringComparison.Ordinal);
        Assert.InRange(mortarKills, 2, 3);
        Restart();
        Assert.Equal((before.Gold + StepGold + ChestGold, before.Gems + StepGems + ChestGems), Balances);
        Assert.Equal((1, 0), (Account.GetMissionProgress("first-steps").EpisodesCompleted, Account.GamesPlayed));
    }

    [Fact]
    public void StepsPayOnlyOnceAndTheBasicAttackIsEnough()
    {
        SignIn();
        foreach (var step in new[] { "first-steps-camp", "first-steps-generator" })
            Await(PromiseCloudScript.RunScript("GrantTutorialReward", new { Guid = step }));
        Await(Account.RefreshPlayerAccountData(null));
        var before = Balances;
        var player = new Newcomer("keys") { OnlyAttacks = true };
        Begin(player);
        Finish(player);

        Restart();
        Assert.Equal((before.Gold + ChestGold, before.Gems + ChestGems), Balances);
    }

    [Fact]
    public unsafe void AFallenHeroHasNotCompletedTheMission()
    {
        SignIn();
        Begin(new("keys"));
        WaitUntilPlayBegins();
        // A key that is still held down would turn the page at once.
        Devices.ReleaseAll();
        var next = Objects.Find<CampaignInputHandler>()!.continueControl;
        Until(() => next.ActiveSelf);
        var hero = ViewHelper.GetLocalLockstepCharacter();
        hero->CharacterData.CharacterDeath(LockstepGame.Frame!, hero, hero->EntityRef, null);
        Until(static () => Find("Failed/Leave") != null);
        Assert.False(next.ActiveSelf);
        Click("Failed/Leave");
        Until(static () => Find("Next/Battle") != null);
        Assert.Equal(0, Account.GetMissionProgress("first-steps").EpisodesCompleted);
    }

    [Fact]
    public void ALessonGoesOnWhenItsServerGoesWithARewardOnItsWay()
    {
        SignIn();
        var player = new Newcomer("keys");
        Begin(player);
        Server.IsSilent = true;
        Play(player, () => Server.CountRequests("GrantTutorialReward") > 0);
        var texts = player.Texts.Count;
        Server.Stop();
        Play(player, () => player.Texts.Count > texts);
        Errors.Clear();
    }

    internal static void Begin(Newcomer player, bool loadsLand = false)
    {
        Get<GamePlayConfig>().LoadsLand = loadsLand;
        Click(Objects.Find<MainLobbyView>()!.HowToPlayPromoButton);
        Until(static () => Screen?.KillTarget != null);
        player.PickUp();
    }

    internal static void Finish(Newcomer player)
    {
        var (screen, start) = (Screen!, Clock.Now);
        Play(player, () => !screen.IsAlive());
        TestContext.Current.SendDiagnosticMessage($"The lesson took {TimeSpan.FromSeconds(Clock.Now - start):m\\:ss}.");
        Assert.Contains("break the nexus", player.Texts[^1], StringComparison.Ordinal);
        Until(static () => Find("Next/Battle") != null);
        Click(WaitForRewards());
    }

    private static void Play(Newcomer player, Func<bool> isOver)
    {
        for (var (texts, lastText) = (0, Clock.Now); !isOver(); Frames(1))
        {
            if (player.Texts.Count != texts)
                (texts, lastText) = (player.Texts.Count, Clock.Now);
            Assert.True(Clock.Now - lastText < 60, $"The lesson is stuck at: {player.Texts.LastOrDefault()}");
            player.Act(Screen!);
        }
    }
}
