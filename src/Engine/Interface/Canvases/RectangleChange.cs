namespace Thornmaw.Engine;

/// <summary>What the components of a rectangle are told about.</summary>
internal enum RectangleChange
{
    Size,
    ParentChanging,
    ParentChanged,
    CanvasGroup,
}
