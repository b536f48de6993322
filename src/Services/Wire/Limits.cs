namespace Thornmaw.Services;

/// <summary>How much a single client may ask for. What goes beyond is refused and changes nothing.</summary>
public static class Limits
{
    public const int MessageBytes = 256 * 1024;
    public const int ValueDepth = 12;
    public const int ValuesInMessage = 20_000;

    /// <summary>The longest message that a client accepts from the server. The limits below keep answers far shorter.</summary>
    public const int AnswerBytes = 4 * 1024 * 1024;

    /// <summary>Messages a second that a client may send on the ordered channel, averaged over <see cref="BurstSeconds"/>.</summary>
    public const int MessagesPerSecond = 200;

    public const int BytesPerSecond = 256 * 1024;
    public const int BurstSeconds = 10;
    public const int DatagramBytes = 1400;

    /// <summary>What a line may have waiting to be handled. Its messages are small, and a game sends few at once.</summary>
    public const int WaitingBytes = 1024 * 1024;

    /// <summary>A client with this many bytes of answers still unread has to wait with further requests.</summary>
    public const int UnsentBytes = 256 * 1024;

    /// <summary>
    /// How much an account may make the server send to other players. A game sends a hundred bytes twice a second while it
    /// loads, hardly any during a match, and at most two thousand at once.
    /// </summary>
    public const int ToldBytesPerSecond = 4 * 1024;

    /// <inheritdoc cref="ToldBytesPerSecond"/>
    public const int ToldBytesAtOnce = 32 * 1024;

    /// <summary>The most that a player's game may store in its account, and the longest body of a logged event.</summary>
    public const int TextLength = 16 * 1024;

    /// <summary>How many answers are kept for a client that may have lost them. No game has more such requests open.</summary>
    public const int ReceiptsPerAccount = 8;

    public const int ReceiptLength = 2 * 1024;

    /// <summary>The longest name of a room or lobby, and the longest id that a client may make up.</summary>
    public const int NameLength = 128;

    public const int RoomMembers = 16;
    public const int PropertiesBytes = 16 * 1024;

    /// <summary>For a raised event, the arguments of a call, and the configuration of a match.</summary>
    public const int EventBytes = 8 * 1024;

    /// <summary>For the list of bots that a master writes for a match, which the match's configuration repeats.</summary>
    public const int BotListBytes = 4 * 1024;

    public const int CachedBytesPerSender = 16 * 1024;

    /// <summary>The keys in all paths together that a line watches, since each takes memory.</summary>
    public const int WatchedKeys = 4096;

    public const int OnDisconnectWrites = 64;
    public const int SquadInvites = 32;
    public const int CredentialsPerAccount = 16;

    /// <summary>Wrong guesses until a line is cut off, and its network address locked out of that account for a while.</summary>
    public const int FailedSignIns = 10;

    public const int NewAccountsPerLine = 8;
    public const int NewAccountsPerAddressAndHour = 60;
    public const int LinesPerAddress = 64;
}
