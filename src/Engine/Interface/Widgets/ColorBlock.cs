namespace Thornmaw.Engine;

/// <summary>Colours that a control gives its graphic in each state.</summary>
[Storable]
public record struct ColorBlock
{
    public ColorBlock() { }

    [Stored] public Color NormalColor { get; set; } = Color.White;
    [Stored] public Color HighlightedColor { get; set; } = new(0.96f, 0.96f, 0.96f);
    [Stored] public Color PressedColor { get; set; } = new(0.78f, 0.78f, 0.78f);
    [Stored] public Color SelectedColor { get; set; } = new(0.96f, 0.96f, 0.96f);
    [Stored] public Color DisabledColor { get; set; } = new(0.78f, 0.78f, 0.78f, 0.5f);
    [Stored] public float FadeDuration { get; set; } = 0.1f;

    public readonly Color For(SelectionState state) => state switch
    {
        SelectionState.Highlighted => HighlightedColor,
        SelectionState.Pressed => PressedColor,
        SelectionState.Selected => SelectedColor,
        SelectionState.Disabled => DisabledColor,
        _ => NormalColor,
    };
}
