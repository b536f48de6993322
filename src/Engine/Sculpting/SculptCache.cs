using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Surface = (Thornmaw.Engine.MeshVertex[] Vertices, ushort[] Indices);

namespace Thornmaw.Engine;

/// <summary>Sculpted surfaces on disk, found by the text that they were made from.</summary>
internal static class SculptCache
{
    // Goes up whenever the same text would give other surfaces.
    private const int Version = 15;

    public static bool Has(string text) => File.Exists(PathOf(text));

    /// <summary>Only the wanted surfaces are read.</summary>
    public static Surface[] Get(string text, Range wanted, Func<Surface[]> sculpt)
    {
        var path = PathOf(text);
        if (Read(path, wanted) is { } known)
            return known;
        var surfaces = sculpt();
        Write(path, surfaces);
        return surfaces[wanted];
    }

    private static string PathOf(string text) =>
        Path.Combine(Content.CacheFolder, "bodies", Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{Version}\n{text}"))[..12]));

    /// <summary>Nothing when the file is missing or damaged.</summary>
    private static Surface[]? Read(string path, Range wanted)
    {
        try
        {
            if (!File.Exists(path))
                return null;
            using var file = new BinaryReader(File.OpenRead(path));
            var (first, count) = wanted.GetOffsetAndLength(file.ReadByte());
            for (var i = 0; i < first; i++)
            {
                SkipArray<MeshVertex>(file);
                SkipArray<ushort>(file);
            }
            var surfaces = new Surface[count];
            for (var i = 0; i < surfaces.Length; i++)
                surfaces[i] = (ReadArray<MeshVertex>(file), ReadArray<ushort>(file));
            return surfaces.Length > 0 ? surfaces : null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentOutOfRangeException)
        {
            return null;
        }
    }

    // A cache that cannot be written costs time, nothing else. Other processes never see half a file.
    private static void Write(string path, Surface[] surfaces)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            var half = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
            using (var file = new BinaryWriter(File.Create(half)))
            {
                file.Write((byte)surfaces.Length);
                foreach (var (vertices, indices) in surfaces)
                {
                    WriteArray(file, vertices);
                    WriteArray(file, indices);
                }
            }
            File.Move(half, path, overwrite: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Sculpted bodies cannot be kept in {Content.CacheFolder}: {exception.Message}");
        }
    }

    private static void SkipArray<T>(BinaryReader file) where T : struct => file.BaseStream.Seek(file.ReadUInt32() * Unsafe.SizeOf<T>(), SeekOrigin.Current);

    private static T[] ReadArray<T>(BinaryReader file) where T : struct
    {
        var count = file.ReadUInt32();
        if (count > file.BaseStream.Length)
            throw new EndOfStreamException();
        var items = new T[count];
        file.ReadExactly(MemoryMarshal.AsBytes(items.AsSpan()));
        return items;
    }

    private static void WriteArray<T>(BinaryWriter file, T[] items) where T : struct
    {
        file.Write(items.Length);
        file.Write(MemoryMarshal.AsBytes(items.AsSpan()));
    }
}
