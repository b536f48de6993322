using Thornmaw.Engine;

namespace Thornmaw;

/// <summary>The sizes of a control in each of its states.</summary>
[Storable]
public sealed class LayoutBlock
{
    public LayoutElementState normalState = new();

    /// <summary>Also while the control is selected.</summary>
    public LayoutElementState highlightedState = new();
    public LayoutElementState pressedState = new();
    public LayoutElementState disabledState = new();
}

/// <summary>A control that grows or shrinks when it is pointed at, pressed or switched off.</summary>
public sealed class SelectibleLayoutElement : Selectable, IStateLayoutElement
{
    public LayoutBlock SelectionLayouts = new();

    public LayoutElementState CurrentLayout => CurrentSelectionState switch
    {
        SelectionState.Normal => SelectionLayouts.normalState,
        SelectionState.Highlighted or SelectionState.Selected => SelectionLayouts.highlightedState,
        SelectionState.Pressed => SelectionLayouts.pressedState,
        SelectionState.Disabled => SelectionLayouts.disabledState,
        _ => throw new InvalidOperationException("The current Selectible State is in a unrecognisable state"),
    };

    protected override void ShowState(SelectionState state, bool instant)
    {
        base.ShowState(state, instant);
        RebuildLayout();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        RebuildLayout();
    }

    protected override void OnDisabled()
    {
        RebuildLayout();
        base.OnDisabled();
    }

    protected override void OnParentChanging()
    {
        base.OnParentChanging();
        RebuildLayout();
    }

    protected override void OnParentChanged()
    {
        base.OnParentChanged();
        RebuildLayout();
    }

    private void RebuildLayout()
    {
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark(RectTransform);
    }
}
