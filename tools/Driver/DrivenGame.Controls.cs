using System.Numerics;
using Thornmaw.Client;
using Thornmaw.Engine;

namespace Thornmaw.Driver;

// Finding what is on the screen, and working it through the devices.
public abstract partial class DrivenGame
{
    /// <summary>The popup on top; null when none is open.</summary>
    public static MessagePrefab? Popup => Objects.FindAll<MessagePrefab>().MaxBy(static popup => popup.Transform.SiblingIndex);

    /// <summary>The first active object of that name; "Store/Buy" is a "Buy" anywhere below a "Store". Null when there is none.</summary>
    public static RectTransform? Find(string path)
    {
        var names = path.Split('/');
        return Objects.FindAll<RectTransform>().Find(place =>
        {
            if (place.Name != names[^1])
                return false;
            var next = names.Length - 2;
            for (var parent = place.Parent; parent is not null && next >= 0; parent = parent.Parent)
                next -= parent.Name == names[next] ? 1 : 0;
            return next < 0;
        });
    }

    /// <summary>Whether an active text contains these words.</summary>
    public static bool Shows(string words) =>
        Objects.FindAll<Text>().Exists(text => text.Enabled && text.Value.Contains(words, StringComparison.OrdinalIgnoreCase));

    /// <summary>Whether a click in the middle of the object would reach it.</summary>
    public static bool IsOnTop(Component target) => TopAt(CenterOf(target)) is { } top
        && (top.Transform.IsBelow(target.Transform) || top.GetComponentInParent<Selectable>() is { } control && target.Transform.IsBelow(control.Transform));

    /// <summary>Waits for the object and clicks it with the mouse.</summary>
    public static void Click(string path)
    {
        Until(() => Find(path) is not null, 5, $"'{path}' is on the screen");
        Click(Find(path)!);
    }

    /// <summary>Clicks with the mouse as soon as nothing covers the object.</summary>
    /// <exception cref="TimeoutException">Something stays over it.</exception>
    public static void Click(Component target)
    {
        for (var frame = 0; !IsOnTop(target); frame++)
        {
            if (frame * SecondsPerFrame > 5)
                throw new TimeoutException($"'{target.Name}' cannot be clicked: the pointer meets {PathOf(TopAt(CenterOf(target))?.Transform)} there.");
            Frames(1);
        }
        WaitToPress(target.SceneObject.GetComponentInParent<Selectable>());
        // Aims again while the object is still sliding or growing, or it would be gone from under the pointer.
        for (var tries = 0; tries < 15; tries++)
        {
            var aim = CenterOf(target);
            Point(aim);
            if (!target.IsAlive() || Vector2.Distance(aim, CenterOf(target)) < 2)
                break;
        }
        PressMouse();
    }

    public static void Click(Vector2 screen)
    {
        Point(screen);
        PressMouse();
    }

    public static void Tap(Key key)
    {
        if (key is Key.Return or Key.Escape)
            WaitToPress(key == Key.Return ? Selected : null);
        Devices.PressKey(key);
        Frames(2);
        Devices.ReleaseKey(key);
        Frames(2);
    }

    public static void Tap(GamepadButton button)
    {
        if (button is GamepadButton.South or GamepadButton.East)
            WaitToPress(button == GamepadButton.South ? Selected : null);
        var gamepad = Devices.Gamepads[0];
        gamepad.Connect();
        gamepad.Press(button);
        Frames(2);
        gamepad.Release(button);
        Frames(2);
    }

    /// <summary>The names from the root down to an object, for a message.</summary>
    public static string PathOf(Transform? place) => place is null ? "nothing" : place.Parent is null ? place.Name : $"{PathOf(place.Parent)}/{place.Name}";

    private static Selectable? Selected => EventSystem.Current?.SelectedObject?.GetComponent<Selectable>();

    /// <summary>Waits until the control reacts to presses, which takes a moment after it appears, but not for ever.</summary>
    private static void WaitToPress(Selectable? control)
    {
        for (var frame = 0; frame < 90 && EventSystem.Current?.Guard.IsReady(control.OrNothing()) == false; frame++)
            Frames(1);
    }

    private static void Point(Vector2 screen)
    {
        Devices.MoveMouse(screen);
        Frames(2);
    }

    private static void PressMouse()
    {
        Devices.PressMouse();
        Frames(2);
        Devices.ReleaseMouse();
        Frames(2);
    }

    private static Vector2 CenterOf(Component target) => ((RectTransform)target.Transform).ScreenRect.Center;

    private static SceneObject? TopAt(Vector2 screen)
    {
        var hits = new List<RaycastResult>();
        EventSystem.Current?.RaycastAll(screen, hits);
        return hits.Count > 0 ? hits[0].SceneObject : null;
    }
}
