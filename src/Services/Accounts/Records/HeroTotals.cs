namespace Thornmaw.Services;

/// <summary>A player's matches with one skin.</summary>
public class HeroTotals
{
    public int Kills;
    public int Deaths;
    public int Assists;
    public int Won;
    public int Lost;
    public int Played;
}
