using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Shows one text when playing on the built-in server, and another on a server that players share.</summary>
public sealed class ServerText : Behaviour
{
    [Stored] public string Alone { get; set; } = "";
    [Stored] public string Shared { get; set; } = "";

    protected override void OnEnabled() => GetComponent<Text>()!.Value = ServerConnection.Current is { IsRemote: true } ? Shared : Alone;
}
