using System.Buffers;
using System.IO.MemoryMappedFiles;

namespace Thornmaw.Engine;

/// <summary>A memory-mapped array: the operating system loads the pages that are used, and may drop them again.</summary>
internal sealed unsafe class MappedArray<T> : MemoryManager<T> where T : unmanaged
{
    private readonly T* _items;
    private readonly int _count;

    // The map is never closed: the sound device's thread may be reading it.
    private MappedArray(FileStream file, int count)
    {
        _count = count;
        byte* start = null;
        using var map = MemoryMappedFile.CreateFromFile(file, null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, leaveOpen: true);
        map.CreateViewAccessor(0, 0, MemoryMappedFileAccess.Read).SafeMemoryMappedViewHandle.AcquirePointer(ref start);
        _items = (T*)(start + file.Position);
    }

    /// <summary>What <see cref="CacheFile.WriteArray{T}"/> has written.</summary>
    public static ReadOnlyMemory<T> Read(BinaryReader file)
    {
        var (count, stream) = (file.ReadUInt32(), (FileStream)file.BaseStream);
        if (count * (long)sizeof(T) > stream.Length - stream.Position)
            throw new EndOfStreamException();
        return new MappedArray<T>(stream, (int)count).Memory;
    }

    public override Span<T> GetSpan() => new(_items, _count);

    public override MemoryHandle Pin(int elementIndex = 0) => new(_items + elementIndex);

    public override void Unpin()
    {
    }

    protected override void Dispose(bool disposing)
    {
    }
}
