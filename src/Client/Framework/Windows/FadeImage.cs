using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Makes an image glow up and down, to draw the eye to it.</summary>
public sealed class FadeImage : Behaviour
{
    public bool whiteOnDisable;
    public bool autoFade;
    public float intensitys = 0.4f;
    public Color colorFade = new(1, 0.8467263f, 0);

    /// <summary>The image's material while it glows.</summary>
    public Material? matFade;

    /// <summary>Seconds from dark to bright.</summary>
    public float duration = 1;

    private Image? image;
    private bool isFading;

    public void Fade(bool fade)
    {
        isFading = fade;
        image?.Material = fade ? matFade : null;
    }

    public void White()
    {
        if (whiteOnDisable)
            SetColor(Color.White);
    }

    protected override void OnCreated() => image = GetComponent<Image>();

    protected override void OnEnabled()
    {
        SetColor(colorFade);
        if (autoFade)
            Fade(true);
    }

    protected override void OnFrame()
    {
        if (!isFading)
            return;
        var glow = intensitys * Blend.SmoothStep(0, 1, Blend.PingPong(Clock.Now, duration) / duration);
        SetColor((image?.Color ?? colorFade).WithAlpha(0.6f * Math.Clamp(glow, 0, 1)));
    }

    protected override void OnDisabled() => White();

    private void SetColor(Color color)
    {
        if (image.IsAlive())
            image.Color = color;
    }
}
