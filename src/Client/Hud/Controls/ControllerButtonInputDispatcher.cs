using Thornmaw.Engine;
using ZindleTools.Events;
using GameState = Thornmaw.Simulation.GameState;

namespace Thornmaw.Client;

/// <summary>Raises events for a named button of a player's controller, and can click an interface button with it.</summary>
public sealed class ControllerButtonInputDispatcher : InputDispatcherBase
{
    // Seconds after which a press is no tap any more.
    private const double HoldSeconds = 0.3;

    public int playerInputSlot;
    [ControlName] public string buttonInputName = "";
    public Button? targetButton;

    /// <summary>Ignores presses while something covers the match, and while they move the selection among buttons.</summary>
    public bool yieldsToChoice;

    private bool pressed;
    private double pressedAt;

    private static bool IsDeaf => KeyChoice.IsUnderWay || Objects.Find<BrakkaUIMediator>() is { IsCovered: true };

    [Stored] public PointerEventDataEvent OnButtonPressed { get; } = new();

    [Stored] public PointerEventDataEvent OnButtonReleased { get; } = new();

    /// <summary>The button was pressed and let go.</summary>
    [Stored] public PointerEventDataEvent OnButtonClick { get; } = new();

    /// <summary>The button was let go after more than a tap.</summary>
    [Stored] public PointerEventDataEvent OnHoldEnded { get; } = new();

    protected override void OnFrame()
    {
        if (buttonInputName == "" || playerInputSlot < 0 || playerInputSlot >= Devices.PlayerCount)
            return;
        var player = Devices.Player(playerInputSlot);
        if (player.ButtonDown(buttonInputName) && !(yieldsToChoice && IsDeaf))
        {
            (pressed, pressedAt) = (true, Clock.UnscaledNow);
            OnButtonPressed.Invoke(null!);
        }
        if (!player.ButtonUp(buttonInputName))
            return;
        OnButtonReleased.Invoke(null!);
        if (!pressed)
            return;
        pressed = false;
        // After the match its buttons belong to the report. Letting go of one that is still held must not change that.
        if (yieldsToChoice && CharacterView.GetLockstepGameState() == GameState.Ended)
            return;
        if (Clock.UnscaledNow - pressedAt > HoldSeconds)
            OnHoldEnded.Invoke(null!);
        OnButtonClick.Invoke(null!);
        targetButton.OrNothing()?.OnClick.Invoke();
    }

    protected override void OnDisabled() => pressed = false;
}
