using System.Net.Sockets;
using Thornmaw.Server;

if (ServerOptions.AsksForHelp(args))
{
    Console.WriteLine(ServerOptions.Usage);
    return 0;
}
try
{
    var options = ServerOptions.Parse(args) with { News = static news => Console.WriteLine($"{DateTime.Now:HH:mm}  {news}") };
    await using var server = await GameServer.Start(options);
    Console.WriteLine($"Thornmaw's server listens on port {server.Port}.");
    Console.WriteLine(Invitation.For(options, server));
    await server.WaitForShutdown();
    return 0;
}
catch (Exception mistake) when (mistake is ArgumentException or IOException or FormatException or UnauthorizedAccessException or SocketException)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
catch (PlatformNotSupportedException lack)
{
    Console.Error.WriteLine($"{lack.Message} Install the system's package 'openssl' and start again.");
    return 2;
}
