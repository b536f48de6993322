namespace Thornmaw.Services;

/// <summary>The first request on every line. The server accepts only clients that play by the same rules as itself.</summary>
internal sealed record Greeting(string Version, string Fingerprint) : IMessage
{
    public static string OwnVersion { get; } = typeof(Greeting).Assembly.GetName().Version!.ToString(3);
}

/// <summary>The server lets the client in.</summary>
/// <param name="Date">The server's current time, in milliseconds since 1970.</param>
internal sealed record Welcome(long Date) : IMessage;

/// <summary>Signs in on a new line with the ticket that the last sign-in gave.</summary>
internal sealed record ResumeSession(string Ticket) : IMessage;
