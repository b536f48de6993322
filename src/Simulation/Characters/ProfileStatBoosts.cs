using Thornmaw.Lockstep;

namespace Thornmaw.Simulation;

/// <summary>Lasting advantages of a player, in whole percent.</summary>
public struct ProfileStatBoosts
{
    public int ArmorMod;
    public int AttackMod;
    public int HealthMod;
    public int SpeedMod;

    /// <summary>What a stat is multiplied by.</summary>
    public static FP Factor(int percent) => 1 + percent * FP.FromRaw(655);

    /// <summary>The advantages of the player, or of the bot, who plays the hero.</summary>
    public static unsafe ProfileStatBoosts Of(Frame frame, Character* hero)
    {
        var roster = hero->AICharacterStatus.IsAI ? frame.RuntimeConfig.aiPlayers : frame.RuntimeConfig.Players;
        int seat = hero->Player;
        return roster != null && (uint)seat < (uint)roster.Length && roster[seat] is { } player ? player.ProfileStatBoosts : default;
    }
}
