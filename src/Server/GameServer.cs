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
        // First, since its lock also guards the certificate in the same folder.
        var core = new ServiceCore(new ServiceOptions
        {
            Content = content,
            StorePath = Path.Combine(options.DataFolder, "store.db"),
            DatagramPort = options.Port,
            Developers = options.Developers,
        });
        try
        {
            return await Listen(options, core);
        }
        catch
        {
            core.Dispose();
            throw;
        }
    }

    public Task WaitForShutdown() => _web.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        _core.Dispose();
        await _web.DisposeAsync();
    }

    private static async Task<GameServer> Listen(ServerOptions options, ServiceCore core)
    {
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
        // Open lines would hold the shutdown up until they time out.
        web.Lifetime.ApplicationStopping.Register(core.Dispose);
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
            core.Accept(channel, AddressOf(context.Connection.RemoteIpAddress));
            await channel.Run();
        });
        await web.StartAsync();
        return new GameServer(web, core, isOwn ? certificate!.GetCertHashString(HashAlgorithmName.SHA256) : null);
    }

    /// <summary>What limits across lines are counted by. This machine has none; a household has a whole block of IPv6 addresses.</summary>
    private static string? AddressOf(IPAddress? address)
    {
        if (address is { IsIPv4MappedToIPv6: true })
            address = address.MapToIPv4();
        return address is null || IPAddress.IsLoopback(address) ? null : Convert.ToHexString([.. address.GetAddressBytes().Take(8)]);
    }

    private static (X509Certificate2 Certificate, bool IsOwn) CertificateOf(ServerOptions options)
    {
        if (options.Certificate is { } file)
        {
            var password = options.PasswordFile is { } path ? File.ReadAllText(path).Trim() : null;
            return (Load(file, password, "Check the file and its password."), false);
        }
        // Kept, so that players need to trust it only once.
        var own = Path.Combine(options.DataFolder, "certificate.pfx");
        if (new FileInfo(own) is not { Exists: true, Length: > 0 })
            MakeCertificate(own);
        return (Load(own, null, "Restore it, or delete it to get a new one that every player must trust anew."), true);
    }

    private static X509Certificate2 Load(string path, string? password, string advice)
    {
        try
        {
            return X509CertificateLoader.LoadPkcs12FromFile(path, password);
        }
        catch (CryptographicException fault)
        {
            throw new IOException($"The certificate {path} can't be read: {fault.Message} {advice}", fault);
        }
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
        PrivateFile.Write(path, certificate.Export(X509ContentType.Pkcs12));
    }
}
