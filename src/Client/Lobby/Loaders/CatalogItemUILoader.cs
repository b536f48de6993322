using Thornmaw.Engine;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>Shows any item of a catalogue: picture, name, description, and the words of an emote. Every part is optional.</summary>
public class CatalogItemUILoader : InjectedLoader, ICatalogItemUILoader
{
    public Text? m_displayName;
    public Text? m_optionalDescription;
    public Image? m_icon;
    public Text? m_emoteText;

    /// <summary>If set, items are handed to this animation of rewards instead of being shown here.</summary>
    public VirtualCurrencyUILoader? loaderAnim;

    public bool hideWhenNull;

    public void LoadToUI(CatalogItem? item) => WhenInjected(() => LoadUI_Internal(item), item != null || !hideWhenNull);

    public void Gray() => m_displayName?.UseGradient = false;

    protected virtual void LoadUI_Internal(CatalogItem? item)
    {
        if (item != null && loaderAnim != null)
        {
            loaderAnim.LoadToUI(item.ItemId, amount: 1);
            return;
        }
        m_icon?.Sprite = item.LoadPicture();
        m_icon?.Enabled = m_icon.Sprite != null;
        m_displayName?.Value = item?.ItemClass == LoadoutConfig.Killstreak ? item.DisplayName.Replace("Killstreak", "") : item?.DisplayName ?? "";
        m_optionalDescription?.Value = item?.Description ?? "";
        EmoteText.Show(m_emoteText, item);
        SceneObject.SetActive(item != null || !hideWhenNull);
    }
}
