namespace Thornmaw.Services;

/// <summary>How much a single client may ask for. What goes beyond is refused and changes nothing.</summary>
public static class Limits
{
    public const int MessageBytes = 256 * 1024;
    public const int ValueDepth = 12;
    public const int ValuesInMessage = 20_000;

    /// <summary>What a client takes from the server. The limits below keep everything that adds up far under it.</summary>
    public const int AnswerBytes = 4 * 1024 * 1024;

    /// <summary>Messages a second that a client may send on the ordered channel, averaged over <see cref="BurstSeconds"/>.</summary>
    public const int MessagesPerSecond = 200;

    public const int BytesPerSecond = 256 * 1024;
    public const int BurstSeconds = 10;
    public const int DatagramBytes = 1400;

    /// <summary>What a line may have waiting to be handled. Its messages are small, and a game sends few at once.</summary>
    public const int WaitingBytes = 1024 * 1024;

    /// <summary>Who has not read so much of the answers yet waits with further requests.</summary>
    public const int UnsentBytes = 256 * 1024;

    /// <summary>
    /// What an account may tell others. A game tells a hundred bytes twice a second while it loads, hardly any in a match, and two thousand
    /// at most in one go.
    /// </summary>
    public const int ToldBytesPerSecond = 4 * 1024;

    /// <inheritdoc cref="ToldBytesPerSecond"/>
    public const int ToldBytesAtOnce = 32 * 1024;

    /// <summary>Of all that a player's own game keeps in the account, and of the body of one logged event.</summary>
    public const int TextLength = 16 * 1024;

    /// <summary>More requests than this don't wait for one player's lost answers.</summary>
    public const int ReceiptsPerAccount = 8;

    public const int ReceiptLength = 2 * 1024;

    /// <summary>Of a room's or a lobby's name, and of an id that a client makes up.</summary>
    public const int NameLength = 128;

    public const int RoomMembers = 16;
    public const int PropertiesBytes = 16 * 1024;

    /// <summary>Of a raised event, a call's arguments and a match's configuration.</summary>
    public const int EventBytes = 8 * 1024;

    /// <summary>Of the bots that a master writes down for a match; its configuration repeats them.</summary>
    public const int BotListBytes = 4 * 1024;

    public const int CachedBytesPerSender = 16 * 1024;

    /// <summary>In all paths together that a line watches. Each takes its place in memory.</summary>
    public const int WatchedKeys = 4096;

    public const int OnDisconnectWrites = 64;
    public const int SquadInvites = 32;
    public const int CredentialsPerAccount = 16;

    /// <summary>A line that guesses so often is cut off, and its network address rests for a while with that e-mail address.</summary>
    public const int FailedSignIns = 10;

    public const int NewAccountsPerLine = 8;
    public const int NewAccountsPerAddressAndHour = 60;
    public const int LinesPerAddress = 64;
}
