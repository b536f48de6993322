using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Sends the player to a newer version of the game. There is no way around it but to quit.</summary>
public sealed class UpdateGameMessagePrefab : MessagePrefab
{
    public Button? AcceptButton;
    public Button? CancelButton;

    public override void SetData(MessageData messageData, Action<SceneObject> CloseMessage) => SetData(((UpdateGameMessageData)messageData).Url);

    public void SetData(string url)
    {
        AcceptButton!.OnClick.AddListener(() => OpenURL(url));
        CancelButton!.OnClick.AddListener(CloseApp);
    }

    public override void ClearData()
    {
        AcceptButton!.OnClick.RemoveAllListeners();
        CancelButton!.OnClick.RemoveAllListeners();
        base.ClearData();
    }

    public void OpenURL(string url) => Application.OpenUrl(url);

    public void CloseApp() => Application.Quit();
}
