namespace Thornmaw.Services;

/// <summary>What a client tells of a match that has ended.</summary>
internal sealed class MatchReport
{
    /// <summary>1 Blue, 2 Red, anything else a tie.</summary>
    public int Winner { get; set; }

    public int MatchLength { get; set; }
    public List<SeatReport> RedStats { get; set; } = [];
    public List<SeatReport> BlueStats { get; set; } = [];
    public string? SkinId { get; set; }
    public string? MatchID { get; set; }
    public int Tier { get; set; }

    public SeatReport? SeatOf(string player) => RedStats.Concat(BlueStats).FirstOrDefault(seat => seat.BackendId == player);

    /// <summary>1 won, 0 lost, 0.5 when nobody won.</summary>
    public double ScoreOf(string player) =>
        Winner is not (1 or 2) ? 0.5
        : (Winner == 1 ? BlueStats : RedStats).Exists(seat => seat.BackendId == player) ? 1 : 0;
}

/// <summary>One seat's figures. Damage is measured in fractions and kept in whole points.</summary>
internal sealed class SeatReport
{
    public string BackendId { get; set; } = "";
    public double Assists { get; set; }
    public string? Skin { get; set; }
    public double Damage { get; set; }
    public double DamageTaken { get; set; }
    public double Deaths { get; set; }
    public double Kills { get; set; }
    public double Objectives { get; set; }
    public string? DisplayName { get; set; }
    public int Level { get; set; }
    public int ELO { get; set; }
}
