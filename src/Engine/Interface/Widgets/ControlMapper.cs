using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>
/// The screen on which players choose their keys and gamepad buttons. What they choose is kept in the preferences.
/// </summary>
public sealed class ControlMapper : InterfaceBehaviour
{
    private const string Preference = "Controls";
    private const int ScreenOrder = 20000;

    private readonly List<ControlCell> _cells = [];
    private SceneObject? _screen;
    private ControlCell? _listening;
    private bool _ready;
    private bool _didNavigate;

    [Stored] public EngineEvent OnScreenOpened { get; } = new();
    [Stored] public EngineEvent OnScreenClosed { get; } = new();

    public bool IsOpen => _screen.IsAlive();

    /// <summary>Gives the named controls what the player has chosen in an earlier run.</summary>
    public static void LoadSaved() => Devices.Actions.Load(Preferences.GetString(Preference));

    public void Open()
    {
        if (IsOpen || Canvas is not { } canvas)
            return;
        Build(canvas.Root);
        OnScreenOpened.Invoke();
    }

    /// <summary>Closes the mapper and saves the chosen controls.</summary>
    public void Close()
    {
        if (!IsOpen)
            return;
        StopListening();
        Preferences.SetString(Preference, Devices.Actions.Save());
        _screen!.Destroy();
        _screen = null;
        OnScreenClosed.Invoke();
    }

    protected override void OnFrame()
    {
        if (!IsOpen)
            return;
        if (_listening is not null)
            Listen(_listening);
        else if (Devices.ButtonDown("Cancel"))
            Close();
    }

    protected override void OnDisabled() => Close();

    private void StartListening(ControlCell cell)
    {
        StopListening();
        (_listening, _ready) = (cell, false);
        cell.Button.Label = "...";
        _screen!.GetComponent<FocusScope>()!.Enabled = false;
        if (EventSystem.Current is { } system)
            (_didNavigate, system.SendNavigation) = (system.SendNavigation, false);
    }

    private void StopListening()
    {
        if (_listening is null)
            return;
        _listening = null;
        if (EventSystem.Current is { } system)
            system.SendNavigation = _didNavigate;
        _screen!.GetComponent<FocusScope>()!.Enabled = true;
        Refresh();
    }

    private void Listen(ControlCell cell)
    {
        var pressed = Devices.PressedControl;
        // The press that chose the cell must be over first.
        if (!_ready)
        {
            _ready = pressed is null;
            return;
        }
        if (pressed is not { } control)
            return;
        if (control == (Control)Key.Escape || control == Control.MouseButton(0))
        {
            StopListening();
            return;
        }
        if (control.IsOnGamepad != cell.IsOnGamepad)
            return;
        cell.Set(control);
        StopListening();
    }

    private void ResetAll()
    {
        Devices.Actions.ResetAll();
        Refresh();
    }

    private void Refresh()
    {
        foreach (var cell in _cells)
            cell.Button.Label = cell.Current?.Label ?? "-";
    }

    private void Build(Canvas root)
    {
        var screen = Parts.Add<Canvas>("Controls", root.Transform, Pin.Fill);
        (screen.OwnOrder, screen.Order) = (true, ScreenOrder);
        _screen = screen.SceneObject;
        _screen.AddComponent<FocusScope>();
        Parts.Shape("Scrim", screen.Transform, "Scrim", Pin.Fill);
        var panel = Parts.Shape("Panel", screen.Transform, "Popup", Pin.Center, new(1180, 900)).Transform;
        Place(Parts.Label("Title", panel, "Heading", "Controls", TextAlign.Left), Pin.FillTop, new(-96, 50), new(0, -32));
        // Over the columns: two for keys and mouse buttons, one for the gamepad.
        AddIcon(panel, "icons/keyboard", -502);
        AddIcon(panel, "icons/controller", -166);
        var list = Parts.Add<ScrollView>("Actions", panel, Pin.Fill, new(-72, -232), new(0, 12));
        if (list.Content!.GetComponent<VerticalLayout>() is { } rows)
            (rows.Spacing, rows.Padding) = (8, new(0, 0, 24, 0));
        _cells.Clear();
        // Escape can't be chosen here, so whoever gave it away would not get it back, nor out of any menu.
        foreach (var action in Devices.Actions.All.Where(static action => action.Name != "Cancel"))
        {
            AddRow(list.Content!, action.Label, action.Positive);
            if (action.IsAxis)
                AddRow(list.Content!, action.NegativeLabel, action.Negative);
        }
        AddButton(panel, "Reset", "Button", Pin.BottomLeft, new(48, 32)).OnClick.AddListener(ResetAll);
        AddButton(panel, "Done", "GoldButton", Pin.BottomRight, new(-48, 32)).OnClick.AddListener(Close);
        Refresh();
    }

    // Two keys and one gamepad button for each action.
    private void AddRow(RectTransform list, string label, List<Control> controls)
    {
        var row = Parts.Shape("Row", list, "Well", Pin.Center, new(0, 72)).SceneObject.AddComponent<HorizontalLayout>();
        (row.Spacing, row.Padding) = (12, new(24, 0, 10, 0));
        row.SceneObject.AddComponent<LayoutElement>().PreferredHeight = 72;
        var name = Parts.Label("Name", row.Transform, "Body", label, TextAlign.Left);
        name.SceneObject.AddComponent<LayoutElement>().FlexibleWidth = 1;
        for (var i = 0; i < 3; i++)
        {
            var button = Parts.Add<Button>("Control", row.Transform, Pin.Center, new(212, 54));
            var cell = new ControlCell(button, controls, i == 2, i % 2);
            button.OnClick.AddListener(() => StartListening(cell));
            _cells.Add(cell);
        }
    }

    private static Button AddButton(Transform panel, string label, string style, Pin pin, Vector2 at)
    {
        var button = Parts.Shape(label, panel, style, pin, new(280, 80), at).SceneObject.AddComponent<Button>();
        button.Label = label;
        return button;
    }

    private static void AddIcon(Transform panel, string icon, float x)
    {
        var image = Parts.Add<Image>("Icon", panel, Pin.TopRight, new(48, 48), new(x + 24, -34));
        (image.Sprite, image.Color) = (Sprite.Load(icon), Theme.Current.Color("Mist"));
    }

    private static void Place(Text text, Pin pin, Vector2 size, Vector2 at) =>
        (text.RectTransform.Pin, text.RectTransform.SizeDelta, text.RectTransform.AnchoredPosition) = (pin, size, at);

    /// <summary>One place for a control: the first or second on keyboard and mouse, or the first on the gamepad.</summary>
    private sealed record ControlCell(Button Button, List<Control> Controls, bool IsOnGamepad, int Slot)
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
