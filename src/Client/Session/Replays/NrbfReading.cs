using System.Formats.Nrbf;
using System.Runtime.Serialization;

namespace Thornmaw.Client;

/// <summary>Reads decoded MS-NRBF records, and throws for unexpected types. It never instantiates a stored type.</summary>
internal static class NrbfReading
{
    /// <summary>Nine hours of ticks. Without a limit, a few bytes could claim a list of any length.</summary>
    private const int MaxItems = 2_000_000;

    public static SerializationRecord Decode(byte[]? bytes) => NrbfDecoder.Decode(new MemoryStream(bytes ?? []));

    /// <summary>Whether an exception says that a file is gone, damaged or not what it should be.</summary>
    public static bool IsUnreadable(Exception fault) =>
        fault is SerializationException or IOException or UnauthorizedAccessException or NotSupportedException
            or InvalidOperationException or KeyNotFoundException or ArgumentException;

    public static ClassRecord AsClass(this SerializationRecord? record, string className) =>
        record is ClassRecord instance && instance.TypeName.FullName == className ? instance : throw Unexpected(className);

    public static SerializationRecord?[] AsList(this SerializationRecord? record, int longest = MaxItems) =>
        record is SZArrayRecord<SerializationRecord> list && list.Length <= longest ? list.GetArray() : throw Unexpected("list");

    public static byte[] AsBytes(this SerializationRecord? record) =>
        record is SZArrayRecord<byte> bytes ? bytes.GetArray() : throw Unexpected("byte array");

    public static string AsText(this SerializationRecord? record) =>
        record is PrimitiveTypeRecord<string> text ? text.Value : throw Unexpected("text");

    public static byte[] GetBytes(this ClassRecord instance, string member) => instance.GetSerializationRecord(member).AsBytes();

    public static SerializationRecord?[] GetList(this ClassRecord instance, string member) => instance.GetSerializationRecord(member).AsList();

    private static SerializationException Unexpected(string expected) => new($"Something else stands where a {expected} belongs.");
}
