using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// The screen on which players choose their keys and gamepad buttons. What they choose is kept in the preferences.
/// </summary>
public sealed class ControlMapper : InterfaceBehaviour
{
    private const string Preference = "Controls";

    private readonly List<ControlCell> _cells = [];
    private SceneObject? _screen;
    private SceneObject? _question;
    private Text? _answer;
    private Text? _notice;
    private ControlCell? _listening;
    private bool _waitsForRelease;
    private bool _didNavigate;

    [Stored] public EngineEvent OnScreenOpened { get; } = new();
    [Stored] public EngineEvent OnScreenClosed { get; } = new();

    public bool IsOpen => _screen.IsAlive();

    /// <summary>Restores the controls that the player chose in an earlier run.</summary>
    public static void LoadSaved() => Devices.Actions.Load(Preferences.GetString(Preference));

    public void Open()
    {
        if (IsOpen || Canvas is not { } canvas)
            return;
        Build(canvas.Root);
        OnScreenOpened.Invoke();
    }

    public void Close()
    {
        if (!IsOpen)
            return;
        StopListening();
        _screen!.Destroy();
        _screen = null;
        OnScreenClosed.Invoke();
    }

    protected override void OnFrame()
    {
        // The press that closes a popup is not the answer to the question below.
        if (EventSystem.IsModal)
            _waitsForRelease = true;
        else if (_listening is not null)
            Listen(_listening);
    }

    protected override void OnDisabled() => Close();

    // A gamepad that lies on its trigger while the player uses the mouse would never let go.
    private static bool IsAnythingHeld => Devices.AnyHeld
        || Devices.LastController == ControllerType.Joystick && Devices.Gamepads.Any(static pad => pad.Buttons.AnyHeld || pad.IsInUse);

    private void StartListening(ControlCell cell)
    {
        StopListening();
        // The press that chose this cell must end first, or it would be taken for the new control.
        (_listening, _waitsForRelease) = (cell, true);
        _screen!.GetComponent<FocusScope>()!.Enabled = false;
        if (EventSystem.Current is { } system)
            (_didNavigate, system.SendNavigation) = (system.SendNavigation, false);
        Ask(cell);
    }

    private void StopListening()
    {
        if (_listening is null)
            return;
        _listening = null;
        _question?.Destroy();
        if (EventSystem.Current is { } system)
            system.SendNavigation = _didNavigate;
        _screen!.GetComponent<FocusScope>()!.Enabled = true;
        Refresh();
    }

    private void Listen(ControlCell cell)
    {
        // Also waits after the choice: a button that was just given to "Confirm" would press the same cell again.
        if (_waitsForRelease)
        {
            _waitsForRelease = IsAnythingHeld;
            if (!_waitsForRelease && !_question.IsAlive())
                StopListening();
            return;
        }
        // A touch ends the question, since players who have only fingers need a way out too.
        if (Devices.Touches.Count > 0)
            End();
        if (_question is null || Devices.PressedControl is not { } control)
            return;
        if (Devices.ButtonDown("Cancel") || control == (Control)Key.Escape)
            End();
        else if (control == Control.MouseButton(0))
            _answer!.Value = $"{control.Label} points and presses everywhere, so it can't be chosen. Press something else.";
        else if (control.IsOnGamepad != cell.IsOnGamepad)
            _answer!.Value = cell.IsOnGamepad ? "This place is for the gamepad. Press one of its buttons." : "This place is for a key or mouse button.";
        else if (cell.Action.Group == InputAction.MenuGroup && OthersWith(control, cell).FirstOrDefault() is { } taken)
            _answer!.Value = $"{control.Label} is already “{taken.Label}” in menus. Press another one.";
        else
        {
            cell.Set(control);
            Keep();
            End();
        }

        void End()
        {
            _question!.Destroy();
            _question = null;
            _waitsForRelease = true;
        }
    }

    private void ResetAll()
    {
        Devices.Actions.ResetAll();
        Keep();
        Refresh();
    }

