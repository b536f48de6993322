using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Thornmaw.Engine;

/// <summary>Sculpted surfaces on disk, found by the text that they were made from.</summary>
internal static class SculptCache
{
    // Goes up whenever the same text would give another surface.
    private const int Version = 8;

    public static (MeshVertex[] Vertices, ushort[] Indices) Get(string text, Func<(MeshVertex[], ushort[])> sculpt)
    {
        var key = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{Version}\n{text}"))[..12]);
        var path = Path.Combine(Content.CacheFolder, "bodies", key);
        if (Read(path) is { } known) return known;
        var (vertices, indices) = sculpt();
        Write(path, vertices, indices);
        return (vertices, indices);
    }

    private static (MeshVertex[], ushort[])? Read(string path)
    {
        try
        {
            if (!File.Exists(path)) return null;
            var bytes = File.ReadAllBytes(path).AsSpan();
            var count = MemoryMarshal.Read<int>(bytes);
            var corners = count * Marshal.SizeOf<MeshVertex>();
            if (count <= 0 || bytes.Length <= corners + sizeof(int)) return null;
            return (MemoryMarshal.Cast<byte, MeshVertex>(bytes.Slice(sizeof(int), corners)).ToArray(),
                MemoryMarshal.Cast<byte, ushort>(bytes[(sizeof(int) + corners)..]).ToArray());
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    // A cache that cannot be written costs time, nothing else. Other processes never see half a file.
    private static void Write(string path, MeshVertex[] vertices, ushort[] indices)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            var half = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
            using (var file = File.Create(half))
            {
                file.Write(BitConverter.GetBytes(vertices.Length));
                file.Write(MemoryMarshal.AsBytes(vertices.AsSpan()));
                file.Write(MemoryMarshal.AsBytes(indices.AsSpan()));
            }
            File.Move(half, path, overwrite: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Sculpted bodies cannot be kept in {Content.CacheFolder}: {exception.Message}");
        }
    }
}
