using Thornmaw.Engine;
using Vexil.extensions.injector;
using Vexil.extensions.signal;

namespace Thornmaw.Client;

/// <summary>Shows or hides a part of a screen by its name. There is one for the whole program.</summary>
public sealed class SetElementVisibleSignal : Signal<string, bool>;

/// <summary>Says whether the settings screen is open.</summary>
public sealed class SettingsScreenVisible : Signal<bool>;

/// <summary>Holds while the settings screen is closed.</summary>
public sealed class WhileSettingsMenuClosedCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    [Inject] public SettingsScreenVisible? SettingsScreenVisible { get; set; }

    protected override void OnInjected() => SettingsScreenVisible?.AddListener(OnSettings);

    protected override void OnDestroyed()
    {
        SettingsScreenVisible?.RemoveListener(OnSettings);
        base.OnDestroyed();
    }

    private void OnSettings(bool visible) => SetActive(!visible);
}

/// <summary>Holds while no popup is open.</summary>
public sealed class WhileNoPopupCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    // Late in the frame, so that the press which closes a popup isn't handled by the controls below it too.
    protected override void OnLateFrame() => SetActive(!MessageManager.IsAnyOpen);
}

/// <summary>Holds while the screen part of its name is shown, as <see cref="SetElementVisibleSignal"/> announces it.</summary>
public sealed class WhileUIElementVisibleCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    [Stored] private string elementName = "";

    [Inject] public SetElementVisibleSignal? SetElementVisibleSignal { get; set; }

    public string ElementName
    {
        get => elementName;
        set => elementName = value;
    }

    protected override void OnInjected() => SetElementVisibleSignal?.AddListener(OnElement);

    protected override void OnDestroyed()
    {
        SetElementVisibleSignal?.RemoveListener(OnElement);
        base.OnDestroyed();
    }

    private void OnElement(string name, bool visible)
    {
        if (name == elementName)
            SetActive(visible);
    }
}

/// <summary>Holds while the player uses a gamepad.</summary>
public sealed class WhileUsingGamepadControllerCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    protected override void OnFrame() => SetActive(Devices.LastController == ControllerType.Joystick);
}

/// <summary>Despite its name, the active state applies while the window is open.</summary>
public sealed class WhileWindowClosedCanvasGroupHandler : TwoStateCanvasGroupHandler
{
    public string windowName = "";

    protected override void OnEnabled()
    {
        base.OnEnabled();
        WindowManager.OnWindowEvent += OnWindow;
    }

    protected override void OnDisabled()
    {
        WindowManager.OnWindowEvent -= OnWindow;
        base.OnDisabled();
    }

    private void OnWindow(string eventName, object data)
    {
        if (windowName == "" || data is not Dictionary<string, object> values || values.GetValueOrDefault("screen")?.ToString() != windowName)
            return;
        if (eventName == "screen_time_show")
            SetActive(true);
        else if (eventName == "screen_time_hide")
            SetActive(false);
    }
}
