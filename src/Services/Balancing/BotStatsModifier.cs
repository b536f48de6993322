using Thornmaw.Simulation;

namespace Thornmaw.Services;

/// <summary>Multiplies each boost of each bot and adds an offset to it; the humans stay as they are.</summary>
public abstract class BotStatsModifier : StatModifier
{
    public float botModifier = 1;
    public float botArmorModifier = 1;
    public float botAttackModifier = 1;
    public float botHealthModifier = 1;
    public float botSpeedModifier = 1;
    public int botArmorOffset;
    public int botAttackOffset;
    public int botHealthOffset;
    public int botSpeedOffset;

    public override void Modify(RuntimePlayer?[] humans, RuntimePlayer?[] bots)
    {
        foreach (var bot in Present(bots))
        {
            ref var boosts = ref bot.ProfileStatBoosts;
            Change(ref boosts.ArmorMod, botArmorModifier, botArmorOffset);
            Change(ref boosts.AttackMod, botAttackModifier, botAttackOffset);
            Change(ref boosts.HealthMod, botHealthModifier, botHealthOffset);
            Change(ref boosts.SpeedMod, botSpeedModifier, botSpeedOffset);
        }
    }

    private void Change(ref int boost, float factor, int offset) => boost = (int)MathF.Floor(botModifier * boost * factor) + offset;
}

/// <summary>Changes the bots in a player's first matches.</summary>
public sealed class NewPlayerStatsModifier : BotStatsModifier
{
    public int playerGameCount = 3;

    /// <summary>Accepted, as title data may have it, but without effect: only the offsets of single stats count.</summary>
    public int botOffset;

    public override bool CanModify(RuntimePlayer?[] humans, RuntimePlayer?[] bots, BalancingFacts facts) => facts.GamesPlayed <= playerGameCount;
}

/// <summary>Changes the bots of rooms whose rating is above a threshold.</summary>
public sealed class LowELOPlayerStatsModifier : BotStatsModifier
{
    public int ELOThreshold = 100;

    public override bool CanModify(RuntimePlayer?[] humans, RuntimePlayer?[] bots, BalancingFacts facts) => facts.Rating > ELOThreshold;
}
