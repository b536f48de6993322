namespace Thornmaw.Services;

/// <summary>The ranks that a player has bought for all heroes.</summary>
internal sealed class PlayerMods
{
    public int Speed { get; set; }
    public int Health { get; set; }
    public int Attack { get; set; }
    public int Armor { get; set; }
}

/// <summary>A player's matches with one skin.</summary>
internal sealed class HeroTotals
{
    public int Kills { get; set; }
    public int Deaths { get; set; }
    public int Assists { get; set; }
    public int Won { get; set; }
    public int Lost { get; set; }
    public int Played { get; set; }
}
