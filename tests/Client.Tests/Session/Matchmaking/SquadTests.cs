using Xunit;

namespace Thornmaw.Client.Tests.Matchmaking;

public sealed class SquadTests : MatchmakingGame
{
    [Fact]
    public void ASquadFollowsItsMembersUpToItsSizeAndEndsOnce()
    {
        Open();
        var squad = Get<IRealtimeDatabaseService>().GetSquadReference("pack");
        Frames(4);
        // The server refuses squads. While it says nothing, the client believes its own writes.
        Server.IsSilent = true;
        squad.OnSquadMemberAdded += (_, index, player) => Trace.Add($"{player} came as {index}");
        squad.OnSquadMemberRemoved += (_, index, player) => Trace.Add($"{player} left {index}");
        squad.OnSquadDisbanded += _ => Trace.Add("disbanded");
        squad.MaxSquadSize = 2;

        foreach (var player in new[] { "first", "second", "third" })
        {
            squad.AddPlayer(player, sendInvite: false);
            Frames(2);
        }
        Assert.Equal("Squad is already at max capacity", Assert.Single(Errors));
        Errors.Clear();
        squad.RemovePlayer("first");
        Frames(2);
        Assert.Equal("second", squad.SquadLeaderID);
        squad.Disband();
        Frames(2);

        Assert.Equal(["first came as 0", "second came as 1", "first left 0", "second left 0", "disbanded"], Trace);
        Assert.Empty(squad);
    }
}
