using Thornmaw.Engine;
using ZindleTools.UI;

namespace Thornmaw.Client;

/// <summary>One target in the picker. It draws itself anew only when it is told to, or while it counts down.</summary>
public sealed class DiscreteTargetUIButton : Behaviour
{
    public Button? button;
    public Image? portrait;
    public Image? disableImage;
    public Image? selectedBorder;
    public InterpelatedTextCounter? textCounter;

    /// <summary>The portrait's colour while its hero cannot be chosen.</summary>
    public Color goneColor = new(0.5f, 0.53f, 0.62f);

    private bool isDirty;
    private ITargetButtonUIHost? m_host;

    public ITargetButtonUIHost? Host
    {
        get => m_host;
        set
        {
            m_host = value;
            isDirty = true;
        }
    }

    public void RefreshUI() => isDirty = true;

    public void OnClick()
    {
        m_host?.OnClick();
        isDirty = true;
    }

    protected override void OnEnabled()
    {
        isDirty = true;
        button?.OnClick.AddListener(OnClick);
    }

    protected override void OnDisabled() => button?.OnClick.RemoveListener(OnClick);

    protected override void OnLateFrame()
    {
        if (!isDirty)
            return;
        isDirty = m_host?.UpdateNextFrame == true;
        SceneObject.SetActive(m_host != null && Draw(m_host));
    }

    /// <summary>Whether there is anything to see.</summary>
    private bool Draw(ITargetButtonUIHost target)
    {
        if (button != null)
            button.Interactable = target.IsInteractible;
        var isVisible = Show(portrait, target.PortraitSprite);
        if (portrait != null)
            (portrait.Grayness, portrait.Color) = target.IsInteractible ? (0, Color.White) : (1, goneColor);
        isVisible |= Show(disableImage, target.IsInteractible ? null : target.DisabledSprite);
        if (selectedBorder != null)
            selectedBorder.Enabled = target.IsSelected;
        if (textCounter == null)
            return isVisible;
        textCounter.SceneObject.SetActive(target.HasCounter);
        if (target.HasCounter)
            textCounter.SetTargetValue(Math.Ceiling(target.Counter));
        else
            textCounter.SetCurrentValue(0);
        return isVisible || target.HasCounter;
    }

    private static bool Show(Image? image, Sprite? sprite)
    {
        if (image == null)
            return false;
        image.Sprite = sprite;
        image.SceneObject.SetActive(sprite != null);
        return sprite != null;
    }
}