    // After every change: the game may be closed on this very screen.
    private static void Keep() => Preferences.SetString(Preference, Devices.Actions.Save());

    private void Refresh()
    {
        var conflict = "";
        foreach (var cell in _cells)
        {
            cell.Button.Label = cell.Current?.Label ?? "-";
            var other = cell.Current is { } control ? OthersWith(control, cell).FirstOrDefault() : null;
            cell.Button.TargetGraphic!.Color = other is null ? Color.White : Theme.Current.Color("Ember");
            if (other is not null && conflict == "")
                conflict = $"{cell.Current!.Value.Label} does two things: “{cell.Label}” and “{other.Label}”.";
        }
        _notice!.Value = conflict == "" ? "Choose a place, then press what you want there." : conflict;
        _notice.Color = Theme.Current.Color(conflict == "" ? "Mist" : "Ember");
    }

    /// <summary>Other cells whose action would be triggered by the same press.</summary>
    private IEnumerable<ControlCell> OthersWith(Control control, ControlCell cell) => _cells.Where(other =>
        other.Controls != cell.Controls && other.Current == control && (other.Action == cell.Action || other.Action.IsHeardWith(cell.Action)));

    // Covers the whole screen, so that the press that answers the question reaches no other control.
    private void Ask(ControlCell cell)
    {
        var veil = Parts.Shape("Question", _screen!.Transform, "Scrim", Pin.Fill);
        _question = veil.SceneObject;
        var panel = Parts.Shape("Panel", veil.Transform, "Popup", Pin.Center, new(900, 320)).Transform;
        Place(Parts.Label("Title", panel, "Heading", cell.Label, TextAlign.Center), Pin.FillTop, new(-96, 60), new(0, -44));
        _answer = Parts.Label("Answer", panel, "Body", cell.IsOnGamepad ? "Press a button of the gamepad." : "Press a key or mouse button.", TextAlign.Center);
        _answer.Wrap = true;
        Place(_answer, Pin.FillMiddle, new(-96, 80), new(0, -10));
        var cancel = string.Join(" or ", Devices.Actions.Find("Cancel")!.Positive
            .Select(static control => control.IsOnGamepad ? $"the gamepad's {InSentence(control.Label)}" : control.Label));
        Place(Parts.Label("Way out", panel, "Small", $"{cancel} leaves it as it is.", TextAlign.Center), Pin.FillBottom, new(-96, 40), new(0, 36));

        // "Right button" loses its capital letter, "B button" keeps it.
        static string InSentence(string label) => char.IsLower(label[1]) ? char.ToLowerInvariant(label[0]) + label[1..] : label;
    }

    private void Build(Canvas root)
    {
        var screen = Parts.Add<Canvas>("Controls", root.Transform, Pin.Fill);
        // Only just over its canvas, so that popups stay in sight.
        (screen.OwnOrder, screen.Order) = (true, root.Order + 1);
        _screen = screen.SceneObject;
        Parts.Shape("Scrim", screen.Transform, "Scrim", Pin.Fill);
        var panel = Parts.Shape("Panel", screen.Transform, "Popup", Pin.Center, new(1400, 1000)).Transform;
        Place(Parts.Label("Title", panel, "Heading", "Controls", TextAlign.Left), Pin.FillTop, new(-96, 50), new(0, -32));
        AddColumn(panel, "icons/keyboard", "Keys and mouse", 338, 500);
        AddColumn(panel, "icons/controller", "Gamepad", 64, 250);
        var list = Parts.Add<ScrollView>("Actions", panel, Pin.Fill, new(-72, -250), new(0, 10));
        if (list.Content!.GetComponent<VerticalLayout>() is { } rows)
            (rows.Spacing, rows.Padding) = (8, new(0, 0, 24, 0));
        _cells.Clear();
        // "Cancel" can't be changed here. Its control ends the question instead of being chosen, so a player who gave it away
        // could neither get it back nor leave a menu.
        foreach (var group in Devices.Actions.All.Where(static action => action.Name != "Cancel").GroupBy(static action => action.Group)
            .OrderBy(static group => group.Key == InputAction.MenuGroup))
        {
            var heading = Parts.Label("Group", list.Content!, "Heading", group.Key, TextAlign.Left);
            (heading.Size, heading.Color) = (30, Theme.Current.Color("Gold"));
            heading.SceneObject.AddComponent<LayoutElement>().PreferredHeight = 56;
            foreach (var action in group)
            {
                AddRow(list.Content!, action, action.Label, action.Positive);
                if (action.IsAxis)
                    AddRow(list.Content!, action, action.NegativeLabel, action.Negative);
            }
        }
        _notice = Parts.Label("Notice", panel, "Body", "", TextAlign.Center);
        _notice.Wrap = true;
        Place(_notice, Pin.FillBottom, new(-720, 84), new(0, 30));
        AddButton(panel, "Reset", "Button", Pin.BottomLeft, new(48, 32)).OnClick.AddListener(ResetAll);
        var done = AddButton(panel, "Done", "GoldButton", Pin.BottomRight, new(-48, 32));
        done.OnClick.AddListener(Close);
        _screen.AddComponent<FocusScope>().BackButton = done;
        Refresh();
    }

