using System.Net;
using System.Net.Sockets;
using Thornmaw.Server;

try
{
    var options = ServerOptions.Parse(args);
    await using var server = await GameServer.Start(options);
    Console.WriteLine($"Thornmaw's server listens on port {server.Port}.");
    Console.WriteLine("Guests join with this line (in place of the machine's name, its address will do):");
    Console.WriteLine($"  ./play --server {Dns.GetHostName()}:{server.Port}{(server.Fingerprint is { } fingerprint ? $" --trust {fingerprint}" : "")}");
    await server.WaitForShutdown();
    return 0;
}
catch (Exception mistake) when (mistake is ArgumentException or IOException or FormatException or UnauthorizedAccessException or SocketException)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
