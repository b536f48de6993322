using System.Text.Json.Serialization;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>A player's career with one skin, and the formulas by which all screens score a player.</summary>
public sealed class TotalStats
{
    public int Kills;
    public int Deaths;
    public int Assists;
    public int Won;
    public int Lost;
    public int Played;

    /// <summary>Filled in by the account data; the server keeps the totals under the skin's id.</summary>
    [JsonIgnore] public SkinDataAsset? Skin;

    public static float GetKDARatio(int kills, int deaths, int assists) => (float)(kills + assists) / Math.Max(deaths, 1);

    public static float GetKDRatio(int kills, int deaths, int assists) => GetKDARatio(kills, deaths, 0);

    public static int GetMVPRatio(int kills, int deaths, int assists, FP damage) => 2 * kills - deaths + assists + (int)(damage.RawValue >> 16);
}
