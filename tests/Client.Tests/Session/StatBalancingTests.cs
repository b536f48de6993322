using Thornmaw.Engine.Tests;
using Thornmaw.Services;
using Thornmaw.Simulation;
using Xunit;

namespace Thornmaw.Client.Tests;

public sealed class StatBalancingTests : EngineTest
{
    /// <summary>The rosters are given by their attack boosts; the player has played three matches, in a room rated 101.</summary>
    [Theory]
    [InlineData("Normalize", "", "0 10 60 / 90", "0 3 20 / 90")]
    [InlineData("Normalize", "", "0 10 20 / 90", "0 10 20 / 90")]
    [InlineData("Normalize", """{"statSpread": "wide"}""", "5 65 / 0", "5 25 / 0")]
    [InlineData("CapStats", "", "50 120 / 200", "25 60 / 100")]
    [InlineData("CapStats", "", "-10 / 150", "0 / 100")]
    [InlineData("CapStats", "", "-10 / 100", "-10 / 100")]
    [InlineData("NewPlayer", """{"botModifier": 0.5, "botAttackModifier": 3, "botAttackOffset": -4}""", "9 / 9 -9", "9 / 9 -18")]
    [InlineData("NewPlayer", """{"playerGameCount": 2, "botAttackOffset": -4}""", "9 / 9", "9 / 9")]
    [InlineData("GoldELO", """{"botAttackOffset": 5}""", "0 / 0", "0 / 5")]
    [InlineData("GoldELO", """{"ELOThreshold": 101, "botAttackOffset": 5}""", "0 / 0", "0 / 0")]
    [InlineData("SetBotVariance", """{"statSpread": 0}""", "4 11 / 0 50", "4 11 / 7 7")]
    [InlineData("Unheard", "", "-150 / 500", "-100 / 500")]
    public void EachModifierChangesWhatItShould(string name, string data, string before, string after)
    {
        var sides = before.Split(" / ").Select(side => side.Split(' ').Select(attack => Player(int.Parse(attack))).Append(null).ToArray()).ToArray();
        LockstepGameService.ModifyStats(sides[0], sides[1], [StatModifierFactory.CreateModifier(name, data, _ => { })], new(3, Seed: 1, Rating: 101));
        Assert.Equal(after, string.Join(" / ", sides.Select(side => string.Join(' ', side[..^1].Select(player => player!.ProfileStatBoosts.AttackMod)))));
    }

    [Fact]
    public void TheSeedScattersTheBotsAroundTheHumans()
    {
        Assert.Equal(Scatter(seed: 5), Scatter(seed: 5));
        Assert.NotEqual(Scatter(seed: 5), Scatter(seed: 6));
        Assert.Equal((-2, 15), (Scatter(seed: 5).Min(), Scatter(seed: 5).Max()));

        static int[] Scatter(int seed)
        {
            var bots = Enumerable.Range(0, 200).Select(_ => Player(0)).ToArray();
            LockstepGameService.ModifyStats([Player(7)], bots, [new SetBotSpreadStatModifier()], new(0, seed, null));
            return [.. bots.Select(bot => bot!.ProfileStatBoosts.AttackMod)];
        }
    }

    private static RuntimePlayer? Player(int attack) => new() { ProfileStatBoosts = new() { AttackMod = attack } };
}
