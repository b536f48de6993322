using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Thornmaw.Services;
using Thornmaw.Simulation.Content;

namespace Thornmaw.Server;

/// <summary>Opens the services to other machines.</summary>
public sealed class GameServer : IAsyncDisposable
{
    /// <summary>How long a connection may wait with its request. With the usual two minutes, idle ones would pile up.</summary>
    private static readonly TimeSpan TimeToAsk = TimeSpan.FromSeconds(15);

    private readonly WebApplication _web;
    private readonly ServiceCore _core;

    private GameServer(WebApplication web, ServiceCore core, string? fingerprint)
    {
        (_web, _core, Fingerprint) = (web, core, fingerprint);
        Port = new Uri(web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.First()).Port;
    }

    public int Port { get; }

    /// <summary>The identity's fingerprint, by which guests recognise the server. Null behind a proxy that encrypts.</summary>
    public string? Fingerprint { get; }

    public static async Task<GameServer> Start(ServerOptions options)
    {
        var content = ServerContent.Read();
        // Only told: a match can be played with most of these, and a host may have chosen a number that the check finds odd.
        foreach (var fault in ContentCheck.Run(ServerContent.ReadMatchFiles()))
            options.Log($"{fault}");
        // Computed only for the first guest, it could be that of an update which has replaced the files meanwhile.
        _ = ContentFingerprint.Current;
        // By default, newcomers begin with matches against bots. On a server of their own, friends want to meet in their first.
        content.TitleData["GroupMatchCountThreshold"] = content.TitleData["GameMatchCountThreshold"] = "0";
        ServiceCore? core = null;
        try
        {
            // The core comes first, because its lock also guards the certificates in the same folder.
            core = new ServiceCore(new ServiceOptions
            {
                Content = content,
                StorePath = Path.Combine(options.DataFolder, "store.db"),
                DatagramPort = options.Port,
                Developers = options.Developers,
                News = options.News,
                Log = options.Log,
            });
            return await Listen(options, core);
        }
        catch (Exception fault)
        {
            core?.Dispose();
            if (IsPortTaken(fault))
                throw new IOException($"Port {options.Port} is taken by another program. Close that one, or choose another with --port.", fault);
            if (fault is SocketException { SocketErrorCode: SocketError.AccessDenied })
                throw new IOException($"The system doesn't let this user open port {options.Port}. Choose another with --port.", fault);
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
        var identity = options.IsPlain ? null : IdentityIn(options.DataFolder);
        var chain = options.IsPlain ? null : CertificatesOf(options);
        var certificate = chain?.First(static one => one.HasPrivateKey);
        var proof = identity is null ? null : ServerIdentity.VouchFor(certificate!, identity);
        var (lines, guests, proxy) = (new LineLimit(), new LineLimit(), AddressOf(options.Proxy));
        // By default, it would read another program's settings in the folder that the host is in, and watch all folders below.
        var builder = WebApplication.CreateSlimBuilder(new WebApplicationOptions { ContentRootPath = AppContext.BaseDirectory });
        // Why a start fails is told in a sentence, without the host's stack trace.
        builder.Logging.SetMinimumLevel(LogLevel.Warning).AddFilter("Microsoft.Extensions.Hosting.Internal.Host", LogLevel.None);
        builder.WebHost.UseKestrelHttpsConfiguration();
        builder.WebHost.ConfigureKestrel(kestrel =>
        {
            (kestrel.Limits.KeepAliveTimeout, kestrel.Limits.RequestHeadersTimeout) = (TimeToAsk, TimeToAsk);
            kestrel.ListenAnyIP(options.Port, listen =>
            {
                // Later versions of HTTP carry many lines in one connection, and only connections are counted.
                listen.Protocols = HttpProtocols.Http1;
                // Counts connections before the encryption, which costs the most. A proxy has no limit, as it has many guests.
                listen.Use(next => connection =>
                {
                    var address = AddressOf((connection.RemoteEndPoint as IPEndPoint)?.Address);
                    return lines.Carry(address == proxy ? null : address, () => next(connection));
                });
                // Guests need the authority's certificates in between, too. Unless they are given, they would be downloaded, if that works.
                if (certificate is not null)
                    listen.UseHttps(certificate, https => https.ServerCertificateChain = chain);
            });
        });
        var web = builder.Build();
        // Open lines would hold the shutdown up until they time out.
        web.Lifetime.ApplicationStopping.Register(core.Dispose);
        // Takes the guests' own addresses from the proxy, or the limits for each address would treat them as one guest.
        if (options.IsPlain)
        {
            web.UseForwardedHeaders(ProxyRules(options.Proxy));
            web.Use(async (context, next) =>
            {
                if (!await guests.Carry(AddressOf(context.Connection.RemoteIpAddress), () => next(context)))
                    context.Response.StatusCode = StatusCodes.Status429TooManyRequests;
            });
        }
        web.UseWebSockets(new() { KeepAliveInterval = TimeSpan.FromSeconds(5), KeepAliveTimeout = TimeSpan.FromSeconds(15) });
        web.Run(async context =>
        {
            if (!context.WebSockets.IsWebSocketRequest)
            {
                context.Response.StatusCode = StatusCodes.Status426UpgradeRequired;
                await context.Response.WriteAsync("This is a game server: join it from the game.");
                return;
            }
            if (proof is not null)
                context.Response.Headers[ServerIdentity.Header] = proof;
            var channel = new WebSocketChannel(await context.WebSockets.AcceptWebSocketAsync());
            core.Accept(channel, AddressOf(context.Connection.RemoteIpAddress));
            await channel.Run();
        });
        await web.StartAsync();
        return new GameServer(web, core, identity is null ? null : ServerIdentity.FingerprintOf(identity));
    }

    private static bool IsPortTaken(Exception fault) =>
        fault is AddressInUseException or SocketException { SocketErrorCode: SocketError.AddressAlreadyInUse }
        || (fault.InnerException is { } cause && IsPortTaken(cause));

    /// <summary>A proxy on this machine is trusted without being named.</summary>
    private static ForwardedHeadersOptions ProxyRules(IPAddress? proxy)
    {
        var rules = new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.XForwardedFor };
        if (proxy is not null)
            rules.KnownProxies.Add(proxy);
        return rules;
    }

