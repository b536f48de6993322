using System.Globalization;
using Thornmaw.Engine;
using Thornmaw.Lockstep;

namespace Thornmaw.Client;

/// <summary>Shows a hero's name and three abilities; with an account, also their first-level figures with the player's attack upgrade.</summary>
public sealed class HeroUILoader : Behaviour, ILockstepAssetUILoader<HeroDataAsset>
{
    public Text? m_optionalDisplayName;
    public Text? m_optionalDescription;
    public Text? m_optionalSizeCategory;
    public AbilityUILoader? m_optionalBasicAttackLoader;
    public AbilityUILoader? m_optionalSpecialAbilityALoader;
    public AbilityUILoader? m_optionalSpecialAbilityBLoader;
    public PlayerAccountData? playerAccountData;

    public void LoadToUI(HeroDataAsset? hero)
    {
        SceneObject.SetActive(hero != null);
        if (hero == null)
            return;
        m_optionalDisplayName?.Value = hero.CatalogItem.DisplayName;
        m_optionalDescription?.Value = hero.CatalogItem.Description;
        m_optionalSizeCategory?.Value = hero.sizeCategory;
        Show(m_optionalBasicAttackLoader, hero.BasicAbility);
        Show(m_optionalSpecialAbilityALoader, hero.SpecialAbility(0));
        Show(m_optionalSpecialAbilityBLoader, hero.SpecialAbility(1));
        HideAllInfo();
    }

    public void HideAllInfo()
    {
        m_optionalBasicAttackLoader?.SetInfoShown(false);
        m_optionalSpecialAbilityALoader?.SetInfoShown(false);
        m_optionalSpecialAbilityBLoader?.SetInfoShown(false);
    }

    /// <summary>Opens the details of one ability in the place of the others', or closes them again.</summary>
    public void ToggleInfo(AbilityUILoader ability)
    {
        var wasOpen = ability.imageInfo?.SceneObject.ActiveSelf == true;
        HideAllInfo();
        if (!wasOpen)
            ability.ShowInfo();
    }

    /// <summary>A value raised by a purchased upgrade, as text.</summary>
    internal static string Upgraded(FP value, int percent, string format) =>
        (value.AsFloat + value.AsFloat * percent * 0.01f).ToString(format, CultureInfo.InvariantCulture);

    private static FP FigureOf(AbilityDataAsset ability)
    {
        var stats = ability.Settings.GetStatsForLevel(0);
        return ability.Figure switch
        {
            AbilityFigure.EffectDamage or AbilityFigure.EffectHeal => stats.OnHitEffects.FirstOrDefault().Value,
            AbilityFigure.AllAttacks => stats.AdditionalAttacks
                .Aggregate(stats.Damage, (sum, attack) => sum + (attack.AbilityData.Instance?.GetStatsForLevel(0).Damage ?? 0)),
            _ => stats.Damage,
        };
    }

    private void Show(AbilityUILoader? loader, AbilityDataAsset? ability)
    {
        loader?.LoadToUI(ability);
        if (loader == null || ability == null || playerAccountData == null)
            return;
        var isDamage = ability.Figure != AbilityFigure.EffectHeal;
        // A dash for abilities that do no damage, such as a roll. The attack upgrade makes nobody heal more.
        var figure = FigureOf(ability) is var value && value == 0 ? "–" : Upgraded(value, isDamage ? playerAccountData.Mods.Attack : 0, "f1");
        loader.ShowDamageAndCoolDown(figure, $"{Upgraded(ability.Settings.GetStatsForLevel(0).Cooldown, 0, "f1")} s");
        loader.ChangeLabelToHeal(isDamage);
    }
}
