using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Thornmaw.Server;

/// <summary>What the host passes on to the guests.</summary>
internal static class Invitation
{
    public static string For(ServerOptions options, GameServer server)
    {
        var address = options.IsPlain ? "HOST" : AddressInTheHouse()?.ToString() ?? Dns.GetHostName();
        var trust = server.Fingerprint is { } fingerprint ? $" --trust {fingerprint}" : "";
        return $"""
            You and your guests join with this line; on Windows it begins with play.cmd:

              ./play --server {address}:{(options.IsPlain ? "PORT" : $"{server.Port}")}{trust}

            {(options.IsPlain
                ? "HOST and PORT are those of the proxy that encrypts. It must pass web sockets on."
                : $"Guests outside your house type your address on the internet for {address}. Your router must pass port {server.Port}, "
                  + "TCP and UDP, on to this machine.")}
            Press Ctrl+C to stop the server.

            """;
    }

    /// <summary>This machine's address in the network that has a router, since virtual networks have addresses too.</summary>
    private static IPAddress? AddressInTheHouse()
    {
        try
        {
            return NetworkInterface.GetAllNetworkInterfaces()
                .Where(static network => network is { OperationalStatus: OperationalStatus.Up, NetworkInterfaceType: not NetworkInterfaceType.Loopback })
                .OrderByDescending(static network => network.GetIPProperties().GatewayAddresses.Count)
                .ThenByDescending(static network => IsDevice(network))
                .SelectMany(static network => network.GetIPProperties().UnicastAddresses)
                .Select(static unicast => unicast.Address)
                .FirstOrDefault(static address => address.AddressFamily == AddressFamily.InterNetwork);
        }
        catch (NetworkInformationException)
        {
            // A service manager may keep the list of networks from its services.
            return null;
        }
    }

    /// <summary>Tells real networks from those of containers, which Linux lists too, when none has a router.</summary>
    private static bool IsDevice(NetworkInterface network) => Directory.Exists($"/sys/class/net/{network.Name}/device");
}
