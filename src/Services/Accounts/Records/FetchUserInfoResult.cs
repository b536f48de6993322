namespace Thornmaw.Services;

/// <summary>What one player may see of another.</summary>
public sealed class FetchUserInfoResult
{
    public int ELO;
    public int Tier;
    public int Level;
    public PlayerStats Mods = new();

    /// <summary>By the skin's catalogue item id.</summary>
    public Dictionary<string, HeroTotals> Stats = [];

    public int HeroCount;
    public InfoResultPayload? InfoResultPayload;
}
