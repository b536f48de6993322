using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Makes the pieces of a control that its author hasn't laid out, so that one line in a file is a whole control.</summary>
internal static class Parts
{
    public static T Add<T>(string name, Transform parent, Pin pin, Vector2 size = default, Vector2 position = default) where T : Component, new()
    {
        var part = new SceneObject(name, parent, active: false) { IsHidden = true };
        var rect = part.AddComponent<RectTransform>();
        rect.Pin = pin;
        if (size != default || pin == Pin.Fill)
            rect.SizeDelta = size;
        rect.AnchoredPosition = position;
        var component = rect as T ?? part.AddComponent<T>();
        part.SetActive(true);
        return component;
    }

    public static Image Shape(string name, Transform parent, string style, Pin pin, Vector2 size = default, Vector2 position = default)
    {
        var image = Add<Image>(name, parent, pin, size, position);
        image.Style = style;
        return image;
    }

    public static Text Label(string name, Transform parent, string font, string text, TextAlign align)
    {
        var label = Add<Text>(name, parent, Pin.Fill);
        (label.Font, label.Value, label.Align, label.Wrap) = (font, text, align, false);
        return label;
    }
}
