using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Security.Authentication;
using System.Security.Cryptography.X509Certificates;
using System.Threading.Channels;

namespace Thornmaw.Services;

/// <summary>A channel over a web socket, for either end.</summary>
public sealed class WebSocketChannel : IChannel
{
    /// <summary>A receiver this far behind will not catch up.</summary>
    private const int MaxUnsentBytes = 4 * 1024 * 1024;

    /// <summary>What a waiting message takes besides its content.</summary>
    private const int OverheadBytes = 64;

    private readonly WebSocket _socket;
    private readonly int _maxMessageBytes;
    private readonly Channel<byte[]> _waiting = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    private readonly CancellationTokenSource _end = new();
    private Task? _running;
    private int _unsentBytes;

    /// <param name="maxMessageBytes">A longer message from the other end closes the channel.</param>
    public WebSocketChannel(WebSocket socket, int maxMessageBytes = Limits.MessageBytes) => (_socket, _maxMessageBytes) = (socket, maxMessageBytes);

    public Action<byte[]>? Received { get; set; }
    public Action? Closed { get; set; }
    public int UnsentBytes => Volatile.Read(ref _unsentBytes);

    /// <summary>Names that the server has proven and that no other server can claim, the most lasting first.</summary>
    internal IReadOnlyList<string> ServerNames { get; private init; } = [];

    /// <summary>The server's address, which answered first among those of its host. Null if only a proxy has looked the host up.</summary>
    internal string? ServerAddress { get; private init; }

    /// <summary>Opens a line to a server like "wss://house.example:7777".</summary>
    /// <param name="trusted">The fingerprint of the server's identity; without it an authority must vouch for the host.</param>
    /// <exception cref="AuthenticationException">The server can't prove who it is.</exception>
    internal static async Task<WebSocketChannel> Connect(Uri server, string? trusted, CancellationToken cancel)
    {
        var socket = new ClientWebSocket();
        socket.Options.KeepAliveInterval = TimeSpan.FromSeconds(5);
        socket.Options.KeepAliveTimeout = TimeSpan.FromSeconds(10);
        socket.Options.CollectHttpResponseDetails = true;
        X509Certificate2? shown = null;
        var isVouchedFor = true;
        var address = IPAddress.TryParse(server.IdnHost, out _) ? server.IdnHost : null;
        var network = new SocketsHttpHandler
        {
            // A proxy is there for the way out, and refuses or can't find what lies inside.
            UseProxy = !IsInTheHouse(server),
            ConnectCallback = async (context, cancel) =>
            {
                var reached = await ConnectToAnyAddress(context.DnsEndPoint, cancel).ConfigureAwait(false);
                if (context.DnsEndPoint.Host == server.IdnHost)
                    address = ((IPEndPoint)reached.RemoteEndPoint!).Address.ToString();
                return new NetworkStream(reached, ownsSocket: true);
            },
        };
        // Judged only after the server has answered, since its identity may vouch for a certificate that no authority knows.
        network.SslOptions.RemoteCertificateValidationCallback = (_, certificate, _, errors) =>
        {
            shown = certificate is null ? null : X509CertificateLoader.LoadCertificate(certificate.GetRawCertData());
            isVouchedFor = errors == SslPolicyErrors.None;
            return shown is not null;
        };
        try
        {
            using var invoker = new HttpMessageInvoker(network);
            await socket.ConnectAsync(server, invoker, cancel).ConfigureAwait(false);
            return new WebSocketChannel(socket, Limits.AnswerBytes) { ServerNames = Judge(), ServerAddress = address };
        }
        catch (Exception)
        {
            socket.Dispose();
            throw;
        }
        finally
        {
            shown?.Dispose();
        }

        List<string> Judge()
        {
            var names = new List<string>();
            if (shown is not null && ServerIdentity.Check(HeaderOf(socket), shown) is { } identity)
                names.Add(identity);
            if (isVouchedFor)
                names.Add($"{server.Host}:{server.Port}");
            if (shown is not null && ServerIdentity.FingerprintOf(shown) is var fingerprint && fingerprint == trusted && !names.Contains(fingerprint))
                names.Add(fingerprint);
            if (isVouchedFor || (trusted is not null && names.Contains(trusted)))
                return names;
            if (trusted is null && (DateTime.Now < shown?.NotBefore || DateTime.Now > shown?.NotAfter))
                throw new AuthenticationException($"The server's certificate isn't valid on {DateTime.Now:d MMMM yyyy}. If that isn't today, set this "
                    + "computer's clock. If that doesn't help, ask the host for the line that the server prints when it starts, and type all of it.");
            throw new AuthenticationException(trusted is null
                ? "Nobody vouches for this server's certificate. Ask its host for the line that the server prints when it starts, and type all of it."
                : "This is not the server that you joined before: its certificate is another one. If its host has set it up anew, ask for the line "
                + "that it prints now, and start the game with that.");
        }
    }

