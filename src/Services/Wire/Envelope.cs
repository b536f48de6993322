namespace Thornmaw.Services;

/// <summary>
/// What travels on the ordered channel. A request has a number from 1 up, its answer the same one; what the server says
/// unasked has number 0.
/// </summary>
internal readonly record struct Envelope(int Number, string Name, object? Body)
{
    /// <summary>Name of the answer to a refused request; its body is the error.</summary>
    public const string Refused = "!";

    /// <summary>A record travels under the name of its type.</summary>
    public static Envelope Of(int number, IMessage message) => new(number, message.GetType().Name, Records.ToValue(message));

    public byte[] ToBytes() => Values.ToBytes(Number, Name, Body);

    public static Envelope FromClient(byte[] message) => From(Values.FromBytes(message, 3, ReadLimits.Request));

    public static Envelope FromServer(byte[] message) => From(Values.FromBytes(message, 3, ReadLimits.Answer));

    private static Envelope From(object?[] parts) =>
        parts is [int number and >= 0, string { Length: <= Limits.NameLength } name, var body]
            ? new(number, name, body)
            : throw new WireFormatException("A message does not say what it is.");
}
