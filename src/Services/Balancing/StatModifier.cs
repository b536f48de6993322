using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>One step of the balancing that changes the seats' stat boosts before a match. Both rosters may have empty entries.</summary>
public abstract class StatModifier
{
    private const int LowestBoost = -100;

    /// <summary>At -100, a hero would have no health at all.</summary>
    private const int LowestHealthBoost = -99;

    /// <summary>The whole balancing of a match. Clients run it for their loading screens; the server's run is the one that is played.</summary>
    public static void ApplyAll(RuntimePlayer?[] humans, RuntimePlayer?[] bots, IEnumerable<StatModifier?> modifiers, BalancingFacts facts)
    {
        foreach (var modifier in modifiers)
        {
            if (modifier != null && modifier.CanModify(humans, bots, facts))
                modifier.Modify(humans, bots);
        }
        foreach (var player in Present(humans.Concat(bots)))
        {
            foreach (var stat in Stats)
                Boost(player, stat) = int.Max(Boost(player, stat), stat == Stat.Health ? LowestHealthBoost : LowestBoost);
        }
    }

    public virtual bool CanModify(RuntimePlayer?[] humans, RuntimePlayer?[] bots, BalancingFacts facts) => true;

    public abstract void Modify(RuntimePlayer?[] humans, RuntimePlayer?[] bots);

    /// <summary>The four boosts, in the order in which modifiers go through them.</summary>
    protected static ReadOnlySpan<Stat> Stats => [Stat.Armor, Stat.Attack, Stat.Health, Stat.Speed];

    protected static RuntimePlayer[] Present(IEnumerable<RuntimePlayer?> seats) => [.. seats.OfType<RuntimePlayer>()];

    protected static ref int Boost(RuntimePlayer player, Stat stat)
    {
        ref var boosts = ref player.ProfileStatBoosts;
        switch (stat)
        {
            case Stat.Armor:
                return ref boosts.ArmorMod;
            case Stat.Attack:
                return ref boosts.AttackMod;
            case Stat.Health:
                return ref boosts.HealthMod;
            default:
                return ref boosts.SpeedMod;
        }
    }

    protected enum Stat
    {
        Armor,
        Attack,
        Health,
        Speed,
    }
}

/// <summary>What decides whether a modifier applies: the master's matches so far, and the room's seed and rating if it has them.</summary>
public readonly record struct BalancingFacts(int GamesPlayed, int? Seed, int? Rating);
