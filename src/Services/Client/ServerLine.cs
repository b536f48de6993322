using System.Collections.Concurrent;

namespace Thornmaw.Services;

/// <summary>One connection of a client. Messages that arrive late on an old one never mix with those of the next.</summary>
internal sealed class ServerLine
{
    private volatile bool _hasEnded;

    public ServerLine(IChannel channel, Action<byte[]> inputArrived)
    {
        Channel = channel;
        channel.Received = message =>
        {
            if (IChannel.IsMatchInput(message))
                inputArrived(message);
            else
                Arrived.Enqueue(message);
        };
        channel.Closed = () => _hasEnded = true;
        channel.Start();
    }

    public IChannel Channel { get; }
    public ConcurrentQueue<byte[]> Arrived { get; } = new();
    public bool HasEnded => _hasEnded;

    public void Close()
    {
        _hasEnded = true;
        Channel.Close();
    }
}
