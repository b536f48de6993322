using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Lets pointers reach the graphics of a canvas and of all canvases inside it.</summary>
public sealed class GraphicRaycaster : Raycaster
{
    public override void Raycast(Vector2 screen, List<RaycastResult> hits)
    {
        if (SceneObject.GetComponent<Canvas>() is { IsActiveAndEnabled: true } canvas)
            Search(canvas, screen, hits);
    }

    /// <summary>All canvases that listen to pointers, from the topmost down.</summary>
    internal static void RaycastAll(Vector2 screen, List<RaycastResult> hits)
    {
        var canvases = Canvases.TopLevel;
        for (var i = canvases.Count - 1; i >= 0; i--)
            if (Around(canvases[i]) is { } raycaster)
                raycaster.Search(canvases[i], screen, hits);
    }

    private static GraphicRaycaster? Around(Canvas canvas)
    {
        for (var node = canvas; node is not null; node = node.Outer)
            if (node.GetComponent<GraphicRaycaster>() is { } raycaster)
                return raycaster.IsActiveAndEnabled ? raycaster : null;
        return null;
    }

    private void Search(Canvas canvas, Vector2 screen, List<RaycastResult> hits)
    {
        var entries = canvas.Entries;
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            var entry = entries[i];
            if (entry.Graphic is { RayTarget: false } || entry.Clip?.Hides(screen) == true)
                continue;
            if (entry.Nested is not null)
                Search(entry.Nested, screen, hits);
            else if (entry.Graphic!.IsHitAt(screen) && entry.Group?.LetsRaysThrough != true)
                hits.Add(new(entry.Graphic.SceneObject, this, 0, new(screen, 0)));
        }
    }
}
