namespace Thornmaw.Client;

/// <summary>An instance of a class as MS-NRBF stores it: its name, and its members in order.</summary>
internal sealed record NrbfObject(string ClassName, params (string Name, object? Value)[] Members);

/// <summary>
/// Writes MS-NRBF streams, which .NET can only read. It knows what replays are made of: <see cref="NrbfObject"/>, texts, bytes,
/// lists of these, and 32-bit numbers as members. What is in the graph twice is written once.
/// </summary>
internal sealed class NrbfWriter
{
    private const int RootId = 1;
    private const int LibraryId = 2;
    private const string LibraryName = "Thornmaw";

    private const byte PrimitiveMember = 0;
    private const byte ObjectMember = 2;
    private const byte BytePrimitive = 2;
    private const byte Int32Primitive = 8;

    private readonly BinaryWriter _writer;
    private readonly Dictionary<object, int> _ids = new(ReferenceEqualityComparer.Instance);
    private readonly Queue<object> _unwritten = new();

    private NrbfWriter(Stream stream) => _writer = new(stream);

    private enum RecordType : byte
    {
        Header = 0,
        ClassWithMembersAndTypes = 5,
        String = 6,
        Reference = 9,
        Null = 10,
        End = 11,
        Library = 12,
        PrimitiveArray = 15,
        ObjectArray = 16,
    }

    public static byte[] Write(object root)
    {
        using var stream = new MemoryStream();
        new NrbfWriter(stream).WriteGraph(root);
        return stream.ToArray();
    }

    private void WriteGraph(object root)
    {
        const int NoHeaders = -1, MajorVersion = 1, MinorVersion = 0;
        Begin(RecordType.Header, RootId, NoHeaders, MajorVersion, MinorVersion);
        Begin(RecordType.Library, LibraryId);
        _writer.Write(LibraryName);
        WriteRecord(root, RootId);
        while (_unwritten.TryDequeue(out var value))
            WriteRecord(value, _ids[value]);
        Begin(RecordType.End);
    }

    private void WriteRecord(object value, int id)
    {
        switch (value)
        {
            case string text:
                Begin(RecordType.String, id);
                _writer.Write(text);
                break;
            case byte[] bytes:
                Begin(RecordType.PrimitiveArray, id, bytes.Length);
                _writer.Write(BytePrimitive);
                _writer.Write(bytes);
                break;
            case IReadOnlyCollection<object?> items:
                Begin(RecordType.ObjectArray, id, items.Count);
                foreach (var item in items)
                    WriteMember(item);
                break;
            case NrbfObject instance:
                WriteInstance(instance, id);
                break;
            default:
                throw new ArgumentException($"A replay can't hold a {value.GetType().Name}.");
        }
    }

    private void WriteInstance(NrbfObject instance, int id)
    {
        Begin(RecordType.ClassWithMembersAndTypes, id);
        _writer.Write(instance.ClassName);
        _writer.Write(instance.Members.Length);
        foreach (var member in instance.Members)
            _writer.Write(member.Name);
        foreach (var member in instance.Members)
            _writer.Write(member.Value is int ? PrimitiveMember : ObjectMember);
        foreach (var _ in instance.Members.Where(static member => member.Value is int))
            _writer.Write(Int32Primitive);
        _writer.Write(LibraryId);
        foreach (var member in instance.Members)
            WriteMember(member.Value);
    }

    private void WriteMember(object? value)
    {
        switch (value)
        {
            case null:
                Begin(RecordType.Null);
                break;
            case int number:
                _writer.Write(number);
                break;
            default:
                if (_ids.TryAdd(value, LibraryId + 1 + _ids.Count))
                    _unwritten.Enqueue(value);
                Begin(RecordType.Reference, _ids[value]);
                break;
        }
    }

    private void Begin(RecordType type, params ReadOnlySpan<int> numbers)
    {
        _writer.Write((byte)type);
        foreach (var number in numbers)
            _writer.Write(number);
    }
}
