namespace Thornmaw.Services;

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
