using Thornmaw.Engine;
using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows the emotes that players send, below the portraits of their team.</summary>
public sealed class NotificationMessageManager : Behaviour
{
    private const int PreparedNotices = 6;
    private const int LastPlace = 2;

    public PlayerMessageNotification PlayerMessageNotificationPrefab = null!;
    public Transform redTeamHolder = null!;
    public Transform blueTeamHolder = null!;

    private readonly List<PlayerMessageNotification> notificationUIs = [];

    public static BrakkaAction<NotificationMessage> QueueMessage { get; } = new();

    protected override void OnCreated()
    {
        Listen(QueueMessage, QueueMessageNotification, Until.Destroyed);
        for (var i = 0; i < PreparedNotices; i++)
            CreateNotice();
    }

    private void QueueMessageNotification(NotificationMessage message)
    {
        if (string.IsNullOrEmpty(message.message) || ShopService.Instance?.Shop.FindItem(message.message) is not { } emote)
            return;
        var notice = notificationUIs.Find(static notice => !notice.active) ?? CreateNotice();
        notice.Transform.SetParent(message.redTeam ? redTeamHolder : blueTeamHolder, keepWorldPlace: false);
        notice.Transform.SiblingIndex = 0;
        // Both rows of portraits begin at the clock, so the left one runs backwards.
        notice.SetMessage(emote.DisplayName, message.redTeam ? message.portraitIndex : LastPlace - message.portraitIndex);
    }

    private PlayerMessageNotification CreateNotice()
    {
        var notice = PlayerMessageNotificationPrefab.SceneObject.Instantiate(Transform).GetComponent<PlayerMessageNotification>()!;
        notificationUIs.Add(notice);
        return notice;
    }
}

/// <summary>An emote that a player has sent.</summary>
/// <param name="player">The sender's runtime index.</param>
/// <param name="portraitIndex">The sender's place among the pictures of its team.</param>
/// <param name="message">The emote's name in the catalogue.</param>
public sealed record NotificationMessage(int player, int portraitIndex, bool redTeam, string message);
