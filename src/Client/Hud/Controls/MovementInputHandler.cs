using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Steers the hero by the first of its sources that has something to say.</summary>
public sealed class MovementInputHandler : InputHandlerBase
{
    /// <summary>The knob of the stick on the screen.</summary>
    public RectTransform? joystickIconTransform;

    private readonly List<IConsumableInput<Vector2>> m_consumables = [];
    private Camera? mainCamera;

    public override void ClearInput() => manager.OrNothing()?.SetMovementInput(Vector2.Zero);

    public void OnNormalizedInput(Vector2 axis)
    {
        if (!IsInteractable)
            return;
        axis = axis.ClampedToOne();
        if (joystickIconTransform.IsAlive())
            joystickIconTransform.AnchoredPosition = axis * joystickIconTransform.Rect.Size;
        mainCamera = mainCamera.OrNothing() ?? Camera.Main;
        manager!.SetMovementInput(mainCamera?.Transform.ToGround(axis) ?? axis);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_consumables.Clear();
        SceneObject.GetComponents(m_consumables);
    }

    protected override void OnLateFrame()
    {
        if (!IsInteractable)
            return;
        foreach (var source in m_consumables)
        {
            if (!source.TryConsumeInput(out var axis))
                continue;
            OnNormalizedInput(axis);
            return;
        }
    }
}
