namespace Thornmaw.Services;

/// <summary>How a match moved the player's rating and tier.</summary>
public sealed class RankProgressData
{
    public int OldRank;
    public int NewRank;
    public int MaxELO;
    public int Tier;
    public int MaxTier;
}

/// <summary>The tier that a player chooses to play in, and the values that the server then holds.</summary>
public sealed class TierProgressData
{
    public string? PlayerId;
    public int ELO;
    public int MaxELO;
    public int Tier;
    public int MaxTier;
}
