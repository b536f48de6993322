using Thornmaw.Engine;
using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>Shows and hides the settings, from the menu and from a match.</summary>
public sealed class SettingsScreenController
{
    private long _hiddenInFrame = -1;

    [Inject(SettingsScreenContextPlugin.ScreenName)] public SceneObject SettingsScreen { get; set; } = null!;

    public SettingsScreenView View => field ??= SettingsScreen.GetComponent<SettingsScreenView>()!;

    /// <summary>Also true on the screen for keys and buttons, and in the frame of closing: the key that closes must not open again.</summary>
    public bool IsOpen => SettingsScreen.ActiveSelf || View.controlMapper.IsOpen || _hiddenInFrame == Clock.FrameCount;

    public void Show()
    {
        SettingsScreen.SetActive(true);
        SettingsScreen.Tell<IOnShow>(static handler => handler.OnShowWindow());
    }

    public void Hide()
    {
        _hiddenInFrame = Clock.FrameCount;
        SettingsScreen.Tell<IOnHide>(static handler => handler.OnHideWindow());
        SettingsScreen.SetActive(false);
    }
}
