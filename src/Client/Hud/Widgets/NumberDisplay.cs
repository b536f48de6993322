using Thornmaw.Engine;
using ZindleTools.UI;

namespace Thornmaw;

/// <summary>A label that shows a whole number: a countdown, a level, damage.</summary>
public abstract class NumberDisplay : Behaviour, INumberDisplay
{
    public abstract void DisplayNumber(int number);
}

/// <summary>Shows a number in digits.</summary>
public sealed class TextNumberDisplay : NumberDisplay
{
    public Text label = null!;

    private int? _shown;

    public override void DisplayNumber(int number)
    {
        if (number != _shown)
            (_shown, label.Value) = (number, $"{number}");
    }
}

/// <summary>Shows a number of seconds as a time.</summary>
public sealed class TimerNumberDisplay : NumberDisplay
{
    public TimerToTextRenderer timeRenderer = null!;

    public override void DisplayNumber(int number)
    {
        if ((int)timeRenderer.Timer != number)
            timeRenderer.SetTimer(number);
    }
}

/// <summary>Shows a number as so many lit parts of a ring.</summary>
public sealed class SlottedNumberDisplay : Behaviour, INumberDisplay
{
    /// <summary>How much of the ring is filled for one part, for two, and so on.</summary>
    public float[] SlotRadialPositions = [];

    public Image highlightsRadialSlots = null!;

    private int activeIndex;

    public void DisplayNumber(int number)
    {
        if (number != activeIndex + 1)
            SetActiveSlots(number - 1);
    }

    /// <param name="last">The last lit part; -1 lights none.</param>
    public void SetActiveSlots(int last)
    {
        activeIndex = Math.Min(last, SlotRadialPositions.Length - 1);
        highlightsRadialSlots.FillAmount = activeIndex >= 0 ? SlotRadialPositions[activeIndex] : 0;
    }
}
