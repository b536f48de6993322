using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Keeps a volume that the player has chosen, and applies it. A slider on the same object shows and changes it.</summary>
public sealed class AudioMixerValueHandler : Behaviour
{
    /// <summary>The name under which the value is stored.</summary>
    public string prefsName = "";

    public string exposedParamName = AudioMixer.VolumeParameter;
    public float m_value = 7;

    /// <summary>From the slider's value to decibels.</summary>
    public Curve PostProcessorCurve = Curve.Parse("0 -80, 0.5 -40, 2 -22, 4 -11, 7 -2, 10 3");

    public MixerKind[] mixers = [];

    private Slider? m_slider;

    public float Value
    {
        get => m_value;
        set => SetParameter(value);
    }

    public void SetParameter(float value)
    {
        Preferences.SetFloat(prefsName, value);
        Apply(value);
    }

    protected override void OnEnabled()
    {
        // A default isn't stored, so that players who have chosen nothing get better defaults later.
        Apply(Preferences.GetFloat(prefsName, m_value));
        m_slider ??= GetComponent<Slider>();
        if (m_slider == null)
            return;
        m_slider.SetWithoutNotify(m_value);
        m_slider.OnValueChanged.AddListener(SetParameter);
    }

    protected override void OnDisabled() => m_slider?.OnValueChanged.RemoveListener(SetParameter);

    private void Apply(float value)
    {
        m_value = value;
        var mapped = PostProcessorCurve.Evaluate(value);
        foreach (var mixer in mixers)
            Mixers.Of(mixer).SetFloat(exposedParamName, mapped);
    }
}
