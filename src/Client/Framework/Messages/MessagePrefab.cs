using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A popup: a title, a text and a button to close it. It is reused, so ClearData removes its listeners.</summary>
public class MessagePrefab : Behaviour
{
    private const int MostBodyLines = 14;
    private const int LettersPerLine = 42;

    public Text? MessageTitle;
    public Text? MessageBody;
    public Button? CloseButton;

    /// <summary>Fills the popup. The callback closes it.</summary>
    public virtual void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        if (MessageTitle is not null)
            MessageTitle.Value = messageData.Title;
        if (MessageBody is not null)
            MessageBody.Value = Shorten(messageData.Body ?? "");
        CloseButton?.OnClick.AddListener(() => CloseMessage(SceneObject));
    }

    public virtual void ClearData() => CloseButton?.OnClick.RemoveAllListeners();

    /// <summary>The player pressed Escape or the gamepad's back button.</summary>
    public virtual void Back() => CloseButton?.OnClick.Invoke();

    // A server's error may be of any length, and would push the buttons off the screen.
    private static string Shorten(string body)
    {
        var (lines, letters) = (1, 0);
        for (var i = 0; i < body.Length; i++)
        {
            if (body[i] != '\n' && ++letters <= LettersPerLine)
                continue;
            letters = 0;
            if (++lines > MostBodyLines)
                return body[..i].TrimEnd() + "…";
        }
        return body;
    }
}

/// <summary>Tells what went wrong.</summary>
public sealed class ErrorMessagePrefab : MessagePrefab
{
    public Button OtherButton = null!;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        var error = messageData as ErrorMessageData;
        CloseButton?.Label = error?.ButtonText ?? "OK";
        OtherButton.SceneObject.SetActive(error?.OtherButtonText is not null);
        OtherButton.Label = error?.OtherButtonText ?? "";
        OtherButton.OnClick.AddListener(() =>
        {
            CloseMessage(SceneObject);
            error?.OtherCallback?.Invoke();
        });
        if (messageData.CloseCallback is { } callback)
            CloseButton?.OnClick.AddListener(callback);
        base.SetData(messageData, CloseMessage);
    }

    public override void ClearData()
    {
        OtherButton.OnClick.RemoveAllListeners();
        base.ClearData();
    }
}

/// <summary>Tells what went well.</summary>
public sealed class SuccessMessagePrefab : MessagePrefab
{
    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        if (messageData.CloseCallback is { } callback)
            CloseButton?.OnClick.AddListener(callback);
        base.SetData(messageData, CloseMessage);
    }
}
