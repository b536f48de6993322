using System.Collections;
using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>The speech bubble of a <see cref="UserInfoView"/>: shows that player's emote for a moment, then fades.</summary>
public sealed class LobbyEmoteMessageNotification : Behaviour
{
    private const float ShowSeconds = 2;
    private const float FadeSeconds = 1;

    public CanvasGroup? messageGroup;
    public Text? textComponent;

    private Routine? handle;
    private UserInfoView? m_userInfo;

    protected override void OnEnabled() => Listen(NotificationMessageManager.QueueMessage, ProcessMessage);

    private void ProcessMessage(NotificationMessage message)
    {
        m_userInfo ??= GetComponent<UserInfoView>();
        if (m_userInfo?.Player?.ActorNumber != message.player || messageGroup is null)
            return;
        handle?.Stop();
        handle = StartRoutine(PopAndFadeMessageRoutine(messageGroup, message.message));
    }

    private IEnumerator PopAndFadeMessageRoutine(CanvasGroup bubble, string text)
    {
        textComponent?.Value = text;
        for (var left = ShowSeconds + FadeSeconds; left > 0; left -= Clock.FrameTime)
        {
            bubble.Alpha = left / FadeSeconds;
            yield return null;
        }
        bubble.Alpha = 0;
    }
}
