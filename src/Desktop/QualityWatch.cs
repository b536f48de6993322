using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.Desktop;

/// <summary>
/// Lowers the quality until the machine holds 50 frames a second: first the level, then the size at which the world is drawn.
/// The next start begins with what it found. A level that the player has chosen stays.
/// </summary>
public sealed class QualityWatch
{
    private const float WantedRate = 50;

    /// <summary>The part of a screen's or the battery saver's rate that counts as keeping up with it.</summary>
    private const float ShareOfLimit = 0.84f;

    private const float SecondsPerVerdict = 1.5f;

    /// <summary>The most seconds that a frame counts for: loading makes longer ones, which say nothing about the card.</summary>
    private const float MostOfOneFrame = 0.15f;

    /// <summary>After two minutes of a match at the full rate, the next start tries a step higher: the machine may just have been busy.</summary>
    private const int EasyVerdictsBeforeRetry = 80;

    private const int FirstLowStep = 2;
    private const int FirstStepOfSoftware = 4;

    private static readonly (int Level, float Scale)[] Steps = [(2, 1), (1, 1), (0, 1), (0, 0.8f), (0, 0.67f), (0, 0.58f), (0, 0.5f), (0, 0.4f)];

    private readonly List<float> _frames = [];
    private readonly string _preference;
    private readonly int? _optionLevel;
    private float _seconds;
    private int _easyVerdicts;
    private int _step;

    /// <param name="renderer">The graphics card's name: what was found for one says nothing about another.</param>
    /// <param name="optionLevel">What the command line asks for.</param>
    public QualityWatch(string renderer, bool isSoftware, int? optionLevel)
    {
        (_preference, _optionLevel) = ($"QualityStep {renderer}", optionLevel);
        _step = Math.Clamp(Preferences.GetInt(_preference, isSoftware ? FirstStepOfSoftware : 0), 0, Steps.Length - 1);
        (Quality.Level, Quality.LowScale) = (ChosenLevel ?? Steps[_step].Level, Steps[_step].Scale);
    }

    private int? ChosenLevel => _optionLevel ?? QualitySettingsDropdown.StoredLevel;

    /// <param name="rateLimit">Frames a second that the screen or the battery saver allows.</param>
    /// <param name="showsWorld">A match, and no menu, fills the window.</param>
    public void Note(float frameSeconds, float rateLimit, bool showsWorld)
    {
        _frames.Add(MathF.Min(frameSeconds, MostOfOneFrame));
        _seconds += _frames[^1];
        if (_seconds < SecondsPerVerdict)
            return;
        var (rate, wanted) = (TakeRate(), MathF.Min(WantedRate, rateLimit * ShareOfLimit));
        if (rate < wanted)
            StepDown(rate < wanted / 3 ? 2 : 1, showsWorld);
        if (showsWorld)
            _easyVerdicts = rate > WantedRate * 1.16f ? _easyVerdicts + 1 : 0;
        if (_easyVerdicts == EasyVerdictsBeforeRetry && ChosenLevel is null or 0)
            Preferences.SetInt(_preference, Math.Max(_step - 1, 0));
    }

    // Leaves out the slowest fifth of the frames, so that hitches don't count.
    private float TakeRate()
    {
        _frames.Sort();
        var (count, seconds) = (_frames.Count * 4 / 5, 0f);
        for (var i = 0; i < count; i++)
            seconds += _frames[i];
        _frames.Clear();
        _seconds = 0;
        return count / seconds;
    }

    private void StepDown(int steps, bool showsWorld)
    {
        var isChosen = ChosenLevel is not null;
        if (isChosen && Quality.Level > 0)
            return;
        // Drawing the world smaller doesn't speed up a menu.
        var lowest = showsWorld ? Steps.Length - 1 : Math.Max(_step, FirstLowStep + 1);
        _step = Math.Min((isChosen ? Math.Max(_step, FirstLowStep) : _step) + steps, lowest);
        (Quality.Level, Quality.LowScale) = Steps[_step];
        if (Preferences.GetInt(_preference) != _step)
            Preferences.SetInt(_preference, _step);
    }
}
