namespace Thornmaw.Simulation;

/// <summary>Who takes a seat, with which hero and which advantages.</summary>
public sealed class RuntimePlayer
{
    public CharacterDataLink CharacterData;
    public KillstreakDataLink KillstreakData;
    public ProfileStatBoosts ProfileStatBoosts;
    public int ProfileLevel;
    public string? Username;
    public PlayerType PlayerType;

    /// <summary>The player's number in the relay room; -1 for a bot.</summary>
    public int actorID;

    public Team Team;

    internal void AddTo(ref ValueHash hash)
    {
        hash.Add(CharacterData.Guid);
        hash.Add(KillstreakData.Guid);
        hash.Add(ProfileStatBoosts.ArmorMod);
        hash.Add(ProfileStatBoosts.AttackMod);
        hash.Add(ProfileStatBoosts.HealthMod);
        hash.Add(ProfileStatBoosts.SpeedMod);
        hash.Add(ProfileLevel);
        hash.Add(Username);
        hash.Add((int)PlayerType);
        hash.Add(actorID);
        hash.Add((int)Team);
    }
}

/// <summary>Whether a player plays or watches.</summary>
public enum PlayerType
{
    Competitor = 0,
    Spectator = 1,
}
