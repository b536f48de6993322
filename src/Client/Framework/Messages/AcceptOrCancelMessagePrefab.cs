using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Asks the player to agree to a document, which a button opens in the browser.</summary>
public sealed class AcceptOrCancelMessagePrefab : MessagePrefab
{
    public Button? AcceptButton;
    public Button? CancelButton;
    public Toggle? Toggle;
    public Button? ToggleButton;
    public Text? ToggleButtonText;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage)
    {
        var data = (AcceptOrCancelMessageData)messageData;
        // The popup is reused, and a box ticked for an earlier question must not count for this one.
        Toggle!.SetWithoutNotify(false);
        ToggleButtonText!.Value = data.ToggleButtonText;
        ToggleButton!.OnClick.AddListener(() => OpenURL(data.Url));
        if (data.AcceptCallback is { } accept)
            AcceptButton!.OnClick.AddListener(() => Accept(accept));
        CancelButton!.OnClick.AddListener(() =>
        {
            data.CancelCallback?.Invoke();
            CloseButton!.OnClick.Invoke();
        });
        base.SetData(messageData, CloseMessage);
    }

    public override void ClearData()
    {
        AcceptButton!.OnClick.RemoveAllListeners();
        CancelButton!.OnClick.RemoveAllListeners();
        ToggleButton!.OnClick.RemoveAllListeners();
        base.ClearData();
    }

    /// <summary>Does nothing: cancelling may end the game, which no accidental key press should do.</summary>
    public override void Back() { }

    public void OpenURL(string url) => Application.OpenUrl(url);

    private void Accept(Action accept)
    {
        if (Toggle!.IsOn)
        {
            accept();
            CloseButton!.OnClick.Invoke();
            return;
        }
        MessageManager.Instance?.ShowMessage(MessageType.Error, new ErrorMessageData
        {
            Title = "Action Needed",
            Body = "You must check the box, before continuing.",
        });
    }
}
