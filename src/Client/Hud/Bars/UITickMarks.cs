using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

public enum TickDirection
{
    Horizontal = 0,
    Vertical = 1,
}

/// <summary>Marks at even distances along a bar.</summary>
[Storable]
public struct TickMarks()
{
    /// <summary>The bar's length divided by the distance between two marks.</summary>
    public float count;

    public float thickness = 1;

    /// <summary>How much of the bar's breadth a mark covers.</summary>
    public float fillRatio = 1;

    public Color tint = Color.White;

    /// <summary>From which end marks are counted (centred: from both), and which long side of the bar they touch.</summary>
    public ChildAlign tickAlignment = ChildAlign.TopLeft;
}

/// <summary>Draws two sets of marks over a bar, so that players can count health instead of guessing it.</summary>
public sealed class UITickMarks : MeshGraphic
{
    [Stored] private TickDirection m_tickDirection;
    [Stored] private TickMarks m_majorTicks = new();
    [Stored] private TickMarks m_minorTicks = new();

    public UITickMarks() => RayTarget = false;

    public TickDirection Direction
    {
        get => m_tickDirection;
        set => Change(ref m_tickDirection, value);
    }

    public TickMarks MajorTicks
    {
        get => m_majorTicks;
        set => Change(ref m_majorTicks, value);
    }

    public TickMarks MinorTicks
    {
        get => m_minorTicks;
        set => Change(ref m_minorTicks, value);
    }

    /// <summary>Where a mark lies along the bar, from 0 to 1, and its twin on the other half; -1 without one.</summary>
    private static (float Place, float Twin) PlaceOf(int mark, in TickMarks marks, TickDirection direction)
    {
        var along = mark / marks.count;
        var side = (int)marks.tickAlignment;
        var part = direction == TickDirection.Horizontal ? side % 3 : 2 - side / 3;
        return part switch
        {
            0 => (along, -1),
            1 => (along / 2, 1 - along / 2),
            _ => (1 - along, -1),
        };
    }

    protected override void BuildMesh(GraphicMesh mesh)
    {
        Draw(mesh, m_minorTicks);
        Draw(mesh, m_majorTicks);
    }

    private void Draw(GraphicMesh mesh, in TickMarks marks)
    {
        for (var mark = 1; mark < marks.count; mark++)
        {
            var (place, twin) = PlaceOf(mark, marks, m_tickDirection);
            Draw(mesh, marks, place);
            if (twin >= 0)
                Draw(mesh, marks, twin);
        }
    }

    private void Draw(GraphicMesh mesh, in TickMarks marks, float place)
    {
        var rect = PixelAdjustedRect;
        var isHorizontal = m_tickDirection == TickDirection.Horizontal;
        var side = (int)marks.tickAlignment;
        var free = (1 - marks.fillRatio) * (isHorizontal ? (2 - side / 3) / 2f : side % 3 / 2f);
        var (low, high) = (free, free + marks.fillRatio);
        var (from, to) = isHorizontal
            ? (rect.At(new(place, low)), rect.At(new(place, high)))
            : (rect.At(new(low, place)), rect.At(new(high, place)));
        var half = (isHorizontal ? Vector2.UnitX : Vector2.UnitY) * marks.thickness / 2;
        mesh.AddQuad(from - half, to - half, to + half, from + half, marks.tint);
    }
}
