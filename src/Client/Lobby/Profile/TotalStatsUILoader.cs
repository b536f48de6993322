using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows the career with one skin, or with all together. Every part is optional.</summary>
public sealed class TotalStatsUILoader : Behaviour, IuiLoader<TotalStats>, IuiLoader<IEnumerable<TotalStats>>
{
    public bool disableOnNull;
    public Text? OptionalKills;
    public Text? OptionalDeaths;
    public Text? OptionalAssists;
    public Text? OptionalKDA;
    public Text? OptionalWon;
    public Text? OptionalLost;
    public Text? OptionalPlayed;
    public SkinUILoader? OptionalSkinLoader;

    public void LoadToUI(IEnumerable<TotalStats>? careers) => LoadToUI(careers is null ? null : TotalStats.Sum(careers));

    public void LoadToUI(TotalStats? totals)
    {
        if (!this.ShowFor(totals, disableOnNull))
            return;
        OptionalKills?.Value = $"{totals.Kills}";
        OptionalDeaths?.Value = $"{totals.Deaths}";
        OptionalAssists?.Value = $"{totals.Assists}";
        OptionalKDA?.Value = totals.KDAText;
        OptionalWon?.Value = $"{totals.Won}";
        OptionalLost?.Value = $"{totals.Lost}";
        OptionalPlayed?.Value = $"{totals.Played}";
        if (totals.Skin is { } skin)
            OptionalSkinLoader?.LoadToUI(skin);
    }
}
