namespace Thornmaw.Client;

/// <summary>How a match ended, as a client tells the server.</summary>
public sealed partial class MatchStats
{
    /// <summary>1 Blue, 2 Red, anything else a tie.</summary>
    public int Winner;

    /// <summary>Seconds.</summary>
    public int MatchLength;

    public List<PlayerMatchStats> RedStats = [];
    public List<PlayerMatchStats> BlueStats = [];
}

/// <summary>One hero's figures at the end of a match.</summary>
public sealed partial record PlayerMatchStats
{
    /// <summary><see cref="Services.Stats.BotId"/> for a bot.</summary>
    public string BackendId = "";

    public int Assists;
    public string Skin = "";
    public float Damage;
    public float DamageTaken;
    public int Deaths;
    public int Kills;
    public int Objectives;
    public string DisplayName = "";
    public int Level;
    public int ELO;
    public float Speed;
    public float Health;
    public float Armor;
    public float Attack;
}
