using SkiaSharp;

namespace Thornmaw.Engine;

/// <summary>All canvases that are on, from the lowest to the topmost.</summary>
public static class Canvases
{
    private static readonly List<Canvas> Enabled = [];
    private static readonly List<Canvas> Ordered = [];
    private static bool _unsorted;

    public static bool AnyOpen => Enabled.Count > 0;

    /// <summary>Draws the whole interface. The target is as large as <see cref="Devices.ScreenSize"/>.</summary>
    public static void Draw(SKCanvas target)
    {
        LayoutRebuilder.Update();
        var sorted = TopLevel;
        for (var i = 0; i < sorted.Count; i++)
            sorted[i].Draw(target);
    }

    /// <summary>Lays out everything that has changed, without waiting for the end of the frame.</summary>
    public static void ForceUpdate() => LayoutRebuilder.Update();

    /// <summary>Root canvases and those with an order of their own, in drawing order.</summary>
    internal static List<Canvas> TopLevel
    {
        get
        {
            if (!_unsorted)
                return Ordered;
            _unsorted = false;
            Ordered.Clear();
            foreach (var canvas in Enabled)
            {
                if (canvas.Outer is not null && !canvas.OwnOrder)
                    continue;
                var place = Ordered.Count;
                while (place > 0 && IsAbove(Ordered[place - 1], canvas))
                    place--;
                Ordered.Insert(place, canvas);
            }
            return Ordered;
        }
    }

    internal static void Add(Canvas canvas)
    {
        Enabled.Add(canvas);
        _unsorted = true;
    }

    internal static void Remove(Canvas canvas)
    {
        Enabled.Remove(canvas);
        _unsorted = true;
    }

    internal static void Sort() => _unsorted = true;

    internal static void FitToScreen()
    {
        for (var i = 0; i < Enabled.Count; i++)
            Enabled[i].Fit();
    }

    internal static void Reset()
    {
        Enabled.Clear();
        Ordered.Clear();
        _unsorted = false;
    }

    private static bool IsAbove(Canvas a, Canvas b) => a.Mode != b.Mode ? a.Mode == CanvasMode.Overlay : a.Order > b.Order;
}
