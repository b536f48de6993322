using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows another player's rank, upgrades and career. Values that have not been fetched are empty or 0.</summary>
public sealed class PlayerFiguresUILoader : Behaviour, IuiLoader<BrakkaPlayerUIContract>
{
    public Text ELO = null!;
    public Text Tier = null!;
    public Text Level = null!;
    public Text TotalHeroes = null!;
    public Text HealthMod = null!;
    public Text SpeedMod = null!;
    public Text AttackMod = null!;
    public Text DefenseMod = null!;
    public Text GamesPlayed = null!;
    public Text GamesWon = null!;
    public Text KillRatio = null!;

    public void LoadToUI(BrakkaPlayerUIContract? player)
    {
        var (info, mods) = (player?.UserInfo, player?.UserInfo?.Mods);
        (ELO.Value, Tier.Value, Level.Value) = ($"{player?.elo}", $"{player?.tier}", $"{player?.Level}");
        TotalHeroes.Value = info is null ? "" : $"{info.HeroCount} / {SkinUtils.Instance.GameDataManager.Heros.Count}";
        (HealthMod.Value, SpeedMod.Value, AttackMod.Value, DefenseMod.Value) = ($"{mods?.Health}", $"{mods?.Speed}", $"{mods?.Attack}", $"{mods?.Armor}");
        var career = TotalStats.Sum(info is null ? [] : info.Stats.Values);
        (GamesPlayed.Value, GamesWon.Value, KillRatio.Value) = ($"{career.Played}", $"{career.Won}", career.KDAText);
    }
}
