namespace Thornmaw.Engine;

/// <summary>A named look of the theme, with a variant for each state of a button.</summary>
public sealed class ShapeStyle(string name, ShapeLook[] looks)
{
    public string Name { get; } = name;

    public ref readonly ShapeLook For(SelectionState state) => ref looks[(int)state];
}
