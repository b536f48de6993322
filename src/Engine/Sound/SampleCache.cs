using System.Security.Cryptography;
using System.Text;

namespace Thornmaw.Engine;

/// <summary>Synthesised sounds and songs on disk, so that only the first start has to compute them.</summary>
public static class SampleCache
{
    /// <summary>Another build of the engine may make other samples of the same text.</summary>
    private static readonly Guid Build = typeof(SampleCache).Module.ModuleVersionId;

    public static AudioClip Get(string file, string text, Func<string, string, AudioClip> synthesise)
    {
        var name = Path.GetFileNameWithoutExtension(file);
        // Named after the source and not its text, so that a new version replaces the old one.
        var path = Path.Combine(Content.CacheFolder, "sounds", Convert.ToHexStringLower(Hash(Path.GetRelativePath(Content.Folder, file))));
        var stamp = Hash($"{Build}\n{text}");
        if (CacheFile.Read(path, kept => kept.ReadBytes(stamp.Length).SequenceEqual(stamp) ? CacheFile.ReadArray<short>(kept) : null) is { } samples)
            return new AudioClip(name, samples);
        var clip = synthesise(name, text);
        clip.WhenReady(() => CacheFile.Write(path, kept =>
        {
            kept.Write(stamp);
            CacheFile.WriteArray(kept, clip.Samples);
        }));
        return clip;
    }

    private static byte[] Hash(string text) => SHA256.HashData(Encoding.UTF8.GetBytes(text))[..12];
}
