using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Where a new player chooses a name and accepts the licence and the privacy policy.</summary>
public sealed class RegisterPlayerScreenView : WindowView
{
    public TextInput NicknameInput = null!;
    public Button CreateAccountButton = null!;
    public Button FacebookConnectButton = null!;
    public Button AppleSigninButton = null!;
    public Button EULA_Button = null!;
    public Button Privacy_Button = null!;
    public Toggle EULA_Toggle = null!;
    public Toggle Privacy_Toggle = null!;
    public Text ErrorText = null!;

    /// <summary>An empty text hides the line.</summary>
    public void ShowError(string text)
    {
        ErrorText.Value = text;
        ErrorText.SceneObject.SetActive(text != "");
    }
}
