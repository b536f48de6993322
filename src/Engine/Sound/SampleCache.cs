using System.Security.Cryptography;
using System.Text;

namespace Thornmaw.Engine;

/// <summary>Synthesised sounds and songs on disk, so that only the first start has to compute them.</summary>
public static class SampleCache
{
    /// <summary>Files larger than this hold songs.</summary>
    private const long SongBytes = 4 << 20;

    /// <summary>Another build of the engine may make other samples of the same text.</summary>
    private static readonly Guid Build = typeof(SampleCache).Module.ModuleVersionId;

    public static AudioClip Get(string file, string text, Func<string, string, AudioClip> synthesise)
    {
        var name = Path.GetFileNameWithoutExtension(file);
        // Named after the source and not its text, so that a new version replaces the old one.
        var path = Path.Combine(Content.CacheFolder, "sounds", Convert.ToHexStringLower(Hash(Path.GetRelativePath(Content.Folder, file))));
        var stamp = Hash($"{Build}\n{text}");
        if (Read(path, stamp) is { } samples)
            return new AudioClip(name, samples);
        var clip = synthesise(name, text);
        clip.Move(computed =>
        {
            CacheFile.Write(path, kept =>
            {
                kept.Write(stamp);
                CacheFile.WriteArray(kept, computed.Span);
            });
            return Read(path, stamp) ?? computed;
        });
        return clip;
    }

    private static ReadOnlyMemory<short>? Read(string path, byte[] stamp) => CacheFile.Read<ReadOnlyMemory<short>?>(path, kept =>
    {
        if (kept.ReadBytes(stamp.Length).SequenceEqual(stamp))
            return ReadSamples(kept);
        return null;
    });

    // A song takes megabytes, and only one plays at a time. A short sound must not have to wait for the disk.
    private static ReadOnlyMemory<short> ReadSamples(BinaryReader kept) =>
        kept.BaseStream.Length > SongBytes ? MappedArray<short>.Read(kept) : CacheFile.ReadArray<short>(kept);

    private static byte[] Hash(string text) => SHA256.HashData(Encoding.UTF8.GetBytes(text))[..12];
}
