using System.Collections;
using Thornmaw;
using Thornmaw.Engine;
using ZindleTools.API;
using ZindleTools.Collections;
using ZindleTools.Events;
using ZindleTools.Utilities;

namespace ZindleTools.UI;

/// <summary>
/// Shows a number and counts to a new one over a short time. While its object is hidden it only remembers what to count to.
/// </summary>
public sealed class InterpelatedTextCounter : Behaviour
{
    /// <summary>Seconds from one value to the next.</summary>
    public float duration = 0.5f;
    public InterpelationType mode = InterpelationType.Sine;
    public Curve? interpelationCurve;

    /// <summary>See <see cref="StandardNumberFormatProvider"/>.</summary>
    public string textFormat = "N0";
    public Text? textMesh;

    /// <summary>A second label that shows the same.</summary>
    public Text? text;

    public ActionEvent OnBeginAnimateValue = new();
    public ActionEvent OnUpdateAnimateValue = new();
    public ActionEvent OnEndAnimateValue = new();

    private char[]? chararray;
    private Routine? handle;
    private double m_targetValue;
    private double m_currentValue;
    private bool _showsGivenText;

    /// <summary>True from the begin event until the end event.</summary>
    public bool IsAnimating { get; private set; }

    /// <summary>The number shown. Setting it leaves a running count alone.</summary>
    public double CurrentValue
    {
        get => m_currentValue;
        set
        {
            m_currentValue = value;
            Show(value);
        }
    }

    /// <summary>The number to reach. Setting it starts to count.</summary>
    public double TargetValue
    {
        get => m_targetValue;
        set
        {
            m_targetValue = value;
            _showsGivenText = false;
            if (!IsActiveAndEnabled)
                return;
            if (m_targetValue != m_currentValue)
            {
                this.RestartCoroutine(Count(), ref handle);
                return;
            }
            this.TryStopCoroutine(ref handle);
            CurrentValue = m_targetValue;
            IsAnimating = true;
            OnBeginAnimateValue.Invoke();
            OnUpdateAnimateValue.Invoke();
            IsAnimating = false;
            OnEndAnimateValue.Invoke();
        }
    }

    public void SetTargetValue(double value) => TargetValue = value;
    public void SetTargetValue(float value) => TargetValue = value.Widen();
    public void SetTargetValue(int value) => TargetValue = value;

    public void SetTargetValue(double value, string format)
    {
        textFormat = format;
        TargetValue = value;
    }

    public void SetTargetValue(float value, string format) => SetTargetValue(value.Widen(), format);
    public void SetTargetValue(int value, string format) => SetTargetValue((double)value, format);

    /// <summary>Shows a number at once, without events.</summary>
    public void SetCurrentValue(double value)
    {
        this.TryStopCoroutine(ref handle);
        IsAnimating = false;
        m_targetValue = value;
        CurrentValue = value;
    }

    public void SetCurrentValue(float value) => SetCurrentValue(value.Widen());
    public void SetCurrentValue(int value) => SetCurrentValue((double)value);

    public void SetCurrentValue(double value, string format)
    {
        textFormat = format;
        SetCurrentValue(value);
    }

    public void SetCurrentValue(float value, string format) => SetCurrentValue(value.Widen(), format);
    public void SetCurrentValue(int value, string format) => SetCurrentValue((double)value, format);

    /// <summary>Shows a number without taking it as a value; it stays until a value is set.</summary>
    public void SetText(double number)
    {
        Show(number);
        _showsGivenText = true;
    }

    public void SetText(float number) => SetText(number.Widen());
    public void SetText(int number) => SetText((double)number);

    /// <summary>Shows a text in place of the number, such as "OWNED" for a price; it stays until a value is set.</summary>
    public void SetText(string value)
    {
        if (IsAnimating)
        {
            StopRoutine(handle);
            (m_currentValue, IsAnimating) = (m_targetValue, false);
        }
        if (textMesh.IsAlive())
            textMesh.Value = value;
        if (text.IsAlive())
            text.Value = value;
        _showsGivenText = true;
    }

    protected override void OnEnabled()
    {
        if (_showsGivenText)
            return;
        if (m_targetValue != m_currentValue)
            this.RestartCoroutine(Count(), ref handle);
        else
            SetCurrentValue(m_currentValue);
    }

    private IEnumerator Count()
    {
        var progress = 0f;
        var start = m_currentValue;
        IsAnimating = true;
        OnBeginAnimateValue.Invoke();
        while (progress < 1 && duration > 0)
        {
            progress = Math.Min(1, progress + Clock.FrameTime / duration);
            CurrentValue = Interpelation.InterpelateDouble(start, m_targetValue, progress, mode, interpelationCurve);
            OnUpdateAnimateValue.Invoke();
            yield return null;
        }
        CurrentValue = m_targetValue;
        IsAnimating = false;
        OnEndAnimateValue.Invoke();
    }

    // Labels compare what they are given, so an unchanged number costs no new layout.
    private void Show(double number)
    {
        _showsGivenText = false;
        StandardNumberFormatProvider.ToDistinctCharArray(number, textFormat, ref chararray);
        // The invariant culture writes '¤' for every currency.
        if (chararray is ['¤', ..])
            chararray[0] = '$';
        if (textMesh.IsAlive())
            textMesh.SetCharArray(chararray!);
        if (text.IsAlive())
            text.SetCharArray(chararray!);
    }
}
