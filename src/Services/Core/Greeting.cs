namespace Thornmaw.Services;

/// <summary>The first request on every line: who plays with other rules than the server gets no further.</summary>
internal sealed record Greeting(string Version, string Fingerprint) : IMessage
{
    public static string OwnVersion { get; } = typeof(Greeting).Assembly.GetName().Version!.ToString(3);
}

/// <summary>The server lets the client in.</summary>
/// <param name="Date">The server's own, in milliseconds since 1970.</param>
internal sealed record Welcome(long Date) : IMessage;

/// <summary>Signs in on a new line with the ticket that the last sign-in gave.</summary>
internal sealed record ResumeSession(string Ticket) : IMessage;
