using System.Diagnostics.CodeAnalysis;
using Thornmaw.Lockstep;

namespace Thornmaw.Services;

/// <summary>The messages of one client that wait for their turn. The network's threads fill it, the server's thread empties it.</summary>
internal sealed class Inbox(TimeProvider time)
{
    /// <summary>A game that closes may still send its player's last few requests. Anything beyond that is a flood.</summary>
    private const int LastRequests = 16;

    private const int BurstMessages = Limits.MessagesPerSecond * Limits.BurstSeconds;
    private const int BurstBytes = Limits.BytesPerSecond * Limits.BurstSeconds;

    private readonly Lock _gate = new();
    private readonly Queue<byte[]> _messages = new();
    private readonly LeakyBucket _messagesLately = new(Limits.MessagesPerSecond);
    private readonly LeakyBucket _bytesLately = new(Limits.BytesPerSecond);
    private int _waitingBytes;
    private bool _isShut;

    /// <summary>The client has sent a message, whether it was read already or not.</summary>
    public bool WasUsed { get; private set; }

    /// <summary>False, once, when the client sends far more than any game would; after that, its messages are dropped.</summary>
    public bool TryAdd(byte[] message)
    {
        lock (_gate)
        {
            WasUsed = true;
            if (_isShut)
                return true;
            var now = time.GetElapsedTime(0).Ticks;
            _messagesLately.Add(1, now);
            _bytesLately.Add(message.Length, now);
            _waitingBytes += message.Length;
            _messages.Enqueue(message);
            var isFlood = _messagesLately.Level(now) > BurstMessages || _bytesLately.Level(now) > BurstBytes;
            if (!isFlood && _messages.Count <= BurstMessages && _waitingBytes <= Limits.WaitingBytes)
                return true;
            Shut();
            return false;
        }
    }

    public bool TryTake([NotNullWhen(true)] out byte[]? message)
    {
        lock (_gate)
        {
            if (!_messages.TryDequeue(out message))
                return false;
            _waitingBytes -= message.Length;
            return true;
        }
    }

    /// <summary>The line has ended. A few last requests are still carried out; if there are more, all are dropped.</summary>
    public void HangUp()
    {
        lock (_gate)
        {
            _isShut = true;
            if (_messages.Count > LastRequests)
                _messages.Clear();
        }
    }

    /// <summary>Drops what waits and all that still comes.</summary>
    public void Shut()
    {
        lock (_gate)
        {
            _isShut = true;
            _messages.Clear();
        }
    }
}
