using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>What a push message shows.</summary>
public sealed record PushNotification(string? Title, string? Body);

/// <summary>A message that reaches the device from outside the game.</summary>
public sealed record PushMessage(string? MessageId, PushNotification? Notification);

/// <summary>Where a platform hands over its device token and its push messages. A desktop has neither, so there it stays silent.</summary>
public sealed class PushMessagingClient
{
    public BrakkaAction<string> TokenReceived { get; } = new();
    public BrakkaAction<PushMessage?> MessageReceived { get; } = new();

    /// <summary>Registered in place of the device token while the platform has given none.</summary>
    public string SenderId { get; init; } = "desktop";

    public bool TokenRegistrationOnInitEnabled { get; set; } = true;
}
