using System.Text.Json.Serialization;
using Thornmaw.Lockstep;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>A player's career with one skin, and the formulas by which all screens score a player.</summary>
public sealed class TotalStats : HeroTotals
{
    /// <summary>Filled in by the account data; the server keeps the totals under the skin's id.</summary>
    [JsonIgnore] public SkinDataAsset? Skin;

    [JsonIgnore] public string KDAText => RatioText(GetKDARatio(Kills, Deaths, Assists));

    /// <summary>Several careers as one, with the first skin that is known.</summary>
    public static TotalStats Sum(IEnumerable<HeroTotals> careers) => careers.Aggregate(new TotalStats(), static (sum, next) => new()
    {
        Kills = sum.Kills + next.Kills,
        Deaths = sum.Deaths + next.Deaths,
        Assists = sum.Assists + next.Assists,
        Won = sum.Won + next.Won,
        Lost = sum.Lost + next.Lost,
        Played = sum.Played + next.Played,
        Skin = sum.Skin ?? (next as TotalStats)?.Skin,
    });

    /// <summary>At most two decimals, ties to even.</summary>
    public static string RatioText(float ratio) => $"{Math.Round((double)ratio, 2)}";

    public static float GetKDARatio(int kills, int deaths, int assists) => (float)(kills + assists) / Math.Max(deaths, 1);

    public static float GetKDRatio(int kills, int deaths, int assists) => GetKDARatio(kills, deaths, 0);

    public static int GetMVPRatio(int kills, int deaths, int assists, FP damage) => 2 * kills - deaths + assists + (int)(damage.RawValue >> 16);
}
