using System.Text;

namespace Thornmaw.Engine;

/// <summary>The named axes and buttons of the game. Players share them; a remapping screen changes them.</summary>
public sealed class InputActions
{
    private readonly List<InputAction> _all = [];

    public InputActions()
    {
        Add(new InputAction("Horizontal",
            [Key.D, Key.Right, GamepadButton.Right, Control.Up(GamepadAxis.LeftX)],
            [Key.A, Key.Left, GamepadButton.Left, Control.Down(GamepadAxis.LeftX)]));
        Add(new InputAction("Vertical",
            [Key.W, Key.Up, GamepadButton.Up, Control.Up(GamepadAxis.LeftY)],
            [Key.S, Key.Down, GamepadButton.Down, Control.Down(GamepadAxis.LeftY)]));
        Add(new InputAction("Submit", [Key.Return, Key.KeypadEnter, GamepadButton.South]));
        Add(new InputAction("Cancel", [Key.Escape, GamepadButton.East]));
    }

    public IReadOnlyList<InputAction> All => _all;

    public InputAction? Find(string name)
    {
        var index = IndexOf(name);
        return index < 0 ? null : _all[index];
    }

    /// <summary>Adds an action, or takes the place of the one with the same name.</summary>
    public void Add(InputAction action)
    {
        var index = IndexOf(action.Name);
        if (index < 0) _all.Add(action);
        else _all[index] = action;
    }

    public void ResetAll()
    {
        foreach (var action in _all) action.Reset();
    }

    /// <summary>One line an action: "Name: controls | controls of the other direction".</summary>
    public string Save()
    {
        var text = new StringBuilder();
        foreach (var action in _all)
            text.Append(action.Name).Append(": ").AppendJoin(' ', action.Positive)
                .Append(" | ").AppendJoin(' ', action.Negative).Append('\n');
        return text.ToString();
    }

    /// <summary>Takes over what <see cref="Save"/> wrote; lines of unknown actions and unknown controls are skipped.</summary>
    public void Load(string text)
    {
        foreach (var line in text.Split('\n'))
        {
            var colon = line.IndexOf(": ", StringComparison.Ordinal);
            if (colon < 0 || Find(line[..colon]) is not { } action) continue;
            var sides = line[(colon + 2)..].Split('|');
            Fill(action.Positive, sides[0]);
            Fill(action.Negative, sides.Length > 1 ? sides[1] : "");
        }

        static void Fill(List<Control> side, string controls)
        {
            side.Clear();
            foreach (var word in controls.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                if (Control.TryParse(word, out var control)) side.Add(control.Value);
        }
    }

    internal int IndexOf(string name)
    {
        for (var i = 0; i < _all.Count; i++)
            if (_all[i].Name == name) return i;
        return -1;
    }
}
