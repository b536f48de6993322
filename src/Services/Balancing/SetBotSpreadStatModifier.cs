using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>Scatters the bots' stats around the humans' average, the same way for the same seed.</summary>
public sealed class SetBotSpreadStatModifier : StatModifier
{
    private const float BoostsPerLevel = 20;

    public float statSpread = 18;

    private int _seed;

    public override bool CanModify(RuntimePlayer?[] humans, RuntimePlayer?[] bots, BalancingFacts facts)
    {
        _seed = facts.Seed ?? 0;
        return facts.Seed != null;
    }

    public override void Modify(RuntimePlayer?[] humans, RuntimePlayer?[] bots)
    {
        var (players, random) = (Present(humans), new Random(_seed));
        foreach (var stat in Stats)
        {
            var average = players.Sum(player => Boost(player, stat)) / int.Max(players.Length, 1);
            foreach (var bot in Present(bots))
                Boost(bot, stat) = average + (int)MathF.Floor(statSpread * (random.NextSingle() - 0.5f));
        }
        foreach (var bot in Present(bots))
        {
            var boosts = bot.ProfileStatBoosts;
            bot.ProfileLevel = (int)MathF.Ceiling((boosts.ArmorMod + boosts.AttackMod + boosts.HealthMod + boosts.SpeedMod) / BoostsPerLevel);
        }
    }
}
