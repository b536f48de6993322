using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>A speech bubble that points at the portrait of whoever has sent an emote.</summary>
public sealed class PlayerMessageNotification : Behaviour
{
    private const string NoticeClip = "GameNotification";

    public Text messageText = null!;

    /// <summary>Has one pointer for each portrait, from left to right.</summary>
    public Transform playerConnector = null!;

    public ClipPlayer anim = null!;

    /// <summary>In use. Tied to being visible, so that a notice whose clip is cut short is free again too.</summary>
    public bool active => SceneObject.ActiveSelf;

    public void SetMessage(string words, int place)
    {
        messageText.Value = words;
        for (var i = 0; i < playerConnector.Children.Count; i++)
            playerConnector.Children[i].SceneObject.SetActive(i == place);
        SceneObject.SetActive(true);
        anim.Play(NoticeClip);
    }

    public void TurnOff() => SceneObject.SetActive(false);

    protected override void OnFrame()
    {
        if (!anim.IsPlaying)
            TurnOff();
    }
}
