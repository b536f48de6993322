using System.Buffers.Binary;
using System.Security.Cryptography;

namespace Thornmaw.Services;

/// <summary>
/// Seals match input that travels as datagrams. The key came over the ordered channel, so nobody else can read a datagram,
/// make one up or send an old one again.
/// </summary>
internal sealed class DatagramSeal : IDisposable
{
    public const int KeyLength = 32;

    /// <summary>Ticket, counter and check value.</summary>
    public const int Overhead = 8 + 8 + 16;

    // One for each direction: a server sends on one thread while it receives on another.
    private readonly AesGcm _closing;
    private readonly AesGcm _opening;
    private readonly byte _ownSide;
    private long _sent;
    private long _newest;
    private ulong _seen;

    /// <param name="isServer">Part of the nonce, so that both ends can count from 1 without ever using the same one.</param>
    public DatagramSeal(byte[] key, bool isServer)
    {
        (_closing, _opening) = (new AesGcm(key, 16), new AesGcm(key, 16));
        _ownSide = isServer ? (byte)1 : (byte)0;
    }

    /// <summary>Returns the length of the datagram written.</summary>
    public int Close(long ticket, ReadOnlySpan<byte> message, Span<byte> datagram)
    {
        var counter = Interlocked.Increment(ref _sent);
        BinaryPrimitives.WriteInt64LittleEndian(datagram, ticket);
        BinaryPrimitives.WriteInt64LittleEndian(datagram[8..], counter);
        // Locked, because the server also sends from the thread that receives.
        var nonce = Nonce(stackalloc byte[12], counter, _ownSide);
        lock (_closing)
            _closing.Encrypt(nonce, message, datagram.Slice(32, message.Length), datagram.Slice(16, 16), datagram[..16]);
        return Overhead + message.Length;
    }

    /// <summary>Fails for a datagram that is damaged, forged or repeated.</summary>
    public bool TryOpen(ReadOnlySpan<byte> datagram, Span<byte> message, out int length)
    {
        length = datagram.Length - Overhead;
        if (length < 0 || length > message.Length)
            return false;
        var counter = BinaryPrimitives.ReadInt64LittleEndian(datagram[8..]);
        var age = _newest - counter;
        if (counter <= 0 || age >= 64 || (age >= 0 && (_seen >> (int)age & 1) != 0))
            return false;
        try
        {
            _opening.Decrypt(Nonce(stackalloc byte[12], counter, (byte)(1 - _ownSide)),
                datagram[32..], datagram.Slice(16, 16), message[..length], datagram[..16]);
        }
        catch (AuthenticationTagMismatchException)
        {
            return false;
        }
        if (age < 0)
        {
            _seen = age <= -64 ? 0 : _seen << (int)-age;
            _newest = counter;
            age = 0;
        }
        _seen |= 1UL << (int)age;
        return true;
    }

    public static long TicketOf(ReadOnlySpan<byte> datagram) => datagram.Length < Overhead ? 0 : BinaryPrimitives.ReadInt64LittleEndian(datagram);

    public void Dispose()
    {
        _closing.Dispose();
        _opening.Dispose();
    }

    private static Span<byte> Nonce(Span<byte> nonce, long counter, byte side)
    {
        BinaryPrimitives.WriteInt64LittleEndian(nonce, counter);
        nonce[8..].Clear();
        nonce[11] = side;
        return nonce;
    }
}
