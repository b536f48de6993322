using System.Collections;
using Thornmaw.Engine;
using Thornmaw.Utilities;
using ZindleTools.Utilities;

namespace Thornmaw.Client;

/// <summary>One line of the feed of alerts: it pulses when it comes, and fades.</summary>
public sealed class AlertFeedLine : Behaviour, IPoolable
{
    // Pale enough to be read over grass.
    private static readonly Color Good = new(0.7f, 1, 0.62f);
    private static readonly Color Bad = new(1, 0.56f, 0.48f);

    /// <summary>Multiplied by the line's own colour, over the time that it stays.</summary>
    public Gradient fadeCurve = Gradient.Parse("0 #FFFFFF, .75 #FFFFFF, 1 #FFFFFF00");

    public Text textLabel = null!;

    /// <summary>The same text behind it, which swells.</summary>
    public Text textBgAnim = null!;

    public int maxFontSize = 70;

    /// <summary>Seconds that the line stays.</summary>
    public float primaryDuration = 2;

    public float pulseDuration = 2;

    private float primaryTimer;
    private Color fontColor = Bad;
    private Routine? handle;

    public bool IsActive { get; private set; }

    public string Message
    {
        get => textLabel.Value;
        set => textLabel.Value = textBgAnim.Value = value;
    }

    /// <summary>The message is good news for the player's team.</summary>
    public bool IsTeamMessage
    {
        get => fontColor == Good;
        set => fontColor = value ? Good : Bad;
    }

    public void SetupMessage(string message, bool isTeamMsg, float duration) =>
        (primaryDuration, Message, IsTeamMessage) = (duration, message, isTeamMsg);

    public void Activate()
    {
        IsActive = true;
        SceneObject.SetActive(true);
        Begin();
    }

    public void Deactivate()
    {
        IsActive = false;
        SceneObject.SetActive(false);
    }

    protected override void OnEnabled() => Begin();

    protected override void OnDisabled()
    {
        if (IsActive)
            PoolController.DespawnInstance(SceneObject);
    }

    protected override void OnFrame()
    {
        if (!IsActive)
            return;
        if (primaryTimer >= primaryDuration)
        {
            PoolController.DespawnInstance(SceneObject);
            return;
        }
        textLabel.Color = fadeCurve.Evaluate(primaryTimer / primaryDuration) * fontColor;
        primaryTimer += Clock.FrameTime;
    }

    private void Begin()
    {
        primaryTimer = 0;
        this.RestartCoroutine(Pulse(), ref handle);
    }

    private IEnumerator Pulse()
    {
        textBgAnim.Size = textLabel.Size;
        for (var timer = 0f; timer < pulseDuration; timer += Clock.FrameTime)
        {
            var part = timer / pulseDuration;
            if (part * maxFontSize > textLabel.Size)
            {
                textBgAnim.Enabled = true;
                textBgAnim.Size = part * maxFontSize;
                textBgAnim.Color = fadeCurve.Evaluate(part) * fontColor;
            }
            yield return null;
        }
        textBgAnim.Enabled = false;
    }
}
