using System.Runtime.Serialization;
using System.Security.Cryptography;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The outer record of a replay: its version, and the match as bytes that only that version may read.</summary>
/// <param name="Fingerprint">Identifies the simulation and its content, in which two builds of one version may differ.</param>
internal sealed record ReplayFile(string Version, string Fingerprint, byte[] Data)
{
    public bool WasWrittenBy(string version) => Version == version && Fingerprint == ContentFingerprint.Current;

    public static ReplayFile Read(string path)
    {
        var record = NrbfReading.Decode(File.ReadAllBytes(path)).AsClass(nameof(ReplayFile));
        var data = record.GetBytes("data");
        // With a damaged input, the file would still decode, but play a match that never happened.
        if (!record.GetBytes("hash").SequenceEqual(SHA256.HashData(data)))
            throw new SerializationException("Its content has changed since it was written.");
        return new(record.GetString("version") ?? "", record.GetString("fingerprint") ?? "", data);
    }

    /// <summary>Writes to a temporary file first, so that only a complete replay replaces an older one.</summary>
    public void Write(string path)
    {
        var record = new NrbfObject(nameof(ReplayFile), ("version", Version), ("fingerprint", Fingerprint), ("data", Data), ("hash", SHA256.HashData(Data)));
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path + ".tmp", NrbfWriter.Write(record));
        File.Move(path + ".tmp", path, overwrite: true);
    }
}
