using System.Net;
using System.Net.Sockets;

namespace Thornmaw.Benchmarks.Services;

/// <summary>Stands between a client and a server on this machine and treats their datagrams as a bad network would.</summary>
internal sealed class LossyLine : IDisposable
{
    private readonly Socket _clientSide = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
    private readonly Socket _serverSide = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
    private readonly TimeSpan _delay;
    private readonly TimeSpan _jitter;
    private readonly double _loss;
    private EndPoint? _client;

    public LossyLine(int serverPort, TimeSpan delay, TimeSpan jitter, double loss)
    {
        (_delay, _jitter, _loss) = (delay, jitter, loss);
        _clientSide.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        _serverSide.Connect(IPAddress.Loopback, serverPort);
        _ = Carry(_clientSide, data => _serverSide.SendAsync(data));
        _ = Carry(_serverSide, data => _client is { } client ? _clientSide.SendToAsync(data, client) : Task.FromResult(0));
    }

    /// <summary>Where the client sends.</summary>
    public int Port => ((IPEndPoint)_clientSide.LocalEndPoint!).Port;

    public void Dispose()
    {
        _clientSide.Dispose();
        _serverSide.Dispose();
    }

    private async Task Carry(Socket from, Func<byte[], Task<int>> send)
    {
        var buffer = new byte[2048];
        try
        {
            while (true)
            {
                var part = await from.ReceiveFromAsync(buffer, new IPEndPoint(IPAddress.Any, 0));
                if (from == _clientSide)
                    _client = part.RemoteEndPoint;
                if (Random.Shared.NextDouble() >= _loss)
                    _ = Deliver(buffer[..part.ReceivedBytes], send);
            }
        }
        catch (Exception end) when (end is ObjectDisposedException or SocketException)
        {
            // The line is closed.
        }
    }

    private async Task Deliver(byte[] data, Func<byte[], Task<int>> send)
    {
        await Task.Delay(_delay + _jitter * Random.Shared.NextDouble());
        try
        {
            await send(data);
        }
        catch (Exception end) when (end is ObjectDisposedException or SocketException)
        {
            // Lost, like others before it.
        }
    }
}
