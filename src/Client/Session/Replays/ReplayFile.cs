using System.Runtime.Serialization;
using System.Security.Cryptography;
using System.Text;
using Thornmaw.Services;

namespace Thornmaw.Client;

/// <summary>The outer record of a replay: its version, and the match as bytes that only that version may read.</summary>
/// <param name="Fingerprint">Identifies the simulation and its content, in which two builds of one version may differ.</param>
internal sealed record ReplayFile(string Version, string Fingerprint, byte[] Data)
{
    public bool WasWrittenBy(string version) => Version == version && Fingerprint == ContentFingerprint.Current;

    /// <summary>Whether a file names that version. Only its start is read, since the match behind that takes megabytes.</summary>
    public static bool IsOf(string version, FileInfo file)
    {
        try
        {
            using var stream = file.OpenRead();
            var start = new byte[512];
            var length = stream.ReadAtLeast(start, start.Length, throwOnEndOfStream: false);
            return start.AsSpan(0, length).IndexOf([(byte)version.Length, .. Encoding.UTF8.GetBytes(version)]) >= 0;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            // Another program may have it open just now.
            return true;
        }
    }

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
