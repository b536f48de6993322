using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests.Framework;

public sealed class LoadingScreenTests : RunningGame
{
    [Fact]
    public void EverySeatHasACardAndBotsLoadWithThePlayer()
    {
        OpenMenu();
        var service = Services.GetInstance<ILoadingScreenService>();
        var screen = Objects.FindAll<LoadingUIScreen>().Single();
        Assert.False(screen.Content!.ActiveSelf);
        service.Show(null);
        Assert.False(screen.RightBarContainer!.ActiveSelf);
        service.SetPlayers(new RuntimeConfig
        {
            aiPlayers = [Player("Ann", Team.Blue, 1), Player("Ben", Team.Red, 2), Player("Bot", Team.Blue, -1),
                null!, Player("Eve", Team.Red, 4, PlayerType.Spectator)],
        });
        Assert.Equal(["Ann", "Bot"], Names(screen.BlueTeamCards));
        Assert.Equal(["Ben"], Names(screen.RedTeamCards));

        screen.ReceivePlayerPercent(1, 0.5f);
        service.SetOverallProgressBarMax(2);
        service.SetOverallProgress(1);
        Step();
        Assert.Equal(0.02f, Bar(screen.BlueTeamCards[0]), 1e-4f);
        Step(60);
        Assert.Equal((0.6f, 0.6f, 0f), (Bar(screen.BlueTeamCards[0]), Bar(screen.BlueTeamCards[1]), Bar(screen.RedTeamCards[0])));
        Assert.Equal(0.5f, screen.OverallProgressBar!.NormalizedValue);
        service.SetPlayerReady(2);
        Step(60);
        Assert.Equal(1, Bar(screen.RedTeamCards[0]));

        // The message first, then three tips, four seconds each.
        service.SetTipText("Starting Game...");
        var told = new List<string>();
        for (var i = 0; i < 200; i++)
        {
            if (told.LastOrDefault() != screen.TipText!.Value)
                told.Add(screen.TipText.Value);
            Step();
        }
        Assert.Equal(("Starting Game...", 4), (told[0], told.Distinct().Count()));
        service.Hide();
        Assert.False(screen.Content.ActiveInHierarchy);

        static RuntimePlayer Player(string name, Team team, int actor, PlayerType type = PlayerType.Competitor) =>
            new() { Username = name, Team = team, actorID = actor, PlayerType = type };

        static float Bar(PlayerLoadingCardView card) => card.playerLoadElement.LoadingSlider!.Value;

        static IEnumerable<string> Names(List<PlayerLoadingCardView> cards) =>
            cards.Where(card => card.SceneObject.ActiveSelf).Select(card => card.playerLoadElement.PlayerNameText!.Value);
    }
}
