namespace Thornmaw.Engine;

/// <summary>Says how large something wants to be. −1 means that it doesn't say; the highest priority wins.</summary>
public interface ILayoutElement
{
    float MinWidth { get; }
    float PreferredWidth { get; }

    /// <summary>The share of room that is left over.</summary>
    float FlexibleWidth { get; }

    float MinHeight { get; }
    float PreferredHeight { get; }
    float FlexibleHeight { get; }
    int LayoutPriority { get; }

    /// <summary>Runs before the widths are read; everything below has been asked already.</summary>
    void CalculateLayoutInputHorizontal();

    /// <summary>Runs before the heights are read, when all widths are final.</summary>
    void CalculateLayoutInputVertical();
}

/// <summary>Sets sizes while the layout is rebuilt: its own, or with <see cref="ILayoutGroup"/> those of its children.</summary>
public interface ILayoutController
{
    void SetLayoutHorizontal();

    void SetLayoutVertical();
}

/// <summary>Arranges its children.</summary>
public interface ILayoutGroup : ILayoutController;

/// <summary>Lets a child of a layout group stay where it is.</summary>
public interface ILayoutIgnorer
{
    bool IgnoreLayout { get; }
}
