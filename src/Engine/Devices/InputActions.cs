using System.Text;

namespace Thornmaw.Engine;

/// <summary>
/// The named axes and buttons of the game: those that every interface needs, and what the content file <see cref="FileName"/> adds.
/// Players share them; a remapping screen changes them.
/// </summary>
public sealed class InputActions
{
    internal const string FileName = "controls.txt";

    private readonly List<InputAction> _all = [];

    public InputActions()
    {
        Add(new InputAction("Horizontal",
            [Key.D, Key.Right, GamepadButton.Right, Control.Up(GamepadAxis.LeftX)],
            [Key.A, Key.Left, GamepadButton.Left, Control.Down(GamepadAxis.LeftX)])
        {
            Label = "Right",
            NegativeLabel = "Left",
        });
        Add(new InputAction("Vertical",
            [Key.W, Key.Up, GamepadButton.Up, Control.Up(GamepadAxis.LeftY)],
            [Key.S, Key.Down, GamepadButton.Down, Control.Down(GamepadAxis.LeftY)])
        {
            Label = "Up",
            NegativeLabel = "Down",
        });
        Add(new InputAction("Submit", [Key.Return, Key.KeypadEnter, GamepadButton.South]) { Label = "Confirm" });
        Add(new InputAction("Cancel", [Key.Escape, GamepadButton.East]) { Label = "Back" });
        Log.Guard(() => Read(Content.PathOf(FileName)));
    }

    public IReadOnlyList<InputAction> All => _all;

    public string Names => string.Join(", ", _all.Select(static action => action.Name));

    public InputAction? Find(string name)
    {
        var index = IndexOf(name);
        return index < 0 ? null : _all[index];
    }

    /// <summary>Adds an action, or takes the place of the one with the same name.</summary>
    public void Add(InputAction action)
    {
        var index = IndexOf(action.Name);
        if (index < 0)
            _all.Add(action);
        else
            _all[index] = action;
    }

    public void ResetAll()
    {
        foreach (var action in _all)
            action.Reset();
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

    /// <summary>
    /// Takes over what <see cref="Save"/> wrote; lines of unknown actions and unknown controls are skipped. In settings of versions
    /// that had no name for the key beside left Shift, that is "Key.None".
    /// </summary>
    public void Load(string text)
    {
        foreach (var line in text.Split('\n'))
        {
            var (name, positive, negative) = Split(line);
            if (Find(name) is not { } action)
                continue;
            Fill(action.Positive, positive);
            Fill(action.Negative, negative);
        }

        static void Fill(List<Control> side, string[] controls)
        {
            side.Clear();
            foreach (var word in controls)
                if (Control.TryParse(word, out var control))
                    side.Add(control == Key.None ? Key.NonUsBackslash : control.Value);
        }
    }

    internal int IndexOf(string name)
    {
        for (var i = 0; i < _all.Count; i++)
            if (_all[i].Name == name)
                return i;
        return -1;
    }

    /// <exception cref="ContentException">The file has faults. Everything that could be read still applies.</exception>
    internal void Read(string file)
    {
        var (lines, faults, group) = (File.ReadAllLines(file), new ContentFaults(file), "Match");
        var names = new HashSet<string>();
        for (var i = 0; i < lines.Length; i++)
        {
            if (lines[i].Trim() is "" or ['#', ..])
                continue;
            if (lines[i].Trim() is ['[', .. var heading, ']'])
            {
                group = heading;
                continue;
            }
            var halves = lines[i].Split('=');
            var (name, positive, negative) = Split(halves[0]);
            var labels = (halves.Length > 1 ? halves[1] : name).Split('|', StringSplitOptions.TrimEntries);
            if (!names.Add(name) && name != "")
                faults.Add(i + 1, $"'{name}' stands there twice.");
            if (name != "")
            {
                Add(new InputAction(name, ControlsOf(positive, i), ControlsOf(negative, i))
                {
                    Group = group,
                    Label = labels[0],
                    NegativeLabel = labels.Length > 1 ? labels[1] : "",
                });
            }
            else
                faults.Add(i + 1, $"a name, a colon and controls are expected, not '{lines[i]}'.");
        }
        faults.ThrowIfAny();

        Control[] ControlsOf(string[] words, int line)
        {
            var controls = new List<Control>();
            foreach (var word in words)
            {
                if (Control.TryParse(word, out var control))
                    controls.Add(control.Value);
                else
                    faults.Add(line + 1, $"'{word}' is no control like Key.Space, Mouse.1, Button.South or AxisUp.LeftX.");
            }
            return [.. controls];
        }
    }

    private static (string Name, string[] Positive, string[] Negative) Split(string line)
    {
        var colon = line.IndexOf(':');
        if (colon < 0)
            return ("", [], []);
        var sides = line[(colon + 1)..].Split('|');
        return (line[..colon].Trim(), Words(sides[0]), sides.Length > 1 ? Words(sides[1]) : []);

        static string[] Words(string side) => side.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
    }
}
