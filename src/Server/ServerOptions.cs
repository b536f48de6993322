namespace Thornmaw.Server;

/// <summary>What the command line asks of the server.</summary>
public sealed record ServerOptions
{
    public const string Usage =
        """
        Usage: server [options]
          --port 7777               where players connect; input travels as datagrams on the same number
          --data FOLDER             where accounts are kept
          --certificate FILE.pfx    a certificate from an authority, in place of the server's own
          --password-file FILE      holds the certificate's password
          --developer NAME          lets the account of this whole name or id watch matches; may be repeated
          --plain                   no encryption: only behind a proxy that encrypts
        """;

    public int Port { get; init; } = 7777;
    public string DataFolder { get; init; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Thornmaw", "server");
    public string? Certificate { get; init; }
    public string? PasswordFile { get; init; }
    public bool IsPlain { get; init; }
    public string[] Developers { get; init; } = [];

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
                "--developer" => options with { Developers = [.. options.Developers, value] },
                var unknown => throw new ArgumentException($"Not understood: {unknown} {value}\n{Usage}"),
            };
        }
        return options;
    }
}
