using Thornmaw.Utilities;

namespace Thornmaw.Client;

/// <summary>Shows the emotes that players send.</summary>
public sealed partial class NotificationMessageManager
{
    public static BrakkaAction<NotificationMessage> QueueMessage { get; } = new();
}

/// <summary>An emote on its way to whoever may see it.</summary>
/// <param name="player">The sender's runtime index.</param>
/// <param name="portraitIndex">The sender's place among the pictures of its team.</param>
/// <param name="message">The emote's name in the catalogue.</param>
public sealed record NotificationMessage(int player, int portraitIndex, bool redTeam, string message);
