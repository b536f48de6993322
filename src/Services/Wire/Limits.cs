namespace Thornmaw.Services;

/// <summary>How much a single client may ask for. What goes beyond is refused and changes nothing.</summary>
public static class Limits
{
    public const int MessageBytes = 256 * 1024;
    public const int ValueDepth = 12;
    public const int ValuesInMessage = 20_000;
    public const int TextLength = 64 * 1024;
    public const int PropertiesBytes = 48 * 1024;
    public const int CachedEventsInRoom = 256;
    public const int DatagramBytes = 1400;

    /// <summary>Whoever guesses so often is cut off.</summary>
    public const int FailedSignIns = 10;

    /// <summary>Messages a second that a client may send on the ordered channel, averaged over ten seconds.</summary>
    public const int MessagesPerSecond = 200;
}
