using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows the player's own account: name, progress and career. Every part is optional.</summary>
public sealed class PlayerProfileUILoader : Behaviour, IuiLoader<PlayerAccountData>
{
    public bool disableOnNull;
    public Text? OptionalBackendId;
    public Text? OptionalUserName;
    public Text? OptionalXP;
    public Text? OptionalLevel;
    public Text? OptionalELO;
    public Text? OptionalMaxELO;
    public Text? OptionalMaxTier;
    public Text? OptionalTier;
    public Text? OptionalStarCount;
    public Text? OptionalPassLevel;
    public PlayerStatsUILoader? OptionalMods;
    public TotalStatsUILoader? OptionalPlayerStats;
    public SkinStatsUILoader? OptionalSkinStats;
    public MatchGroupUILoader? OptionalMatchHistory;

    public void LoadToUI(PlayerAccountData? account)
    {
        if (!this.ShowFor(account, disableOnNull))
            return;
        OptionalBackendId?.Value = account.BackendId ?? "";
        OptionalUserName?.Value = account.Nickname;
        OptionalXP?.Value = $"{account.XP}";
        OptionalLevel?.Value = $"{account.Level}";
        OptionalELO?.Value = $"{account.ELO}";
        OptionalMaxELO?.Value = $"{account.MaxELO}";
        OptionalMaxTier?.Value = $"{account.MaxTier}";
        OptionalTier?.Value = $"{account.Tier}";
        OptionalStarCount?.Value = $"{account.StarCount}";
        OptionalPassLevel?.Value = $"{account.PassLevel}";
        OptionalMods?.LoadToUI(account.Mods);
        OptionalMods?.MarkAffordable(account.Mods, account.IsSavingForFirstHero ? null : account.ModCosts,
            account.UserVirtualCurrency.GetValueOrDefault(CurrencyKeys.Gold));
        OptionalPlayerStats?.LoadToUI(account.TotalGameStats);
        OptionalSkinStats?.LoadToUI(account.TotalGameStats);
        OptionalMatchHistory?.PlayerID = account.BackendId;
        OptionalMatchHistory?.LoadToUIReverse(account.MatchHistory);
    }
}
