using Thornmaw.Engine;
using Xunit;

namespace Thornmaw.Client.Tests;

/// <summary>The device that a player uses.</summary>
public enum PlayedWith
{
    Mouse,
    Keys,
    Gamepad,
}

/// <summary>A game that is played with one kind of device alone.</summary>
public abstract class SteeredGame : OnlineGame
{
    private static readonly (Key Key, GamepadButton Button, Func<Selectable, Selectable?> Next)[] Moves =
    [
        (Key.Left, GamepadButton.Left, static from => from.FindSelectableOnLeft()),
        (Key.Right, GamepadButton.Right, static from => from.FindSelectableOnRight()),
        (Key.Up, GamepadButton.Up, static from => from.FindSelectableOnUp()),
        (Key.Down, GamepadButton.Down, static from => from.FindSelectableOnDown()),
    ];

    protected PlayedWith Device { get; set; }

    /// <summary>Clicks the control, or steps to it by the shortest way and presses it. Fails when no way leads there.</summary>
    protected void Press(string path)
    {
        Until(() => Find(path) is not null, 5, $"'{path}' is on the screen");
        Press(Find(path)!);
    }

    /// <inheritdoc cref="Press(string)"/>
    protected void Press(Component control)
    {
        if (Device == PlayedWith.Mouse)
        {
            Click(control);
            return;
        }
        Seconds(0.3f);
        StepTo(control.GetComponent<Selectable>()!);
        Confirm();
    }

    /// <summary>Moves the selection to the control by the shortest way. Fails when no way leads there.</summary>
    protected void StepTo(Selectable target)
    {
        for (var steps = 0; EventSystem.Current!.SelectedObject != target.SceneObject; steps++)
        {
            Assert.True(steps < 30, $"The selection does not arrive at '{PathOf(target.Transform)}'.");
            var (key, button, _) = Moves[FirstMove(EventSystem.Current.SelectedObject!.GetComponent<Selectable>()!, target)];
            Tap(key, button);
        }
    }

    protected void Confirm() => Tap(Key.Return, GamepadButton.South);

    protected void GoBack() => Tap(Key.Escape, GamepadButton.East);

    /// <summary>Replaces the text of the name dialog that has just opened, and confirms it.</summary>
    protected void Write(string name)
    {
        Spell(name);
        if (Device == PlayedWith.Gamepad)
            Press("Confirm");
    }

    /// <summary>Replaces the text of the field that has just opened. Keys end the writing with Return.</summary>
    protected void Spell(string name)
    {
        if (Device != PlayedWith.Gamepad)
        {
            Frames(2);
            for (var left = Objects.Find<TextInput>()!.Value.Length; left > 0; left--)
                Tap(Key.Backspace);
            Devices.Type(name);
            Frames(2);
            Tap(Key.Return);
            return;
        }
        Press("Keys/Clear");
        foreach (var letter in name)
        {
            var key = letter == ' ' ? "Keys/Space" : $"Keys/{char.ToLowerInvariant(letter)}";
            if (char.IsLetter(letter) && Find(key)!.SceneObject.GetComponentInChildren<Text>()!.Value != $"{letter}")
                Press("Keys/Shift");
            Press(key);
        }
    }

    private void Tap(Key key, GamepadButton button)
    {
        if (Device == PlayedWith.Gamepad)
            Tap(button);
        else
            Tap(key);
    }

    private static int FirstMove(Selectable start, Selectable target)
    {
        var seen = new HashSet<Selectable> { start };
        var open = new Queue<(Selectable Control, int? FirstMove)>([(start, null)]);
        while (open.TryDequeue(out var reached))
        {
            if (reached.Control == target)
                return reached.FirstMove!.Value;
            foreach (var (index, move) in Moves.Index())
            {
                if (move.Next(reached.Control) is { } next && seen.Add(next))
                    open.Enqueue((next, reached.FirstMove ?? index));
            }
        }
        throw new InvalidOperationException($"No steps lead from '{start.Name}' to '{target.Name}'.");
    }
}
