namespace Thornmaw.Services;

/// <summary>Wraps a request that pays or costs something. However often it is sent with one key, it is carried out once.</summary>
internal sealed record OnceRequest(string Key, string Name, string? Body) : IMessage;

/// <summary>The answer to a <see cref="OnceRequest"/>, kept in the account so that it also outlasts a restart.</summary>
internal sealed class Receipt
{
    public string Key { get; set; } = "";
    public string? Answer { get; set; }
}
