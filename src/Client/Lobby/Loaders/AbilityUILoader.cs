using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows one ability: its picture and, where there is room, its name, description and figures.</summary>
public sealed class AbilityUILoader : Behaviour, ILockstepAssetUILoader<AbilityDataAsset>
{
    public Text? labelDamage;
    public Text? textDamage;
    public Text? textCooldown;
    public Text? m_optionalDisplayName;
    public Text? m_optionalDescription;
    public Image? m_optionalIcon;
    public SceneObject? m_HealthIcon;
    public SceneObject? m_DamageIcon;

    /// <summary>The details, which a tap opens.</summary>
    public Image? imageInfo;

    public Image? imageFrame;

    public void LoadToUI(AbilityDataAsset? ability)
    {
        SceneObject.SetActive(ability != null);
        if (ability == null)
            return;
        m_optionalDisplayName?.Value = ability.CatalogItem.DisplayName;
        m_optionalDescription?.Value = ability.CatalogItem.Description;
        m_optionalIcon?.Sprite = ability.UIIcon;
    }

    public void ShowDamageAndCoolDown(string damage, string cooldown)
    {
        textDamage?.Value = damage;
        textCooldown?.Value = cooldown;
    }

    public void ChangeLabelToHeal(bool isDamage)
    {
        labelDamage?.Value = isDamage ? "Damage" : "Heal";
        m_DamageIcon?.SetActive(isDamage);
        m_HealthIcon?.SetActive(!isDamage);
    }

    public void ShowInfo() => SetInfoShown(true);

    internal void SetInfoShown(bool isShown)
    {
        imageInfo?.SceneObject.SetActive(isShown);
        imageFrame?.Enabled = !isShown;
    }
}
