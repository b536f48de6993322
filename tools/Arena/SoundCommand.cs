using System.Buffers.Binary;
using System.Text;
using Thornmaw.Engine;

namespace Thornmaw.Arena;

/// <summary>Writes sound and music files as recordings that any player can open.</summary>
internal static class SoundCommand
{
    public const string Help = "FILE.sound|FILE.song ... [--to FOLDER]: what the files sound like, as WAV files";

    public static int Run(string[] args)
    {
        var at = Array.IndexOf(args, "--to");
        var folder = at >= 0 && at + 1 < args.Length ? args[at + 1] : ".";
        var files = at < 0 ? args : args[..at];
        if (files.Length == 0)
            throw new ArgumentException($"arena sound {Help}");
        Directory.CreateDirectory(folder);
        foreach (var file in files)
        {
            var name = Path.GetFileNameWithoutExtension(file);
            var text = File.ReadAllText(file);
            var clip = Path.GetExtension(file) == ".song" ? SongFile.Read(name, text) : SoundFile.Read(name, text);
            var samples = clip.Samples;
            var peak = 0f;
            foreach (var sample in samples)
                peak = MathF.Max(peak, MathF.Abs(sample / AudioClip.FullScale));
            File.WriteAllBytes(Path.Combine(folder, name + ".wav"), ToWave(samples));
            Console.WriteLine($"{name,-20} {clip.Length,6:0.00} s   peak {peak:0.00}");
        }
        return 0;
    }

    private static byte[] ToWave(ReadOnlySpan<short> samples)
    {
        const int header = 44;
        var bytes = new byte[header + samples.Length * 2];
        Text(0, "RIFF");
        Number(4, bytes.Length - 8);
        Text(8, "WAVEfmt ");
        Number(16, 16);
        Number(20, 2 << 16 | 1); // plain samples, two channels
        Number(24, AudioClip.SampleRate);
        Number(28, AudioClip.SampleRate * 4);
        Number(32, 16 << 16 | 4); // bytes a moment, bits a sample
        Text(36, "data");
        Number(40, samples.Length * 2);
        for (var i = 0; i < samples.Length; i++)
            BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(header + i * 2), samples[i]);
        return bytes;

        void Text(int at, string text) => Encoding.ASCII.GetBytes(text, bytes.AsSpan(at));
        void Number(int at, int value) => BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(at), value);
    }
}
