using System.Net.WebSockets;
using System.Threading.Channels;

namespace Thornmaw.Services;

/// <summary>A channel over a web socket, for either end.</summary>
public sealed class WebSocketChannel : IChannel
{
    /// <summary>A receiver this far behind will not catch up.</summary>
    private const int MaxWaiting = 4096;

    private readonly WebSocket _socket;
    private readonly Channel<byte[]> _waiting = Channel.CreateBounded<byte[]>(MaxWaiting);
    private readonly CancellationTokenSource _end = new();

    public WebSocketChannel(WebSocket socket) => _socket = socket;

    public Action<byte[]>? Received { get; set; }
    public Action? Closed { get; set; }

    /// <summary>Opens a line to a server like "wss://house.example:7777".</summary>
    /// <param name="trusted">The fingerprint of a certificate that is trusted without any authority, for servers at home.</param>
    public static async Task<WebSocketChannel> Connect(Uri server, string? trusted, CancellationToken cancel)
    {
        var socket = new ClientWebSocket();
        socket.Options.KeepAliveInterval = TimeSpan.FromSeconds(5);
        socket.Options.KeepAliveTimeout = TimeSpan.FromSeconds(10);
        if (trusted is not null)
            socket.Options.RemoteCertificateValidationCallback = (_, certificate, _, errors) =>
                errors == System.Net.Security.SslPolicyErrors.None
                || string.Equals(certificate?.GetCertHashString(System.Security.Cryptography.HashAlgorithmName.SHA256),
                    trusted.Replace(":", ""), StringComparison.OrdinalIgnoreCase);
        await socket.ConnectAsync(server, cancel);
        return new WebSocketChannel(socket);
    }

    /// <summary>Carries messages until the end; call it once <see cref="Received"/> and <see cref="Closed"/> are set.</summary>
    public async Task Run()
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

    public void Send(byte[] message)
    {
        if (!_waiting.Writer.TryWrite(message) && !_end.IsCancellationRequested)
            Close();
    }

    public void Close()
    {
        _waiting.Writer.TryComplete();
        // What was said last, a refusal perhaps, still gets out.
        _end.CancelAfter(TimeSpan.FromMilliseconds(200));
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
            if (length > Limits.MessageBytes)
                return;
            if (part.EndOfMessage)
            {
                Received?.Invoke(buffer[..length]);
                length = 0;
            }
            else if (length == buffer.Length)
                Array.Resize(ref buffer, Math.Min(buffer.Length * 2, Limits.MessageBytes + 1));
        }
    }

    private async Task SendWaiting()
    {
        try
        {
            await foreach (var message in _waiting.Reader.ReadAllAsync(_end.Token))
                await _socket.SendAsync(message, WebSocketMessageType.Binary, endOfMessage: true, _end.Token);
            await _socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, _end.Token);
        }
        catch (Exception end) when (end is WebSocketException or OperationCanceledException or IOException or ObjectDisposedException)
        {
            // The receiving half notices and ends the channel.
        }
    }
}
