using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows one ability: its picture and, where there is room, its name.</summary>
public sealed class AbilityUILoader : Behaviour
{
    public Text? m_optionalDisplayName;
    public Image? m_optionalIcon;

    public void LoadToUI(AbilityDataAsset? ability)
    {
        SceneObject.SetActive(ability != null);
        if (ability == null)
            return;
        if (m_optionalDisplayName != null)
            m_optionalDisplayName.Value = ability.CatalogItem.DisplayName;
        if (m_optionalIcon != null)
            m_optionalIcon.Sprite = ability.UIIcon;
    }
}
