using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Gives every control of every screen its sounds for pointing, stepping and pressing.</summary>
public sealed class ControlSounds : Behaviour
{
    private const float TouchVolume = 0.45f;

    public AudioSource? Source;
    public AudioClip? Touch;
    public AudioClip? Press;

    private SceneObject? _pointedAt;
    private SceneObject? _selected;

    /// <summary>The finger that held a control in the last frame.</summary>
    private PointerEventData? _finger;

    protected override void OnFrame()
    {
        // A finger is heard when it is lifted, or every push of a list would click. By then the press may have closed its screen.
        if (_finger is { HasClicked: true })
            Source!.PlayOneShot(Press!);
        _finger = null;
        // In a running match, what a button does has a sound of its own.
        if (EventSystem.Current is not { } system || FocusScope.Top is null)
            return;
        var pointers = system.CurrentModule as PointerInputModule;
        if (Devices.Touches is [var touch, ..] && pointers?.GetPointerEventData(touch.FingerId) is { } finger && IsOn(finger.PointerClick))
            _finger = finger;
        var pointer = pointers?.GetPointerEventData(-1);
        var pointedAt = Delivery.FindUpwards<Selectable>(pointer?.PointerEnter);
        var isStepping = Devices.RawAxis("Horizontal") != 0 || Devices.RawAxis("Vertical") != 0;

        // What was selected a frame ago counts: the press may have closed its screen by now.
        if (system.Guard.HasAnswered && (Devices.MouseDown(0) && IsOn(pointedAt) || Devices.ButtonDown("Submit") && _selected is not null))
            Source!.PlayOneShot(Press!);
        else if (pointedAt != _pointedAt && IsOn(pointedAt) && !Devices.UsesFingers || system.SelectedObject != _selected && isStepping)
            Source!.PlayOneShot(Touch!, TouchVolume);
        (_pointedAt, _selected) = (pointedAt, system.SelectedObject);
    }

    private static bool IsOn(SceneObject? control) => control?.GetComponent<Selectable>() is { IsInteractable: true, Navigation: not NavigationMode.None };
}
