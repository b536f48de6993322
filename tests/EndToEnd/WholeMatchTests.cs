using Thornmaw.Client;
using Thornmaw.Client.Tests.Hud;
using Thornmaw.Engine;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.EndToEnd;

/// <summary>A match as a player lives it, from the first step to the last nexus.</summary>
public sealed class WholeMatchTests : PlayedMatch
{
    private const int Minute = 60 * 60;
    private const int LongestMatch = 30 * Minute;

    [Theory]
    [InlineData("keys")]
    [InlineData("thumbs")]
    public void APlayerWinsAMatchWith(string hands)
    {
        // A hero far stronger than the bots, so that a change of the balance doesn't decide over the test.
        Open("pyro", "global-pulse", new() { HealthMod = 300, AttackMod = 200, ArmorMod = 300 });
        var (winner, player) = (Team.None, new ScriptedPlayer(hands == "thumbs" ? new Thumbs() : new Keyboard()));
        BrakkaUIMediator.SetWinner.AddOnce((_, team) => winner = team);
        var objects = new List<int>();
        for (var frame = 0; frame < LongestMatch && winner == Team.None; frame++)
        {
            player.Act();
            Frames(1);
            if (frame % Minute == 0)
                objects.Add(Objects.FindAll<Transform>(includeInactive: true).Count);
        }
        Assert.Equal(Team.Blue, winner);
        // Pools fill during the first fights. Whatever leaked with every blow would by now be thousands.
        Assert.True(objects[^1] < objects[objects.Count / 2] * 1.3, $"Objects, minute by minute: {string.Join(", ", objects)}");
    }
}
