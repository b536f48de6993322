using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows the aim of a gamepad, as an arrow or a cursor depending on the hero.</summary>
public abstract unsafe class MobaPreviewControllerBase : MobaPreviewBase
{
    private protected abstract ControllerAssistType Served { get; }

    public virtual bool IsCorrectControllerMode()
    {
        var hero = GetHero();
        var type = hero == null ? default : Looks.Of<SkinDataAsset>(hero->CharacterData)?.Hero?.controllerAssistType ?? default;
        return type == Served;
    }

    public abstract void UpdateVisibility(bool show);

    public abstract void OnControllerInput(ref Vector2 aim);

    protected override void OnEnabled()
    {
        MobaAbilityButtonsManager.UpdateControllerAttackHelperInput += OnControllerInput;
        UpdateVisibility(IsCorrectControllerMode() && Devices.LastController == ControllerType.Joystick);
    }

    protected override void OnDisabled()
    {
        MobaAbilityButtonsManager.UpdateControllerAttackHelperInput -= OnControllerInput;
        UpdateVisibility(false);
    }
}

/// <summary>A point on the ground that the stick pushes about.</summary>
public sealed class MobaPreviewControllerCursor : MobaPreviewControllerBase
{
    public Projector? m_cursor;

    /// <summary>The share of the range that a fully pushed stick crosses in a sixtieth of a second.</summary>
    public float scrollSensitivity = 0.1f;
    public float maxRange = 10;

    private Vector2 cursorPosition;

    private protected override ControllerAssistType Served => ControllerAssistType.Cursor;

    public override void UpdateVisibility(bool show)
    {
        m_cursor!.Enabled = show;
        if (!show)
            cursorPosition = Vector2.Zero;
    }

    public override void OnControllerInput(ref Vector2 aim)
    {
        if (m_cursor!.Enabled)
            aim = cursorPosition = (cursorPosition + aim * (scrollSensitivity * 60 * Clock.FrameTime)).ClampedToOne();
    }

    protected override void OnLateFrame()
    {
        if (m_cursor!.Enabled)
            Transform.Position = Transform.Parent!.Position + new Vector3(cursorPosition.X, 0, cursorPosition.Y) * maxRange;
    }
}

/// <summary>An arrow for heroes that aim by direction.</summary>
public sealed class MobaPreviewControllerDirection : MobaPreviewControllerBase
{
    public Projector? m_arrow;

    private protected override ControllerAssistType Served => ControllerAssistType.Arrow;

    public override void UpdateVisibility(bool show) => m_arrow!.Enabled = show;

    public override void OnControllerInput(ref Vector2 aim) { }
}
