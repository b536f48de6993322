using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Says one thing to those who play on this computer alone, and another to those who share a server.</summary>
public sealed class ServerText : Behaviour
{
    [Stored] public string Alone { get; set; } = "";
    [Stored] public string Shared { get; set; } = "";

    protected override void OnEnabled() => GetComponent<Text>()!.Value = ServerConnection.Current is { IsRemote: true } ? Shared : Alone;
}
