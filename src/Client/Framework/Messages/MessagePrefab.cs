using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A popup: a title, a text and a button to close it. Popups are used again, so nothing may be left on them.</summary>
public class MessagePrefab : Behaviour
{
    public Text? MessageTitle;
    public Text? MessageBody;
    public Button? CloseButton;

    /// <summary>Fills the popup. The callback closes it.</summary>
    public virtual void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        if (MessageTitle is not null)
            MessageTitle.Value = messageData.Title;
        if (MessageBody is not null)
            MessageBody.Value = messageData.Body;
        CloseButton?.OnClick.AddListener(() => CloseMessage(SceneObject));
    }

    public virtual void ClearData() => CloseButton?.OnClick.RemoveAllListeners();
}

/// <summary>Tells what went wrong.</summary>
public sealed class ErrorMessagePrefab : MessagePrefab
{
    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        if (messageData.CloseCallback is { } callback)
            CloseButton?.OnClick.AddListener(callback);
        base.SetData(messageData, CloseMessage);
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