    /// <summary>
    /// The key by which limits for each address are counted. This machine has none, and no limits. Half of an IPv6
    /// address is enough, because a household has a whole block of them.
    /// </summary>
    private static string? AddressOf(IPAddress? address)
    {
        if (address is { IsIPv4MappedToIPv6: true })
            address = address.MapToIPv4();
        return address is null || IPAddress.IsLoopback(address) ? null : Convert.ToHexString([.. address.GetAddressBytes().Take(8)]);
    }

    private static X509Certificate2Collection CertificatesOf(ServerOptions options)
    {
        if (options.Certificate is not { } file)
            return OwnCertificate(options.DataFolder);
        var password = options.PasswordFile is { } path ? File.ReadAllText(path).Trim() : null;
        return Load(file, password, "Check the file and its password.");
    }

    private static X509Certificate2Collection OwnCertificate(string folder)
    {
        var path = PathOfOwn(folder);
        if (!HasContent(path))
            MakeCertificate(path);
        return Load(path, null, "Delete it: the server makes a new one, and its guests notice nothing.");
    }

    private static string PathOfOwn(string folder) => Path.Combine(folder, "certificate.pfx");

    /// <summary>The server's first certificate, by which guests know it. In a file of its own, it outlives later ones.</summary>
    private static X509Certificate2 IdentityIn(string folder)
    {
        var path = Path.Combine(folder, "identity.pfx");
        if (!HasContent(path))
        {
            OwnCertificate(folder);
            PrivateFile.Write(path, File.ReadAllBytes(PathOfOwn(folder)));
        }
        return Load(path, null, "Restore it from a copy. Without it, every guest must join anew, and with a new account: then delete it.")[0];
    }

    private static bool HasContent(string path) => new FileInfo(path) is { Exists: true, Length: > 0 };

    private static X509Certificate2Collection Load(string path, string? password, string advice)
    {
        if (!File.Exists(path))
            throw new IOException($"There is no file {path}.");
        try
        {
            // Read apart, or a file that belongs to another user would count as damaged.
            var all = X509CertificateLoader.LoadPkcs12Collection(File.ReadAllBytes(path), password);
            return all.Any(static one => one.HasPrivateKey) ? all : throw new IOException($"The certificate {path} lacks its private key. {advice}");
        }
        catch (CryptographicException fault)
        {
            throw new IOException($"The certificate {path} is damaged, or its password is another one. {advice}", fault);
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
