using Thornmaw.Engine;

namespace Thornmaw.Client;

/// <summary>Remembers which server the player has chosen, and the certificate of each that was ever trusted.</summary>
public static class ServerChoice
{
    public const string Local = "local";

    private const string AddressKey = "Server";

    static ServerChoice() => GameLoop.WasReset += static () => Override = null;

    /// <summary>Tests and tools put a server of their own here before the program boots.</summary>
    public static IGameServer? Override { get; set; }

    /// <summary>Chooses the server of this run and of later ones.</summary>
    /// <param name="address">HOST[:PORT], or <see cref="Local"/>; null keeps the server that was chosen before.</param>
    /// <param name="fingerprint">Null keeps the one that this server was trusted by before.</param>
    /// <exception cref="ArgumentException">Address or fingerprint is malformed; nothing is stored.</exception>
    public static void Choose(string? address, string? fingerprint)
    {
        address ??= Preferences.GetString(AddressKey, Local);
        if (address == Local)
        {
            if (fingerprint is not null)
                throw new ArgumentException("--trust names the certificate of a server: give its address with --server.");
            Preferences.Delete(AddressKey);
        }
        else
        {
            var server = new RemoteServer(address, fingerprint);
            Preferences.SetString(AddressKey, server.Address);
            if (server.Fingerprint is not null)
                Preferences.SetString(TrustKey(server.Address), server.Fingerprint);
        }
        Preferences.Save();
    }

    public static IGameServer Open() => Override ?? Preferences.GetString(AddressKey, Local) switch
    {
        Local => new BuiltInServer(),
        var address => new RemoteServer(address, Preferences.GetString(TrustKey(address))),
    };

    private static string TrustKey(string address) => $"Trust {address}";
}