    // Two keys and one gamepad button for each action.
    private void AddRow(RectTransform list, InputAction action, string label, List<Control> controls)
    {
        var row = Parts.Shape("Row", list, "Well", Pin.Center, new(0, 80)).SceneObject.AddComponent<HorizontalLayout>();
        (row.Spacing, row.Padding) = (12, new(24, 0, 10, 0));
        row.SceneObject.AddComponent<LayoutElement>().PreferredHeight = 80;
        var name = Parts.Label("Name", row.Transform, "Body", label, TextAlign.Left);
        name.SceneObject.AddComponent<LayoutElement>().FlexibleWidth = 1;
        for (var i = 0; i < 3; i++)
        {
            var button = Parts.Add<Button>("Control", row.Transform, Pin.Center, new(244, 72));
            var cell = new ControlCell(button, action, label, controls, i == 2, i % 2);
            button.OnClick.AddListener(() => StartListening(cell));
            _cells.Add(cell);
        }
    }

    private static void AddColumn(Transform panel, string icon, string label, float right, float width)
    {
        var text = Parts.Label("Column", panel, "Small", label, TextAlign.Center);
        Place(text, Pin.TopRight, new(width, 40), new(-right, -84));
        var image = Parts.Add<Image>("Icon", panel, Pin.TopRight, new(44, 44), new(-right - width / 2 + 22, -38));
        (image.Sprite, image.Color) = (Sprite.Load(icon), Theme.Current.Color("Mist"));
    }

    private static Button AddButton(Transform panel, string label, string style, Pin pin, Vector2 at)
    {
        var button = Parts.Shape(label, panel, style, pin, new(280, 80), at).SceneObject.AddComponent<Button>();
        button.Label = label;
        return button;
    }

    private static void Place(Text text, Pin pin, Vector2 size, Vector2 at) =>
        (text.RectTransform.Pin, text.RectTransform.SizeDelta, text.RectTransform.AnchoredPosition) = (pin, size, at);

    /// <summary>One place for a control: the first or second on keyboard and mouse, or the first on the gamepad.</summary>
    private sealed record ControlCell(Button Button, InputAction Action, string Label, List<Control> Controls, bool IsOnGamepad, int Slot)
    {
        public Control? Current => Index < 0 ? null : Controls[Index];

        public void Set(Control control)
        {
            Controls.Remove(control);
            if (Index < 0)
                Controls.Add(control);
            else
                Controls[Index] = control;
        }

        private int Index
        {
            get
            {
                var slot = Slot;
                for (var i = 0; i < Controls.Count; i++)
                    if (Controls[i].IsOnGamepad == IsOnGamepad && slot-- == 0)
                        return i;
                return -1;
            }
        }
    }
}
