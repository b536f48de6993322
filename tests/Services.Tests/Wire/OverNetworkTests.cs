using System.Diagnostics;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Thornmaw.Server;
using Xunit;

namespace Thornmaw.Services.Tests;

public sealed class OverNetworkTests : ServiceTests
{
    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("thornmaw-server-");
    private GameServer _server = null!;

    protected override async ValueTask Start() => _server = await GameServer.Start(new ServerOptions { Port = 0, DataFolder = _data.FullName });

    protected override async ValueTask Stop()
    {
        await _server.DisposeAsync();
        _data.Delete(recursive: true);
    }

    protected override ServerRoute Route => RouteTrusting(_server.Fingerprint);

    [Theory]
    [InlineData(null)]
    [InlineData("00112233")]
    public async Task ACertificateThatIsNotTheTrustedOneIsRefused(string? trusted) =>
        Assert.Equal(ServiceError.UntrustedServer, (await Refusal(Open(RouteTrusting(trusted)), "SignIn", null)).Code);

    [Fact]
    public async Task AClientFindsARestartedServerAgain()
    {
        var client = await SignIn();
        var (isBack, options) = (false, new ServerOptions { Port = _server.Port, DataFolder = _data.FullName });
        client.Reconnected += () => isBack = true;
        await _server.DisposeAsync();
        await Until(() => !client.Accounts.IsSignedIn);
        _server = await GameServer.Start(options);
        await Until(() => isBack);
        Assert.True(client.Accounts.IsSignedIn);
    }

    [Fact]
    public async Task AnEmptyCertificateIsMadeAnewAndADamagedOneIsNamed()
    {
        var certificate = Path.Combine(_data.FullName, "certificate.pfx");
        await _server.DisposeAsync();
        await File.WriteAllTextAsync(certificate, "half a file");
        Assert.Contains(certificate, (await Assert.ThrowsAsync<IOException>(async () => await Start())).Message);
        await File.WriteAllTextAsync(certificate, "");
        await Start();
        await SignIn();
    }

    [Fact]
    public async Task AServerInTheHouseIsReachedWithoutTheProxy()
    {
        var proxy = HttpClient.DefaultProxy;
        HttpClient.DefaultProxy = new WebProxy("http://localhost:1");
        try
        {
            await SignIn();
        }
        finally
        {
            HttpClient.DefaultProxy = proxy;
        }
    }

    /// <summary>The proxy doesn't carry datagrams, and an address is found without it.</summary>
    [Fact]
    public async Task BehindAProxyDatagramsGoStraightToTheServersAddress()
    {
        var proxy = HttpClient.DefaultProxy;
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        HttpClient.DefaultProxy = new WebProxy($"http://{listener.LocalEndpoint}");
        try
        {
            var carrying = Carry();
            var line = await WebSocketChannel.Connect(new Uri("wss://203.0.113.5:7777"), _server.Fingerprint, TestContext.Current.CancellationToken);
            Assert.Equal("203.0.113.5", line.ServerAddress);
            line.Start();
            line.Close();
            await carrying;
        }
        finally
        {
            HttpClient.DefaultProxy = proxy;
        }

        async Task Carry()
        {
            using var guest = await listener.AcceptTcpClientAsync();
            using var server = new TcpClient("localhost", _server.Port);
            var (near, far) = (guest.GetStream(), server.GetStream());
            _ = await near.ReadAsync(new byte[1000]);
            await near.WriteAsync("HTTP/1.1 200 OK\r\n\r\n"u8.ToArray());
            await Task.WhenAny(near.CopyToAsync(far), far.CopyToAsync(near));
        }
    }

    /// <summary>The first certificate vouches for those after it, and for no other server's.</summary>
    [Fact]
    public async Task GuestsKnowTheServerByAnyCertificateOfItsOwn()
    {
        var (options, identity) = (new ServerOptions { Port = 0, DataFolder = _data.FullName }, _server.Fingerprint!);
        var own = Path.Combine(_data.FullName, "certificate.pfx");
        await _server.DisposeAsync();
        using var first = X509CertificateLoader.LoadPkcs12FromFile(own, null);
        File.Delete(own);
        _server = await GameServer.Start(options);
        using var second = X509CertificateLoader.LoadPkcs12FromFile(own, null);

        IReadOnlyList<string> names = [];
        var client = Open(ServerRoute.OverNetwork(new Uri($"wss://localhost:{_server.Port}"), identity, met => names = met));
        await Until(() => client.IsConnected);
        Assert.Equal((identity, identity), (_server.Fingerprint, Assert.Single(names)));
        Assert.Equal(identity, ServerIdentity.Check(ServerIdentity.VouchFor(second, first), second));
        Assert.Null(ServerIdentity.Check(ServerIdentity.VouchFor(second, first), first));
    }

