using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The panels of the rejoin screen. They stand below the boot root, so the message outlasts the menu.</summary>
public sealed class RejoinScreen : Behaviour, IRejoinScreen
{
    public SceneObject PromptContainer = null!;
    public SceneObject MessageContainer = null!;
    public SceneObject FailedContainer = null!;

    public void ShowPrompt() => PromptContainer.SetActive(true);

    public void HidePrompt() => PromptContainer.SetActive(false);

    public void ShowMessage() => MessageContainer.SetActive(true);

    public void HideMessage() => MessageContainer.SetActive(false);

    public void ShowFailed() => FailedContainer.SetActive(true);

    public void HideFailed() => FailedContainer.SetActive(false);
}
