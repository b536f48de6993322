using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text;
using Surface = (Thornmaw.Engine.MeshVertex[] Vertices, ushort[] Indices);

namespace Thornmaw.Engine;

/// <summary>Sculpted surfaces on disk, found by the text that they were made from.</summary>
internal static class SculptCache
{
    // Raise this whenever the same text would give other surfaces than before.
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

    private static Surface[]? Read(string path, Range wanted) => CacheFile.Read(path, file =>
    {
        var (first, count) = wanted.GetOffsetAndLength(file.ReadByte());
        for (var i = 0; i < first; i++)
        {
            SkipArray<MeshVertex>(file);
            SkipArray<ushort>(file);
        }
        var surfaces = new Surface[count];
        for (var i = 0; i < surfaces.Length; i++)
            surfaces[i] = (CacheFile.ReadArray<MeshVertex>(file), CacheFile.ReadArray<ushort>(file));
        return surfaces.Length > 0 ? surfaces : null;
    });

    private static void Write(string path, Surface[] surfaces) => CacheFile.Write(path, file =>
    {
        file.Write((byte)surfaces.Length);
        foreach (var (vertices, indices) in surfaces)
        {
            CacheFile.WriteArray<MeshVertex>(file, vertices);
            CacheFile.WriteArray<ushort>(file, indices);
        }
    });

    private static void SkipArray<T>(BinaryReader file) where T : struct => file.BaseStream.Seek(file.ReadUInt32() * Unsafe.SizeOf<T>(), SeekOrigin.Current);
}
