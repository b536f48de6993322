namespace Thornmaw.Client;

/// <summary>A match as it is sent to the player's history.</summary>
internal sealed record MatchHistoryUpload(
    List<MatchHistoryUpload.Row> RedStats, List<MatchHistoryUpload.Row> BlueStats, int Winner, string SkinId, string MatchID, int Tier)
{
    /// <summary>What the history keeps of one hero.</summary>
    internal sealed class Row(PlayerMatchStats stats)
    {
        public string BackendId => stats.BackendId;
        public int Assists => stats.Assists;
        public string Skin => stats.Skin;
        public float Damage => stats.Damage;
        public float DamageTaken => stats.DamageTaken;
        public int Deaths => stats.Deaths;
        public int Kills => stats.Kills;
        public int Objectives => stats.Objectives;
        public string DisplayName => stats.DisplayName;
        public int Level => stats.Level;
        public int ELO => stats.ELO;
    }
}
