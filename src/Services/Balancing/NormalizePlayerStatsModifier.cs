using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>Squeezes the humans' upgrades together, so that nobody is far above the weakest.</summary>
public sealed class NormalizePlayerStatsModifier : StatModifier
{
    public int statSpread = 20;

    public override void Modify(RuntimePlayer?[] humans, RuntimePlayer?[] bots)
    {
        var players = Present(humans);
        if (players.Length == 0)
            return;
        foreach (var stat in Stats)
        {
            var lowest = players.Min(player => Boost(player, stat));
            var range = players.Max(player => Boost(player, stat)) - lowest;
            if (range <= statSpread)
                continue;
            foreach (var player in players)
                Boost(player, stat) = lowest + (Boost(player, stat) - lowest) * statSpread / range;
        }
    }
}
