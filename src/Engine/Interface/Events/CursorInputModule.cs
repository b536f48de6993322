using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>Points with a cursor that a gamepad moves, not with the mouse. Submit presses what lies below it.</summary>
public class CursorInputModule : PointerInputModule
{
    [Stored] public RectTransform? Cursor { get; set; }

    public override bool IsSupported => Cursor.IsAlive();

    /// <summary>The object under the cursor.</summary>
    public SceneObject? FocusedObject => GetPointerEventData(-1)?.CurrentRaycast.SceneObject.OrNothing();

    public override void Process()
    {
        if (Application.HasFocus)
            base.Process();
    }

    protected override Vector2 PointerPosition => Cursor.IsAlive() ? new(Cursor.Position.X, Cursor.Position.Y) : new(-1);

    protected override bool PointerDown(int button) => base.PointerDown(button) || button == 0 && Devices.ButtonDown(SubmitButton);

    protected override bool PointerUp(int button) => base.PointerUp(button) || button == 0 && Devices.ButtonUp(SubmitButton);

    // The stick that moves the cursor moves no selection, except in a dialog, where there is no cursor.
    protected override void Navigate()
    {
        if (EventSystem.IsModal)
            base.Navigate();
    }

    // The same press must not reach a control twice, as a click and as a command to the selected one.
    protected override bool Submits => FocusedObject is null && base.Submits;
}
