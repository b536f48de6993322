using System.Numerics;

namespace Thornmaw.Engine;

/// <summary>One line of a dropdown.</summary>
[Storable]
public sealed class DropdownOption
{
    [Stored] public string Text { get; set; } = "";
    [Stored] public Sprite? Image { get; set; }
}

/// <summary>Shows one of several options, and all of them when it is pressed.</summary>
public sealed class Dropdown : Selectable, IPointerClickHandler, ISubmitHandler, ICancelHandler
{
    private const float RowHeight = 56;
    private const int MaximumRows = 7;
    private const int ListOrder = 30000;

    private int _value;
    private SceneObject? _list;
    private Vector2 _screenAtOpening;

    [Stored] public List<DropdownOption> Options { get; set; } = [];

    /// <summary>Shows the chosen option's text; built when there is none.</summary>
    [Stored] public Text? CaptionText { get; set; }

    [Stored] public Image? CaptionImage { get; set; }

    /// <summary>Raised only when another option than before is chosen.</summary>
    [Stored] public EngineEvent<int> OnValueChanged { get; } = new();

    /// <summary>Index of the chosen option.</summary>
    [Stored]
    public int Value
    {
        get => _value;
        set
        {
            value = Options.Count == 0 ? value : Math.Clamp(value, 0, Options.Count - 1);
            if (_value == value)
                return;
            _value = value;
            RefreshShownValue();
            OnValueChanged.Invoke(value);
        }
    }

    public bool IsOpen => _list.IsAlive();

    public void SetWithoutNotify(int value)
    {
        _value = value;
        RefreshShownValue();
    }

    public void ClearOptions()
    {
        Options.Clear();
        _value = 0;
        RefreshShownValue();
    }

    public void RefreshShownValue()
    {
        var option = _value >= 0 && _value < Options.Count ? Options[_value] : null;
        if (CaptionText.IsAlive())
            CaptionText.Value = option?.Text ?? "";
        if (!CaptionImage.IsAlive())
            return;
        CaptionImage.Sprite = option?.Image;
        CaptionImage.Enabled = option?.Image is not null;
    }

    public void OnPointerClick(PointerEventData data)
    {
        if (data.Button == PointerButton.Left)
            Show();
    }

    public void OnSubmit(BaseEventData data) => Show();

    public void OnCancel(BaseEventData data) => Hide();

    /// <summary>Opens the list over everything else.</summary>
    public void Show()
    {
        if (IsOpen || !IsActiveAndEnabled || !IsInteractable || Options.Count == 0 || Canvas is not { } canvas)
            return;
        var screen = Parts.Add<Canvas>("Dropdown List", canvas.Root.Transform, Pin.Fill);
        (screen.OwnOrder, screen.Order) = (true, ListOrder);
        (_list, _screenAtOpening) = (screen.SceneObject, Devices.ScreenSize);
        // A press anywhere else closes the list, and does nothing more.
        var beside = Parts.Add<Image>("Beside", screen.Transform, Pin.Fill);
        beside.Color = Color.Clear;
        var closer = beside.SceneObject.AddComponent<Button>();
        closer.Navigation = NavigationMode.None;
        closer.OnClick.AddListener(Hide);
        _list.AddComponent<FocusScope>().BackButton = closer;
        FillList(Panel(screen));
    }

    public void Hide()
    {
        if (!_list.IsAlive())
            return;
        _list.Destroy();
        _list = null;
        Select();
    }

    protected override void OnCreated()
    {
        if (GetComponent<Graphic>() is null)
            SceneObject.AddComponent<Image>().Style = "Field";
        if (!CaptionText.IsAlive())
        {
            CaptionText = Parts.Label("Caption", Transform, "Body", "", TextAlign.Left);
            (CaptionText.RectTransform.OffsetMin, CaptionText.RectTransform.OffsetMax) = (new(20, 0), new(-56, 0));
            CaptionText.Trim = true;
            var arrow = Parts.Add<Image>("Arrow", Transform, Pin.Right, new(24, 24), new(-18, 0));
            (arrow.Sprite, arrow.Color, arrow.RayTarget) = (Sprite.Load("icons/arrow-down"), Theme.Current.Color("Gold"), false);
        }
        base.OnCreated();
        RefreshShownValue();
    }

    // The list doesn't follow its control, so it closes when the screen's size changes.
    protected override void OnLateFrame()
    {
        if (IsOpen && Devices.ScreenSize != _screenAtOpening)
            Hide();
    }

    protected override void OnDisabled()
    {
        _list?.Destroy();
        base.OnDisabled();
    }

    private Image Panel(Canvas screen)
    {
        var own = RectTransform.ScreenRect;
        var scale = screen.ScaleFactor;
        var height = Math.Min(Options.Count, MaximumRows) * RowHeight + 20;
        var panel = Parts.Shape("Panel", screen.Transform, "Popup", Pin.BottomLeft, new(own.Width / scale, height));
        // Below the control, or above it where the screen ends.
        var below = own.Y / scale - height - 6;
        panel.RectTransform.AnchoredPosition = new(own.X / scale, below >= 8 ? below : own.Max.Y / scale + 6);
        return panel;
    }

    private void FillList(Image panel)
    {
        var view = Parts.Add<ScrollView>("Options", panel.Transform, Pin.Fill, new(-20, -20));
        for (var i = 0; i < Options.Count; i++)
        {
            var (index, option) = (i, Options[i]);
            var row = Parts.Shape("Option", view.Content!, "Row", Pin.TopLeft, new(100, RowHeight)).SceneObject.AddComponent<Button>();
            var left = 16f;
            if (option.Image is not null)
            {
                var image = Parts.Add<Image>("Image", row.Transform, Pin.Left, new(RowHeight - 16, RowHeight - 16), new(12, 0));
                (image.Sprite, image.KeepAspect, image.RayTarget) = (option.Image, true, false);
                left = RowHeight + 8;
            }
            var label = Parts.Label("Text", row.Transform, "Body", option.Text, TextAlign.Left);
            (label.RectTransform.OffsetMin, label.RectTransform.OffsetMax, label.Trim) = (new(left, 0), new(-12, 0), true);
            if (i == _value)
                label.Color = Theme.Current.Color("Gold");
            row.OnClick.AddListener(() =>
            {
                Hide();
                Value = index;
            });
            if (i == _value)
                row.Select();
        }
    }
}