    public void Start() => Run();

    /// <summary>Starts the channel, unless it runs already; the task ends with it.</summary>
    public Task Run() => _running ??= Task.Run(Carry);

    public void Send(byte[] message)
    {
        if (Interlocked.Add(ref _unsentBytes, message.Length + OverheadBytes) <= MaxUnsentBytes)
            _waiting.Writer.TryWrite(message);
        else
            Close();
    }

    public void Close()
    {
        // What was said last, a refusal perhaps, still gets out.
        if (_waiting.Writer.TryComplete())
            _end.CancelAfter(TimeSpan.FromMilliseconds(200));
    }

    /// <summary>
    /// Tries all addresses of the host at once. One after the other, a silent one would use up the time, and many a name has
    /// an IPv6 address at which its router lets nobody in.
    /// </summary>
    private static async Task<Socket> ConnectToAnyAddress(DnsEndPoint host, CancellationToken cancel)
    {
        using var end = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        var addresses = await Dns.GetHostAddressesAsync(host.Host, cancel).ConfigureAwait(false);
        var attempts = addresses.Select(address => Connect(address, host.Port, end.Token)).ToList();
        Task<Socket> first;
        do
            attempts.Remove(first = await Task.WhenAny(attempts).ConfigureAwait(false));
        while (!first.IsCompletedSuccessfully && attempts.Count > 0);
        await end.CancelAsync().ConfigureAwait(false);
        foreach (var other in attempts)
            _ = other.ContinueWith(static late => late.Result.Dispose(), CancellationToken.None, TaskContinuationOptions.OnlyOnRanToCompletion,
                TaskScheduler.Default);
        return await first.ConfigureAwait(false);
    }

    private static async Task<Socket> Connect(IPAddress address, int port, CancellationToken cancel)
    {
        var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(address, port, cancel).ConfigureAwait(false);
            return socket;
        }
        catch (Exception)
        {
            socket.Dispose();
            throw;
        }
    }

    private static bool IsInTheHouse(Uri server) => server.IsLoopback || (IPAddress.TryParse(server.IdnHost, out var address)
        && (address.IsIPv6LinkLocal || address.IsIPv6UniqueLocal
            || address.GetAddressBytes() is [10, _, _, _] or [172, >= 16 and < 32, _, _] or [192, 168, _, _]));

    private static string? HeaderOf(ClientWebSocket socket) =>
        socket.HttpResponseHeaders?.TryGetValue(ServerIdentity.Header, out var values) is true ? values.FirstOrDefault() : null;

    private async Task Carry()
    {
        var sending = SendWaiting();
        try
        {
            await ReceiveAll();
        }
        catch (Exception end) when (end is WebSocketException or OperationCanceledException or IOException or ObjectDisposedException)
        {
            // However the line ended, both sides only need to know that it did.
        }
        await _end.CancelAsync();
        _waiting.Writer.TryComplete();
        await sending;
        _socket.Dispose();
        Closed?.Invoke();
    }

    private async Task ReceiveAll()
    {
        var buffer = new byte[16 * 1024];
        var length = 0;
        while (true)
        {
            var part = await _socket.ReceiveAsync(buffer.AsMemory(length), _end.Token);
            if (part.MessageType == WebSocketMessageType.Close)
                return;
            length += part.Count;
            if (length > _maxMessageBytes)
                return;
            if (part.EndOfMessage)
            {
                Received?.Invoke(buffer[..length]);
                length = 0;
            }
            else if (length == buffer.Length)
                Array.Resize(ref buffer, Math.Min(buffer.Length * 2, _maxMessageBytes + 1));
        }
    }

    private async Task SendWaiting()
    {
        try
        {
            await foreach (var message in _waiting.Reader.ReadAllAsync(_end.Token))
            {
                await _socket.SendAsync(message, WebSocketMessageType.Binary, endOfMessage: true, _end.Token);
                Interlocked.Add(ref _unsentBytes, -message.Length - OverheadBytes);
            }
            await _socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, _end.Token);
        }
        catch (Exception end) when (end is WebSocketException or OperationCanceledException or IOException or ObjectDisposedException)
        {
            // The receiving half notices and ends the channel.
        }
    }
}
