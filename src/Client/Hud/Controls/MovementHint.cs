using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Says how to walk, until the player has walked a little.</summary>
public sealed class MovementHint : InputHandlerBase
{
    private const float FadeDuration = 0.4f;

    public CanvasGroup? group;

    /// <summary>Seconds of walking after which a player needs no hint any more.</summary>
    public float lesson = 1;

    public override void ClearInput() { }

    protected override void OnFrame()
    {
        if (manager!.MovementInput != default)
            lesson -= Clock.FrameTime;
        // On a touch screen the stick itself shows how to walk.
        group!.Alpha = Devices.UsesFingers ? 0 : float.Clamp(1 + lesson / FadeDuration, 0, 1);
        if (lesson < -FadeDuration)
            SceneObject.SetActive(false);
    }
}
