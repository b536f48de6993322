using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>Where anybody's boost is above its cap, shrinks everybody's in proportion.</summary>
public sealed class CapStatsModifier : StatModifier
{
    public int Armor = 100;
    public int Attack = 100;
    public int Health = 100;
    public int Speed = 35;

    public override void Modify(RuntimePlayer?[] humans, RuntimePlayer?[] bots)
    {
        var everybody = Present(humans.Concat(bots));
        Cap(Stat.Armor, Armor);
        Cap(Stat.Attack, Attack);
        Cap(Stat.Health, Health);
        Cap(Stat.Speed, Speed);

        void Cap(Stat stat, int cap)
        {
            var highest = everybody.Select(player => Boost(player, stat)).DefaultIfEmpty().Max();
            if (highest <= int.Max(cap, 0))
                return;
            foreach (var player in everybody)
                Boost(player, stat) = int.Max(Boost(player, stat), 0) * cap / highest;
        }
    }
}
