using Vexil.extensions.injector;

namespace Thornmaw.Client;

/// <summary>The three things that a player is shown about an unfinished match: the offer, the wait and the failure.</summary>
public interface IRejoinScreen
{
    void ShowPrompt();
    void HidePrompt();
    void ShowMessage();
    void HideMessage();
    void ShowFailed();
    void HideFailed();
}

/// <summary>Makes the rejoin screen available by injection.</summary>
public interface IRejoinScreenService : IRejoinScreen;

/// <inheritdoc cref="IRejoinScreenService"/>
public sealed class RejoinScreenService : IRejoinScreenService
{
    [Inject] public IRejoinScreen RejoinScreen { get; set; } = null!;

    public void ShowPrompt() => RejoinScreen.ShowPrompt();

    public void HidePrompt() => RejoinScreen.HidePrompt();

    public void ShowMessage() => RejoinScreen.ShowMessage();

    public void HideMessage() => RejoinScreen.HideMessage();

    public void ShowFailed() => RejoinScreen.ShowFailed();

    public void HideFailed() => RejoinScreen.HideFailed();
}