    /// <summary>Guests know only the authority's root. What stands between it and the server must come from the server.</summary>
    [Fact]
    public async Task AnAuthoritysCertificateIsShownWithThoseThatVouchForIt()
    {
        var (start, end, file) = (DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1), Path.Combine(_data.FullName, "authority.pfx"));
        using var authority = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var signature = X509SignatureGenerator.CreateForECDsa(authority);
        using var between = new CertificateRequest("CN=Between", authority, HashAlgorithmName.SHA256).Create(new("CN=Root"), signature, start, end, [1]);
        using var bare = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256).Create(between.SubjectName, signature, start, end, [2]);
        using var own = bare.CopyWithPrivateKey(key);
        await File.WriteAllBytesAsync(file, new X509Certificate2Collection { between, own }.Export(X509ContentType.Pkcs12)!);
        await using var server = await GameServer.Start(new() { Port = 0, DataFolder = Path.Combine(_data.FullName, "other"), Certificate = file });

        using var socket = new TcpClient("localhost", server.Port);
        string[] shown = [];
        await using var line = new SslStream(socket.GetStream(), false, (_, certificate, chain, _) =>
        {
            shown = [certificate!.Subject, .. chain!.ChainPolicy.ExtraStore.Select(static one => one.Subject)];
            return true;
        });
        await line.AuthenticateAsClientAsync("localhost");
        Assert.Equal("CN=localhost", shown[0]);
        Assert.Contains("CN=Between", shown);
    }

    /// <summary>A seat's owner could name somebody else as the sender of its datagrams.</summary>
    [Fact]
    public async Task AnAddressThatEchoesNothingIsSentNoMatch()
    {
        var (master, owner) = (await InRoom("room"), await SignIn());
        master.Relay.StartMatch([1, 2], null);
        await Until(() => master.Relay.Match is not null);
        var seat = (await Ask<RoomState>(owner, new EnterRoom("room", true, "", new(), [], "", []))).Match!;
        using var socket = new UdpClient("localhost", (await Ask<Pong>(owner, new Ping())).DatagramPort);
        using var seal = new DatagramSeal(seat.Key, isServer: false);
        var (datagram, message) = (new byte[Limits.DatagramBytes], new byte[Limits.DatagramBytes]);
        var sent = socket.Send(datagram, seal.Close(seat.Ticket, new byte[40], datagram));
        // Sealed alike, messages of both ends would give the key away.
        Assert.False(seal.TryOpen(datagram.AsSpan(0, sent), message, out _));
        Assert.InRange(await Received(1), 1, sent);

        socket.Send(datagram, seal.Close(seat.Ticket, message.AsSpan(0, InputRelay.ProofLength), datagram));
        Assert.InRange(await Received(1000), 1000, 100_000);

        // What comes within a second. A busy machine may need longer for the least of it.
        async Task<int> Received(int least)
        {
            var (bytes, server) = (0, new IPEndPoint(IPAddress.Any, 0));
            await Task.Delay(1000);
            await Until(() =>
            {
                while (socket.Available > 0)
                {
                    var received = socket.Receive(ref server);
                    bytes += received.Length;
                    Assert.True(seal.TryOpen(received, message, out _));
                }
                return bytes >= least;
            });
            return bytes;
        }
    }

    /// <summary>Otherwise only its keep-alive would end the line, after fifteen seconds of hard work for the server.</summary>
    [Fact]
    public async Task AMessageThatIsTooLongEndsItsLineAtOnce()
    {
        var (line, hasEnded) = (await Route.Open(), false);
        line.Closed = () => hasEnded = true;
        line.Start();
        var began = Stopwatch.StartNew();
        line.Send(new byte[Limits.MessageBytes * 2]);
        await Until(() => hasEnded);
        Assert.InRange(began.Elapsed.TotalSeconds, 0, 10);
    }

    /// <summary>Each line takes some 60 kB. Lines from this machine have no limit, so these use its network address.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task OneAddressOpensNoMoreLinesThanAFullHouseNeeds(bool isPlain)
    {
        await using var server = await GameServer.Start(new() { Port = 0, DataFolder = Path.Combine(_data.FullName, "other"), IsPlain = isPlain });
        var own = NetworkInterface.GetAllNetworkInterfaces().SelectMany(card => card.GetIPProperties().UnicastAddresses).Select(entry => entry.Address)
            .FirstOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork && !IPAddress.IsLoopback(address));
        Assert.SkipWhen(own is null, "This machine is in no network.");
        var lines = Enumerable.Range(0, Limits.LinesPerAddress + 40).Select(_ => new TcpClient()).ToList();
        foreach (var line in lines)
            await line.ConnectAsync(own, server.Port);
        await Until(() => lines.Count(HasEnded) >= 40);
        Assert.Equal(40, lines.Count(HasEnded));
        await Join("localhost");
        // Whoever leaves makes room for the next.
        lines.ForEach(line => line.Dispose());
        await Join(own.ToString());

        Task Join(string host)
        {
            var guest = Open(ServerRoute.OverNetwork(new Uri($"{(isPlain ? "ws" : "wss")}://{host}:{server.Port}"), server.Fingerprint));
            return Until(() => guest.IsConnected);
        }

        static bool HasEnded(TcpClient line) => line.Client.Poll(0, SelectMode.SelectRead);
    }

    private async Task<T> Ask<T>(ServiceClient client, IMessage request) where T : class
    {
        T? answer = null;
        client.Request<T>(request, value => answer = value, error => Assert.Fail(error.Report));
        await Until(() => answer is not null);
        return answer!;
    }

    private ServerRoute RouteTrusting(string? fingerprint) => ServerRoute.OverNetwork(new Uri($"wss://localhost:{_server.Port}"), fingerprint);
}
