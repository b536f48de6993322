using System.Runtime.InteropServices;

namespace Thornmaw.Engine;

/// <summary>Files of the cache folder. If one cannot be read or written, its content is only computed again.</summary>
internal static class CacheFile
{
    /// <summary>Nothing when the file is missing or damaged.</summary>
    public static T? Read<T>(string path, Func<BinaryReader, T?> read)
    {
        try
        {
            if (!File.Exists(path))
                return default;
            using var file = new BinaryReader(File.OpenRead(path));
            return read(file);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentOutOfRangeException)
        {
            return default;
        }
    }

    /// <summary>Writes under a temporary name first, so that other processes never see half a file.</summary>
    public static void Write(string path, Action<BinaryWriter> write)
    {
        var half = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            using (var file = new BinaryWriter(File.Create(half)))
                write(file);
            File.Move(half, path, overwrite: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{path} cannot be kept for the next start: {exception.Message}");
            // On a full disk, the unfinished file would take the room that the next attempt needs.
            if (File.Exists(half))
                File.Delete(half);
        }
    }

    public static T[] ReadArray<T>(BinaryReader file) where T : struct
    {
        var count = file.ReadUInt32();
        if (count > file.BaseStream.Length)
            throw new EndOfStreamException();
        var items = new T[count];
        file.ReadExactly(MemoryMarshal.AsBytes(items.AsSpan()));
        return items;
    }

    public static void WriteArray<T>(BinaryWriter file, ReadOnlySpan<T> items) where T : struct
    {
        file.Write(items.Length);
        file.Write(MemoryMarshal.AsBytes(items));
    }
}
