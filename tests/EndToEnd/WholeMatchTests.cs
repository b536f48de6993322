using Thornmaw.Client;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>A match as a player lives it, from the first step to the last nexus.</summary>
public sealed class WholeMatchTests : PlayedMatch
{
    private const int LongestMatch = 30 * 60 * 60;

    [Fact]
    public void APlayerWithAKeyboardWinsAMatch()
    {
        // A hero with some experience, so that a small change of the balance doesn't decide over the test.
        Open("pyro", "global-pulse", new() { HealthMod = 30, AttackMod = 30, ArmorMod = 30 });
        var (winner, player) = (Team.None, new KeyboardPlayer());
        BrakkaUIMediator.SetWinner.AddOnce((_, team) => winner = team);
        for (var frame = 0; frame < LongestMatch && winner == Team.None; frame++)
        {
            player.Act();
            Frames(1);
        }
        Assert.Equal(Team.Blue, winner);
    }
}
