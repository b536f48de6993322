using Thornmaw.Engine;

namespace Thornmaw.Client.DevScenes;

/// <summary>The menu with popups over it, to look at and to try out.</summary>
internal static class Popups
{
    public static void Fill() => GameLoop.Post(static () => Scenes.Load("Menu").WhenDone(static () => GameLoop.Post(Show)));

    private static void Show()
    {
        var messages = MessageManager.Instance!;
        messages.ShowMessage(MessageType.AcceptOrCancel, new AcceptOrCancelMessageData
        {
            Title = "House rules",
            Body = "Be fair to those who hunt with you, and to those you hunt.",
            ToggleButtonText = "Read them",
            Url = "https://example.org/rules",
            AcceptCallback = static () => { },
            CancelCallback = static () => { },
        });
        messages.ShowMessage(MessageType.Error, new ErrorMessageData
        {
            Title = "Connection lost",
            Body = "The match goes on without you. Join again as soon as you can.",
        });
    }
}
