using Thornmaw.Client.DevScenes;
using Thornmaw.Engine;
using Thornmaw.Services;
using Xunit;

namespace Thornmaw.Client.Tests.Matchmaking;

public sealed class RatingSearchTests : MatchmakingGame
{
    [Theory]
    [InlineData(1120, "Successfully Joined Room", 18)]
    [InlineData(1201, "Room Created", 33)]
    public void TheSearchWidensUntilARoomFitsOrItOpensItsOwn(int otherRating, string outcome, int seconds)
    {
        var other = Server.AddPlayer("Other").Relay;
        other.JoinLobby("Ranked Game");
        Scenes.Load("MatchmakingTest");
        Frames(10);
        other.CreateRoom(null, new() { CustomRoomProperties = new PropertyTable { [RoomKeys.Rating] = otherRating } });
        Objects.FindAll<MatchmakingTest>().Single().SetRank("1000");
        Click("Connect");
        Until(static () => Shows("Connected to Lobby"));

        Click("Find");
        var began = Clock.Now;
        WaitFor(() => Shows(outcome));

        Assert.InRange(Clock.Now - began, seconds, seconds + 2.5);
    }
}
