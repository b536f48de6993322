using System.Net;

namespace Thornmaw.Server;

/// <summary>What the command line asks of the server.</summary>
public sealed record ServerOptions
{
    public const string Usage =
        """
        Usage: dotnet run --project src/Server -c Release -- [options]
          --port 7777               where players connect, over TCP and UDP
          --data FOLDER             where accounts are kept; a copy of it is a backup
          --certificate FILE.pfx    a certificate from an authority, in place of the server's own; guests and accounts stay
          --password-file FILE      holds the certificate's password
          --developer NAME          lets the account of this whole name or id watch matches; may be repeated
          --plain                   no encryption: only behind a proxy that encrypts and has a certificate from an authority
          --proxy ADDRESS           where that proxy is, when it runs on another machine; it must send X-Forwarded-For
        """;

    public int Port { get; init; } = 7777;
    public string DataFolder
    {
        // Made only when it is needed: the account of a system service may have no home folder to make it in.
        get => field ??= UsualDataFolder();
        init;
    }

    public string? Certificate { get; init; }
    public string? PasswordFile { get; init; }
    public bool IsPlain { get; init; }

    /// <summary>The proxy that is trusted to tell where guests come from, as one on this machine always is.</summary>
    public IPAddress? Proxy { get; init; }

    public string[] Developers { get; init; } = [];

    /// <summary>Told who comes and goes, and which matches begin and end.</summary>
    public Action<string>? News { get; init; }

    /// <summary>Told what goes wrong.</summary>
    public Action<string> Log { get; init; } = Console.Error.WriteLine;

    public static bool AsksForHelp(string[] args) => args.Contains("--help") || args.Contains("-h");

    public static ServerOptions Parse(string[] args)
    {
        var options = new ServerOptions();
        for (var i = 0; i < args.Length; i++)
        {
            if (args[i] == "--plain")
            {
                options = options with { IsPlain = true };
                continue;
            }
            var value = i + 1 < args.Length ? args[i + 1] : throw new ArgumentException($"{args[i]} needs a value, or is unknown.\n{Usage}");
            options = args[i++] switch
            {
                "--port" when int.TryParse(value, out var port) && port is >= 0 and <= 65535 => options with { Port = port },
                "--data" => options with { DataFolder = value },
                "--certificate" => options with { Certificate = value },
                "--password-file" => options with { PasswordFile = value },
                "--proxy" when IPAddress.TryParse(value, out var proxy) => options with { Proxy = proxy },
                "--developer" => options with { Developers = [.. options.Developers, value] },
                var unknown => throw new ArgumentException($"Not understood: {unknown} {value}\n{Usage}"),
            };
        }
        return options;
    }

    private static string UsualDataFolder()
    {
        try
        {
            var home = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create);
            return Path.Combine(home, "Thornmaw", "server");
        }
        catch (Exception lack) when (lack is IOException or UnauthorizedAccessException)
        {
            throw new IOException($"{lack.Message} Add --data FOLDER to say where accounts are kept.", lack);
        }
    }
}
