using System.Net.Sockets;
using Thornmaw.Server;

if (ServerOptions.AsksForHelp(args))
{
    Console.WriteLine(ServerOptions.Usage);
    return 0;
}
try
{
    var options = ServerOptions.Parse(args) with
    {
        News = static news => Console.WriteLine(Dated(news)),
        Log = static fault => Console.Error.WriteLine(Dated(fault)),
    };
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

// The log may be read months later.
static string Dated(string line) => $"{DateTime.Now:yyyy-MM-dd HH:mm}  {line}";
