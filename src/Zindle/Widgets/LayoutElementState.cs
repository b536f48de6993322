using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>The sizes that an object asks for in one of its states. −1 leaves a size open; so does <see cref="IgnoreLayout"/> for all.</summary>
[Storable]
public sealed class LayoutElementState : ILayoutElement
{
    public bool IgnoreLayout;
    [Stored] private float m_minWidth = -1;
    [Stored] private float m_preferredWidth = -1;
    [Stored] private float m_flexibleWidth = -1;
    [Stored] private float m_minHeight = -1;
    [Stored] private float m_preferredHeight = -1;
    [Stored] private float m_flexibleHeight = -1;
    [Stored] private int m_layoutPriority;

    public float MinWidth { get => Unless(m_minWidth); set => m_minWidth = value; }
    public float PreferredWidth { get => Unless(m_preferredWidth); set => m_preferredWidth = value; }
    public float FlexibleWidth { get => Unless(m_flexibleWidth); set => m_flexibleWidth = value; }
    public float MinHeight { get => Unless(m_minHeight); set => m_minHeight = value; }
    public float PreferredHeight { get => Unless(m_preferredHeight); set => m_preferredHeight = value; }
    public float FlexibleHeight { get => Unless(m_flexibleHeight); set => m_flexibleHeight = value; }
    public int LayoutPriority { get => IgnoreLayout ? -1 : m_layoutPriority; set => m_layoutPriority = value; }

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() { }

    private float Unless(float size) => IgnoreLayout ? -1 : size;
}

/// <summary>Asks for the sizes of its current state.</summary>
public interface IStateLayoutElement : ILayoutElement
{
    LayoutElementState CurrentLayout { get; }

    float ILayoutElement.MinWidth => CurrentLayout.MinWidth;
    float ILayoutElement.PreferredWidth => CurrentLayout.PreferredWidth;
    float ILayoutElement.FlexibleWidth => CurrentLayout.FlexibleWidth;
    float ILayoutElement.MinHeight => CurrentLayout.MinHeight;
    float ILayoutElement.PreferredHeight => CurrentLayout.PreferredHeight;
    float ILayoutElement.FlexibleHeight => CurrentLayout.FlexibleHeight;
    int ILayoutElement.LayoutPriority => CurrentLayout.LayoutPriority;

    void ILayoutElement.CalculateLayoutInputHorizontal() { }

    void ILayoutElement.CalculateLayoutInputVertical() { }
}
