using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Lays out everything that the theme offers, with its names: colours, letterings, shapes in each state, icons.</summary>
internal static class ThemePicture
{
    public static void Fill()
    {
        var screen = new SceneObject("Theme");
        screen.AddComponent<Canvas>().ReferenceSize = new(1920, 2160);
        var page = screen.AddComponent<VerticalLayout>();
        (page.Padding, page.Spacing) = (new(40), 14);

        var colors = Section(page, "Colours", new(112, 74));
        foreach (var name in Theme.Current.ColorNames)
            Add<Image>(colors, name).Color = Theme.Current.Color(name);

        var texts = Section(page, "Texts", new(296, 92));
        foreach (var name in Theme.Current.TextNames)
        {
            var text = Add<Text>(texts, name);
            (text.Font, text.Value, text.Align, text.Wrap, text.AutoSize) = (name, "Raptor 148", TextAlign.Center, false, true);
        }

        var shapes = Section(page, "Shapes: as they are, pointed at, pressed, selected, off", new(445, 92));
        foreach (var name in Theme.Current.ShapeNames)
        {
            var row = Add<HorizontalLayout>(shapes, name);
            (row.Spacing, row.ExpandWidth, row.ExpandHeight, row.Padding) = (12, true, true, new(6));
            foreach (var state in Enum.GetValues<SelectionState>())
            {
                var image = new SceneObject($"{state}", row.Transform).AddComponent<Image>();
                image.Style = name;
                image.ShowState(state);
            }
        }

        var icons = Section(page, "Icons", new(100, 92));
        foreach (var file in Directory.EnumerateFiles(Content.PathOf("icons")).Order(StringComparer.Ordinal))
        {
            var name = Path.GetFileNameWithoutExtension(file);
            var icon = Add<Image>(icons, name);
            (icon.Sprite, icon.KeepAspect) = (Sprite.Load("icons/" + name), true);
        }
    }

    private static GridLayout Section(VerticalLayout page, string title, Vector2 cell)
    {
        var heading = new SceneObject(title, page.Transform).AddComponent<Text>();
        (heading.Font, heading.Value) = ("Heading", title);
        var grid = new SceneObject("Grid", page.Transform).AddComponent<GridLayout>();
        (grid.CellSize, grid.Spacing) = (cell, new(10, 8));
        return grid;
    }

    /// <summary>A sample with its name below.</summary>
    private static T Add<T>(GridLayout grid, string name) where T : Component, new()
    {
        var cell = new SceneObject(name, grid.Transform).AddComponent<RectTransform>();
        var sample = new SceneObject("Sample", cell).AddComponent<RectTransform>();
        (sample.Pin, sample.SizeDelta, sample.AnchoredPosition) = (Pin.Fill, new(0, -26), new(0, 13));
        var label = new SceneObject("Name", cell).AddComponent<Text>();
        (label.Font, label.Size, label.Value, label.Align, label.Trim, label.Wrap) = ("Small", 16, name, TextAlign.Center, true, false);
        (label.RectTransform.Pin, label.RectTransform.SizeDelta) = (Pin.FillBottom, new(0, 24));
        return sample.SceneObject.AddComponent<T>();
    }
}
