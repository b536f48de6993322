using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>Has one size while it is on and another while it is off.</summary>
public class ConditionalLayoutElement : InterfaceBehaviour, IStateLayoutElement
{
    [Stored] private bool m_isOn = true;
    public LayoutElementState onState = new();
    public LayoutElementState offState = new();

    /// <summary>Setting this doesn't rebuild the layout; <see cref="SetActive"/> does.</summary>
    public bool IsOn { get => m_isOn; set => m_isOn = value; }

    public LayoutElementState CurrentLayout => m_isOn ? onState : offState;

    public void SetActive(bool on)
    {
        m_isOn = on;
        RebuildLayout();
    }

    protected override void OnEnabled() => RebuildLayout();

    protected override void OnDisabled() => RebuildLayout();

    protected override void OnParentChanging() => RebuildLayout();

    protected override void OnParentChanged() => RebuildLayout();

    private void RebuildLayout()
    {
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark(RectTransform);
    }
}
