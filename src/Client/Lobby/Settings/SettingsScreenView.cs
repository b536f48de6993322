using Thornmaw.Engine;
using Vexil.extensions.mediation;

namespace Thornmaw.Client;

/// <summary>The buttons of the settings. The settings themselves are controls that keep their own preferences.</summary>
public sealed class SettingsScreenView : View
{
    public AudioClip windowOpenSound = null!;
    public AudioClip windowCloseSound = null!;
    public Button CloseButton = null!;
    public Button LeaveGameButton = null!;
    public Button QuitButton = null!;
    public Button FacebookButton = null!;
    public Text FacebookButtonText = null!;
    public Button AppleButton = null!;
    public Button RateButton = null!;
    public RateGame rateGame = null!;
    public Button RemapperButton = null!;
    public ControlMapper controlMapper = null!;
    public IOSNotchToggle NotchToggle = null!;
    public Text VersionValue = null!;
    public Button Privacy_Button = null!;
    public Button EULA_Button = null!;
    public Button CommentPost_Button = null!;
    public TextInput CommentPost_Text = null!;

    /// <summary>For development builds only; its parent is hidden in all others.</summary>
    public Toggle? DebugConsoleToggle;
}
