using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests;

public sealed class LoadingScreenTests : RoomGame
{
    [Fact]
    public void EverySeatHasACardThatFollowsItsPlayerAndTipsTakeTurns()
    {
        SignIn();
        var service = Get<ILoadingScreenService>();
        Assert.False(Cover.Content!.ActiveSelf);
        service.Show(null);
        Assert.False(Cover.RightBarContainer!.ActiveSelf);
        service.SetPlayers(new RuntimeConfig
        {
            aiPlayers = [Player("Ann", Team.Blue, 2), Player("Ben", Team.Red, 5), Player("Bot", Team.Blue, -1),
                null!, Player("Eve", Team.Red, 1, PlayerType.Spectator)],
        });
        Assert.Equal(["Ann", "Bot"], Names(Cover.BlueTeamCards));
        Assert.Equal(["Ben"], Names(Cover.RedTeamCards));

        Cover.ReceivePlayerPercent(2, 0.5f);
        service.SetOverallProgressBarMax(2);
        service.SetOverallProgress(1);
        Step();
        Assert.Equal(Cover.SliderSpeed * Clock.FrameTime, Bar(Cover.BlueTeamCards[0]), 1e-4f);
        Step(20);
        Assert.Equal((0.6f, 0f, 0f), (Bar(Cover.BlueTeamCards[0]), Bar(Cover.BlueTeamCards[1]), Bar(Cover.RedTeamCards[0])));
        Assert.Equal(0.5f, Cover.OverallProgressBar!.NormalizedValue);
        service.SetPlayerReady(5);
        Assert.Equal((1, true), (Bar(Cover.RedTeamCards[0]), Cover.RedTeamCards[0].IsReady));

        // The message first, then three tips, four seconds each.
        service.SetTipText("Starting Game...");
        var told = new List<string>();
        for (var i = 0; i < 200; i++)
        {
            told.Add(Cover.TipText!.Value);
            Step();
        }
        Assert.Equal("Starting Game...", told[0]);
        Assert.Equal(3, told.Intersect(Get<TitleData>().LoadingTips!["en-US"]).Count());
        service.Hide();
        Assert.False(Cover.Content.ActiveInHierarchy);

        static RuntimePlayer Player(string name, Team team, int actor, PlayerType type = PlayerType.Competitor) =>
            new() { Username = name, Team = team, actorID = actor, PlayerType = type, CharacterData = new() { Guid = "pyro" } };

        static float Bar(HeroLayoutCard card) => card.ProgressBar!.Value;

        static IEnumerable<string> Names(List<HeroLayoutCard> cards) =>
            cards.Where(card => card.SceneObject.ActiveSelf).Select(card => card.HeroName!.Value);
    }
}
