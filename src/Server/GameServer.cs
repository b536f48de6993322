using System.Net;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Thornmaw.Services;

namespace Thornmaw.Server;

/// <summary>Opens the services to other machines.</summary>
public sealed class GameServer : IAsyncDisposable
{
    private readonly WebApplication _web;
    private readonly ServiceCore _core;

    private GameServer(WebApplication web, ServiceCore core, string? fingerprint)
    {
        (_web, _core, Fingerprint) = (web, core, fingerprint);
        Port = new Uri(web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.First()).Port;
    }

    public int Port { get; }

    /// <summary>Of the certificate that the server made itself.</summary>
    public string? Fingerprint { get; }

    public static async Task<GameServer> Start(ServerOptions options)
    {
        var content = ServerContent.Read();
        var (certificate, isOwn) = options.IsPlain ? (null, false) : CertificateOf(options);
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.SetMinimumLevel(LogLevel.Warning);
        builder.WebHost.UseKestrelHttpsConfiguration();
        builder.WebHost.ConfigureKestrel(kestrel => kestrel.Listen(IPAddress.IPv6Any, options.Port, listen =>
        {
            if (certificate is not null)
                listen.UseHttps(certificate);
        }));
        var web = builder.Build();
        ServiceCore? core = null;
        web.UseWebSockets(new() { KeepAliveInterval = TimeSpan.FromSeconds(5), KeepAliveTimeout = TimeSpan.FromSeconds(15) });
        web.Run(async context =>
        {
            if (!context.WebSockets.IsWebSocketRequest)
            {
                context.Response.StatusCode = StatusCodes.Status426UpgradeRequired;
                await context.Response.WriteAsync("This is a game server: join it from the game.");
                return;
            }
            var channel = new WebSocketChannel(await context.WebSockets.AcceptWebSocketAsync());
            core!.Accept(channel);
            await channel.Run();
        });
        core = new ServiceCore(new ServiceOptions
        {
            Content = content,
            StorePath = Path.Combine(options.DataFolder, "store.db"),
            DatagramPort = options.Port,
        });
        await web.StartAsync();
        return new GameServer(web, core, isOwn ? certificate!.GetCertHashString(HashAlgorithmName.SHA256) : null);
    }

    public Task WaitForShutdown() => _web.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await _web.DisposeAsync();
        _core.Dispose();
    }

    private static (X509Certificate2 Certificate, bool IsOwn) CertificateOf(ServerOptions options)
    {
        if (options.Certificate is { } file)
        {
            var password = options.PasswordFile is { } path ? File.ReadAllText(path).Trim() : null;
            return (X509CertificateLoader.LoadPkcs12FromFile(file, password), false);
        }
        // Kept, so that players need to trust it only once.
        var own = Path.Combine(options.DataFolder, "certificate.pfx");
        if (!File.Exists(own))
            MakeCertificate(own);
        return (X509CertificateLoader.LoadPkcs12FromFile(own, null), true);
    }

    private static void MakeCertificate(string path)
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var request = new CertificateRequest("CN=Thornmaw home server", key, HashAlgorithmName.SHA256);
        var names = new SubjectAlternativeNameBuilder();
        names.AddDnsName("localhost");
        names.AddDnsName(Dns.GetHostName());
        request.CertificateExtensions.Add(names.Build());
        using var certificate = request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddYears(10));
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var file = new FileStream(path, options);
        file.Write(certificate.Export(X509ContentType.Pkcs12));
    }
}
