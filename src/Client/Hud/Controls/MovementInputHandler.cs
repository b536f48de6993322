using System.Numerics;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Steers the hero by the first of its sources that has a value.</summary>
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
        // The match may read the input before this component's turn, and a hero that reacts a frame late feels sluggish.
        manager?.InputNeeded.AddListener(Steer);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        manager.OrNothing()?.InputNeeded.RemoveListener(Steer);
    }

    protected override void OnLateFrame() => Steer();

    private void Steer()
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
