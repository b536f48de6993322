using System.Net.Sockets;
using Thornmaw.Server;

try
{
    var options = ServerOptions.Parse(args);
    await using var server = await GameServer.Start(options);
    Console.WriteLine($"Thornmaw's server listens on port {server.Port}.");
    if (server.Fingerprint is { } fingerprint)
        Console.WriteLine($"It made its own certificate, which clients trust by this fingerprint: {fingerprint}");
    await server.WaitForShutdown();
    return 0;
}
catch (Exception mistake) when (mistake is ArgumentException or IOException or FormatException or UnauthorizedAccessException or SocketException)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
