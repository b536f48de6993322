using System.Numerics;
using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests.Store;

public sealed class AfterMatchTests : ChestGame
{
    [Theory]
    [InlineData(2, false, "60", 5)]
    [InlineData(2, true, "120", 10)]
    [InlineData(1, false, null, 0)]
    public void AMatchsRewardsFlyToTheHeaderOnce(int matchesPlayed, bool isDoubled, string? amount, int icons)
    {
        Server.Content.Start.Data["MatchHistory"] = $$"""{"History": [{{string.Join(',', Enumerable.Repeat("{}", matchesPlayed))}}]}""";
        SignIn();
        Get<AfterSituationReport>().SetNewData(new(Gold(60)));
        Get<AfterSituationReport>().Multiply(isDoubled);

        var (lastPlaces, shownAmount) = WatchTheMenuOpen();
        Assert.Equal((amount, icons), (shownAmount, lastPlaces.Count));
        var counter = Find("Header/Gold/Icon")!.Position;
        Assert.All(lastPlaces, place => Assert.InRange(Vector3.Distance(place, counter), 0, 80));
        Assert.False(Shows("Battle rewards"));
        Assert.Empty(WatchTheMenuOpen().LastPlaces);
    }

    [Fact]
    public void ThePanelDoesNotLieOverAPageThatIsOpenedMeanwhile()
    {
        Server.Content.Start.Data["MatchHistory"] = """{"History": [{}, {}]}""";
        SignIn();
        Get<AfterSituationReport>().SetNewData(new(Gold(60)));
        Await(LobbyScene.Return());
        Until(static () => Shows("Battle rewards"));
        Click("Next/Tier");
        Until(static () => !Shows("Battle rewards"), 1);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1.5f)]
    public void APromotionDoesNotHideTheFlight(float secondsLate)
    {
        Server.Content.Start.Data["MatchHistory"] = """{"History": [{}, {}]}""";
        SignIn();
        Get<AfterSituationReport>().SetNewData(new(Gold(60)));
        Await(LobbyScene.Return());
        Until(static () => Shows("Battle rewards"));
        Seconds(secondsLate);
        Get<MessageManager>().ShowMessage(MessageType.Promotion, new PromotionMessageData());
        Seconds(8);
        Assert.Empty(Objects.FindAll<IconFlyAnim>());

        Tap(Key.Escape);
        Until(static () => Objects.FindAll<IconFlyAnim>().Count > 0, 3);
        Until(static () => !Shows("Battle rewards"), 6);
    }

    [Fact]
    public void AChestThatIsOpenedMeanwhileDoesNotHideTheFlight()
    {
        Server.Content.Start.Data["MatchHistory"] = """{"History": [{}, {}]}""";
        SignIn();
        Get<AfterSituationReport>().SetNewData(new(Gold(60)));
        Await(LobbyScene.Return());
        Until(static () => Shows("Battle rewards"));
        Click("DailyChest");
        WatchToTheEnd();
        Assert.Empty(Objects.FindAll<IconFlyAnim>());

        CloseRewards();
        Until(static () => Objects.FindAll<IconFlyAnim>().Count > 0, 3);
    }

    private static (List<Vector3> LastPlaces, string? Amount) WatchTheMenuOpen()
    {
        Await(LobbyScene.Return());
        var (places, amount) = (new Dictionary<IconFlyAnim, Vector3>(), (string?)null);
        var panel = Find("After match")!;
        for (var frame = 0; frame < 8 * 60; frame++)
        {
            Frames(1);
            foreach (var icon in panel.SceneObject.GetComponentsInChildren<IconFlyAnim>())
                places[icon] = icon.Transform.Position;
            amount ??= panel.SceneObject.GetComponentInChildren<RewardItemMenu>()?.amountText.Value;
        }
        return ([.. places.Values], amount);
    }
}
