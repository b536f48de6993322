using System.Buffers;
using MessagePack;

namespace Thornmaw.Services;

/// <summary>
/// Writes and reads plain values: null, bool, int, long, float, double, text, bytes, lists of int, lists, and maps with text
/// keys. Each comes back as exactly the type that it went in as. No type names travel, so no message can make the reader
/// create anything else.
/// </summary>
internal static class Values
{
    private const sbyte IntList = 1;

    public static byte[] ToBytes(params ReadOnlySpan<object?> values)
    {
        var buffer = new ArrayBufferWriter<byte>(256);
        var writer = new MessagePackWriter(buffer);
        foreach (var value in values)
            Write(ref writer, value);
        writer.Flush();
        return buffer.WrittenSpan.ToArray();
    }

    public static int SizeOf(object? value) => ToBytes([value]).Length;

    /// <summary>Reads as many values as the message must have; anything else about it is a fault.</summary>
    public static object?[] FromBytes(ReadOnlyMemory<byte> message, int count, ReadLimits limits)
    {
        if (message.Length > limits.Bytes)
            throw new WireFormatException($"A message of {message.Length} bytes is too long.");
        var reader = new MessagePackReader(message);
        var left = limits.Values;
        var values = new object?[count];
        try
        {
            for (var i = 0; i < count; i++)
                values[i] = Read(ref reader, limits.Depth, ref left);
            if (!reader.End)
                throw new WireFormatException("A message has more in it than it should.");
        }
        catch (Exception fault) when (fault is EndOfStreamException or MessagePackSerializationException or InvalidOperationException or OverflowException)
        {
            throw new WireFormatException($"A message is damaged: {fault.Message}");
        }
        return values;
    }

    private static void Write(ref MessagePackWriter writer, object? value)
    {
        switch (value)
        {
            case null:
                writer.WriteNil();
                break;
            case bool flag:
                writer.Write(flag);
                break;
            // Written at full width, or a small number would come back as another type.
            case int number:
                writer.WriteInt32(number);
                break;
            case long number:
                writer.WriteInt64(number);
                break;
            case float number:
                writer.Write(number);
                break;
            case double number:
                writer.Write(number);
                break;
            case string text:
                writer.Write(text);
                break;
            case byte[] bytes:
                writer.Write(bytes);
                break;
            case int[] numbers:
                writer.WriteExtensionFormatHeader(new ExtensionHeader(IntList, numbers.Length * 4));
                foreach (var number in numbers)
                {
                    var bytes = writer.GetSpan(4);
                    System.Buffers.Binary.BinaryPrimitives.WriteInt32LittleEndian(bytes, number);
                    writer.Advance(4);
                }
                break;
            case IReadOnlyDictionary<string, object?> map:
                writer.WriteMapHeader(map.Count);
                foreach (var (key, item) in map)
                {
                    writer.Write(key);
                    Write(ref writer, item);
                }
                break;
            case IReadOnlyList<object?> list:
                writer.WriteArrayHeader(list.Count);
                foreach (var item in list)
                    Write(ref writer, item);
                break;
            default:
                throw new ArgumentException($"A {value.GetType().Name} cannot be sent.");
        }
    }

    private static object? Read(ref MessagePackReader reader, int depthLeft, ref int left)
    {
        if (depthLeft < 0)
            throw new WireFormatException("A message is nested too deeply.");
        if (--left < 0)
            throw new WireFormatException("A message holds too many values.");
        switch (reader.NextMessagePackType)
        {
            case MessagePackType.Nil:
                reader.ReadNil();
                return null;
            case MessagePackType.Boolean:
                return reader.ReadBoolean();
            case MessagePackType.Integer:
                return reader.NextCode == MessagePackCode.Int64 ? (object)reader.ReadInt64() : reader.ReadInt32();
            case MessagePackType.Float:
                return reader.NextCode == MessagePackCode.Float32 ? (object)reader.ReadSingle() : reader.ReadDouble();
            case MessagePackType.String:
                return reader.ReadString();
            case MessagePackType.Binary:
                return reader.ReadBytes()!.Value.ToArray();
            case MessagePackType.Extension:
                return ReadIntList(ref reader);
            case MessagePackType.Array:
                var count = reader.ReadArrayHeader();
                if (count > left)
                    throw new WireFormatException("A message holds too many values.");
                var list = new List<object?>(count);
                for (var i = 0; i < count; i++)
                    list.Add(Read(ref reader, depthLeft - 1, ref left));
                return list;
            case MessagePackType.Map:
                count = reader.ReadMapHeader();
                if (count > left)
                    throw new WireFormatException("A message holds too many values.");
                var map = new Dictionary<string, object?>(count);
                for (var i = 0; i < count; i++)
                    map[reader.ReadString() ?? throw new WireFormatException("A map has a key without a name.")] = Read(ref reader, depthLeft - 1, ref left);
                return map;
            default:
                throw new WireFormatException("A message holds a value of no known type.");
        }
    }

    private static int[] ReadIntList(ref MessagePackReader reader)
    {
        var extension = reader.ReadExtensionFormat();
        if (extension.TypeCode != IntList || extension.Data.Length % 4 != 0)
            throw new WireFormatException("A list of numbers is damaged.");
        var bytes = extension.Data.ToArray();
        var numbers = new int[bytes.Length / 4];
        for (var i = 0; i < numbers.Length; i++)
            numbers[i] = System.Buffers.Binary.BinaryPrimitives.ReadInt32LittleEndian(bytes.AsSpan(i * 4));
        return numbers;
    }
}
