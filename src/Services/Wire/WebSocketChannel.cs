using System.Net.WebSockets;
using System.Security.Authentication;
using System.Security.Cryptography;
using System.Threading.Channels;

namespace Thornmaw.Services;

/// <summary>A channel over a web socket, for either end.</summary>
public sealed class WebSocketChannel : IChannel
{
    /// <summary>A receiver this far behind will not catch up.</summary>
    private const int MaxWaitingBytes = 16 * 1024 * 1024;

    /// <summary>What a waiting message takes besides its content.</summary>
    private const int OverheadBytes = 64;

    private readonly WebSocket _socket;
    private readonly int _maxMessageBytes;
    private readonly Channel<byte[]> _waiting = Channel.CreateUnbounded<byte[]>(new() { SingleReader = true });
    private readonly CancellationTokenSource _end = new();
    private Task? _running;
    private int _waitingBytes;

    /// <param name="maxMessageBytes">A longer message from the other end closes the channel.</param>
    public WebSocketChannel(WebSocket socket, int maxMessageBytes = Limits.MessageBytes) => (_socket, _maxMessageBytes) = (socket, maxMessageBytes);

    public Action<byte[]>? Received { get; set; }
    public Action? Closed { get; set; }

    /// <summary>Opens a line to a server like "wss://house.example:7777".</summary>
    /// <param name="trusted">The fingerprint of the one certificate to accept; nothing accepts what an authority vouches for.</param>
    /// <exception cref="AuthenticationException">The server showed another certificate.</exception>
    internal static async Task<WebSocketChannel> Connect(Uri server, string? trusted, CancellationToken cancel)
    {
        var socket = new ClientWebSocket();
        socket.Options.KeepAliveInterval = TimeSpan.FromSeconds(5);
        socket.Options.KeepAliveTimeout = TimeSpan.FromSeconds(10);
        AuthenticationException? distrust = null;
        socket.Options.RemoteCertificateValidationCallback = (_, certificate, _, errors) =>
        {
            var shown = certificate?.GetCertHashString(HashAlgorithmName.SHA256);
            if (trusted is null && errors != System.Net.Security.SslPolicyErrors.None)
                distrust = new("Nobody vouches for this server's certificate. Ask its host for the fingerprint, and pass that with --trust.");
            if (trusted is not null && !string.Equals(shown, trusted.Replace(":", ""), StringComparison.OrdinalIgnoreCase))
                distrust = new("This server's certificate is not the one that you trusted. Ask its host for the fingerprint, and pass that with --trust.");
            return distrust is null;
        };
        try
        {
            await socket.ConnectAsync(server, cancel).ConfigureAwait(false);
        }
        catch (Exception)
        {
            socket.Dispose();
            if (distrust is not null)
                throw distrust;
            throw;
        }
        return new WebSocketChannel(socket, Limits.AnswerBytes);
    }

    public void Start() => Run();

    /// <summary>Starts the channel, unless it runs already; the task ends with it.</summary>
    public Task Run() => _running ??= Task.Run(Carry);

    public void Send(byte[] message)
    {
        if (Interlocked.Add(ref _waitingBytes, message.Length + OverheadBytes) <= MaxWaitingBytes)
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
                Interlocked.Add(ref _waitingBytes, -message.Length - OverheadBytes);
            }
            await _socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, _end.Token);
        }
        catch (Exception end) when (end is WebSocketException or OperationCanceledException or IOException or ObjectDisposedException)
        {
            // The receiving half notices and ends the channel.
        }
    }
}
