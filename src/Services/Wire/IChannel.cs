namespace Thornmaw.Services;

/// <summary>One end of a connection that keeps messages whole and in order. Its events come from any thread.</summary>
public interface IChannel
{
    /// <summary>Set before the first message may arrive.</summary>
    Action<byte[]>? Received { get; set; }

    /// <summary>Raised once, when the other end has gone or <see cref="Close"/> was called.</summary>
    Action? Closed { get; set; }

    /// <summary>What was sent and has not left yet, roughly.</summary>
    int UnsentBytes => 0;

    /// <summary>Whether a message is match input, which may be lost or overtaken without harm.</summary>
    static bool IsMatchInput(ReadOnlySpan<byte> message) => message is [InputRelay.Mark, ..];

    /// <summary>Lets messages flow, once both handlers are set.</summary>
    void Start();

    /// <summary>Never blocks; after the end it does nothing.</summary>
    void Send(byte[] message);

    void Close();
}
