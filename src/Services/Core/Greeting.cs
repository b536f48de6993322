namespace Thornmaw.Services;

/// <summary>The first request on every line: who plays with other rules than the server gets no further.</summary>
internal sealed record Greeting(string Version, string Fingerprint) : IMessage
{
    public static string OwnVersion { get; } = typeof(Greeting).Assembly.GetName().Version!.ToString(3);
}

/// <summary>Signs in on a new line with the ticket that the last sign-in gave.</summary>
internal sealed record ResumeSession(string Ticket) : IMessage;
