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
        News = static news => Print(Console.Out, Dated(news)),
        Log = static fault => Print(Console.Error, Dated(fault)),
    };
    await using var server = await GameServer.Start(options);
    Print(Console.Out, $"Thornmaw's server listens on port {server.Port}.");
    Print(Console.Out, Invitation.For(options, server));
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

static void Print(TextWriter log, string line)
{
    try
    {
        log.WriteLine(line);
    }
    catch (IOException)
    {
        // The terminal was closed while the server started, or the disk with the log is full. Guests can play all the same.
    }
}
