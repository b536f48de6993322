using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows a skin's name, pictures, abilities and first-level stats with the player's upgrades. Every part is optional.</summary>
public sealed class SkinUILoader : AbstractSkinUILoader
{
    public HeroUILoader? m_optionalHeroLoader;
    public Text? m_optionalDisplayName;
    public Text? m_optionalDescription;
    public Text? m_optionalSizeCategory;
    public Image? m_optionalMiniMapIcon;
    public Image? m_optionalIcon256;

    /// <summary>Shows the skin's full-length picture.</summary>
    public Image? m_optionalStoreCardIcon;

    /// <summary>If set, the skin is also put on the stage of the menu.</summary>
    public Graphic? m_optionalVisualizer;

    public RarityLight? m_optionalRarity;
    public AbilityUILoader? m_optionalBasicAttackLoader;
    public AbilityUILoader? m_optionalSpecialAbilityALoader;
    public AbilityUILoader? m_optionalSpecialAbilityBLoader;
    public Text? healthText;
    public Text? speedText;
    public Text? armorText;

    /// <summary>Further loaders of the same panel, which are given the same skin.</summary>
    public AbstractSkinUILoader[] Companions = [];

    [Inject] public SkinSelectSignal SkinSelectSignal { get; set; } = null!;

    protected override void LoadUI_Internal(SkinDataAsset? skin)
    {
        foreach (var companion in Companions)
            companion.LoadToUI(skin);
        m_optionalIcon256.ShowPicture(skin?.SkinSprite_256);
        if (skin == null)
        {
            if (disableOnNull)
                SceneObject.SetActive(false);
            return;
        }

        m_optionalHeroLoader?.playerAccountData = PlayerAccountData;
        m_optionalHeroLoader?.LoadToUI(skin);
        m_optionalDisplayName?.Value = skin.CatalogItem.DisplayName;
        m_optionalDescription?.Value = skin.CatalogItem.Description;
        m_optionalSizeCategory?.Value = skin.sizeCategory;
        m_optionalMiniMapIcon?.Sprite = skin.MapSprite_128;
        m_optionalStoreCardIcon?.Sprite = skin.storeCard;
        m_optionalRarity?.Show(skin.SkinData.Rarity);

        var (stats, mods) = (skin.Settings.GetStatsForLevel(0), PlayerAccountData.Mods);
        healthText?.Value = HeroUILoader.Upgraded(stats.MaxHealth, mods.Health, "f0");
        speedText?.Value = HeroUILoader.Upgraded(stats.Speed, mods.Speed, "f1");
        armorText?.Value = HeroUILoader.Upgraded(stats.Armor, mods.Armor, "f1");

        m_optionalBasicAttackLoader?.LoadToUI(skin.BasicAbility);
        if (skin.SpecialAbility(0) is { } first)
            m_optionalSpecialAbilityALoader?.LoadToUI(first);
        if (skin.SpecialAbility(1) is { } second)
            m_optionalSpecialAbilityBLoader?.LoadToUI(second);

        if (m_optionalVisualizer != null)
            SkinSelectSignal.Dispatch(skin);
        SceneObject.SetActive(true);
    }
}
