namespace Thornmaw.Engine;

/// <summary>One thing that a canvas draws, in drawing order: a graphic, or a canvas inside it.</summary>
internal readonly record struct CanvasEntry(Graphic? Graphic, Canvas? Nested, RectClip? Clip, CanvasGroup? Group);
