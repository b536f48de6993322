namespace Thornmaw.Engine;

/// <summary>A named look of the theme, with its variants for everything that can happen to a button.</summary>
public sealed class ShapeStyle(string name, ShapeLook[] looks)
{
    public string Name { get; } = name;

    public ref readonly ShapeLook For(SelectionState state) => ref looks[(int)state];
}
