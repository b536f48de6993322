using System.Runtime.Serialization;
using System.Security.Cryptography;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The outer record of a replay: who wrote it, and the match as bytes that only the same version may read.</summary>
/// <param name="Fingerprint">Of the simulation and its content; two builds of one version may differ in it.</param>
internal sealed record ReplayFile(string Version, string Fingerprint, byte[] Data)
{
    public bool WasWrittenBy(string version) => Version == version && Fingerprint == ContentFingerprint.Current;

    public static ReplayFile Read(string path)
    {
        var record = NrbfReading.Decode(File.ReadAllBytes(path)).AsClass(nameof(ReplayFile));
        var data = record.GetBytes("data");
        // One changed input would still decode, and play a match that never was.
        if (!record.GetBytes("hash").SequenceEqual(SHA256.HashData(data)))
            throw new SerializationException("Its content has changed since it was written.");
        return new(record.GetString("version") ?? "", record.GetString("fingerprint") ?? "", data);
    }

    /// <summary>An older file of that name stays until the new one is whole.</summary>
    public void Write(string path)
    {
        var record = new NrbfObject(nameof(ReplayFile), ("version", Version), ("fingerprint", Fingerprint), ("data", Data), ("hash", SHA256.HashData(Data)));
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path + ".tmp", NrbfWriter.Write(record));
        File.Move(path + ".tmp", path, overwrite: true);
    }
}
